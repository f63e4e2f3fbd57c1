#pragma once

#include <optional>

#include "assets/pools/PoolableAssetReference.h"
#include "entities/model/ParameterModifier.h"
#include "entities/model/VersionedEntityController.h"

namespace engine {
class Material;
}

namespace vantor {

class EffectDefinitionSO;
class EffectsContainer;

// By which effects are found again: that of the asset that they come from, or one made for effects of the code.
class EffectId {
 public:
  EffectId() = default;
  static EffectId CreateFromDefinition(const EffectDefinitionSO& definition);
  static EffectId CreateCustom();  // kept by whoever makes it
  friend bool operator==(EffectId, EffectId) = default;

 private:
  explicit EffectId(int value) : _value(value) {}
  int _value = 0;
};

// What an effect does and how it looks. Code builds one like this, once:
//
//   EffectDefinition::Create(kThrowStun, "ThrowStun")
//       .Modifier(ParameterModifierDefinition::Modify(EntityParameters::STUNNED).Add(1))
struct EffectDefinition : engine::Shared {
  static EffectDefinition Create(EffectId id, std::string name);

  EffectId id;
  std::string name;
  std::vector<ParameterModifierDefinition> modifiers;
  bool isDetachable = false;      // it lasts for its duration, whatever becomes of the trait that gave it
  std::optional<float> duration;  // seconds
  float chance = 1;               // that it takes hold
  engine::Ptr<ElementaryDamageType> elementaryType;
  bool suppressFeedback = false;  // its changes aren't shown as hits

  PoolableAssetReference visualVFX;
  bool visualVFXIsWorld = false;  // it stays where the effect began
  engine::Ptr<engine::Material> visualMaterial;
  int visualPriority = 0;
  PoolableAssetReference casterVisualVFX;
  bool casterVisualVFXIsDetachedFromEffect = true;

  EffectDefinition Modifier(ParameterModifierDefinition modifier) const;
  EffectDefinition Detachable(bool on = true) const { return With(&EffectDefinition::isDetachable, on); }
  EffectDefinition Duration(std::optional<float> seconds) const;  // a negative one is none
  EffectDefinition Chance(float value) const { return With(&EffectDefinition::chance, value); }
  EffectDefinition ParameterChangeType(engine::Ptr<ElementaryDamageType> type) const {
    return With(&EffectDefinition::elementaryType, std::move(type));
  }
  EffectDefinition SuppressFeedback(bool on = true) const { return With(&EffectDefinition::suppressFeedback, on); }
  EffectDefinition VisualVFX(PoolableAssetReference reference) const {
    return With(&EffectDefinition::visualVFX, std::move(reference));
  }
  EffectDefinition VisualVFXWorld(bool on = true) const { return With(&EffectDefinition::visualVFXIsWorld, on); }
  EffectDefinition VisualMaterial(engine::Ptr<engine::Material> material) const {
    return With(&EffectDefinition::visualMaterial, std::move(material));
  }
  EffectDefinition VisualPriority(int value) const { return With(&EffectDefinition::visualPriority, value); }
  EffectDefinition CasterVisualVFX(PoolableAssetReference reference) const {
    return With(&EffectDefinition::casterVisualVFX, std::move(reference));
  }
  EffectDefinition DetachCasterVisualVFX(bool on = true) const {
    return With(&EffectDefinition::casterVisualVFXIsDetachedFromEffect, on);
  }

 private:
  template <class T>
  EffectDefinition With(T EffectDefinition::* field, T value) const {
    EffectDefinition copy = *this;
    copy.*field = std::move(value);
    return copy;
  }
};

// An authored effect.
class EffectDefinitionSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // The same one each time.
  const engine::Ptr<const EffectDefinition>& Definition() const;

 private:
  std::vector<ParameterModifierDefinition> _modifiers;
  bool _isDetachable = false;
  float _duration = 0;  // of a detachable one
  float _chance = 1;
  PoolableAssetReference _effectVFX;
  bool _isWorldVFX = false;
  engine::Ptr<engine::Material> _visualMaterial;
  int _visualPriority = 0;
  bool _suppressFeedback = false;
  PoolableAssetReference _casterEffectVFX;
  bool _isCasterEffectDetachedFromEffect = true;
  engine::Ptr<ElementaryDamageType> _parameterChangeType;
  mutable engine::Ptr<const EffectDefinition> _definition;
};

// An effect on one entity. It changes parameters from the moment when it is added to the entity's effects until it is
// removed there, was marked as destroyed, or its time is over.
class Effect : public engine::Shared {
 public:
  Effect(engine::Ptr<const EffectDefinition> definition, VersionedEntityController caster);
  Effect(EffectDefinition definition, VersionedEntityController caster)
      : Effect(engine::New<EffectDefinition>(std::move(definition)), std::move(caster)) {}

  const EffectDefinition& Definition() const { return *_definition; }
  const VersionedEntityController& Caster() const noexcept { return _effectCaster; }
  int Level = 0;

  // One that is detachable and has a duration lives just so long.
  bool IsAlive() const noexcept { return _isTimed ? _lifetime < _duration : !_destroyed; }
  // It goes with the next update of the entity that it sits on.
  void MarkAsDestroyed() noexcept;
  bool IsListed() const noexcept { return _container != nullptr; }  // among the effects of an entity

  std::string ToString() const;

 private:
  friend class EffectsContainer;
  bool CanBeProlongedFrom(const EffectDefinition& definition, const VersionedEntityController& caster, int level) const;
  bool IsDue(const ParameterModifierDefinition& modifier, float deltaTime);

  float _lifetime = 0, _duration = 0;
  bool _isTimed = false, _destroyed = false;
  EffectsContainer* _container = nullptr;  // that lists it
  engine::Ptr<const EffectDefinition> _definition;
  VersionedEntityController _effectCaster;
  std::vector<float> _cooldowns;  // of its modifiers; empty when all of them work in each frame
};

}  // namespace vantor
