#pragma once

#include "engine/base/Event.h"
#include "entities/model/EffectVisuals.h"

namespace vantor {

struct EntityTransforms;

// The effects on an entity, in the order in which they came.
class EffectsContainer {
 public:
  EffectsContainer() = default;
  EffectsContainer(const EffectsContainer&) = delete;
  EffectsContainer& operator=(const EffectsContainer&) = delete;
  ~EffectsContainer() { Clear(); }

  // Takes the place of a listed effect with the same id; one of the same caster and level begins anew instead. Gives
  // the effect that holds now, or none when its chance failed.
  engine::Ptr<Effect> AddEffect(engine::Ptr<Effect> effect);
  // The same, and makes an effect only when it is needed.
  engine::Ptr<Effect> AddEffect(const engine::Ptr<const EffectDefinition>& definition,
                                const VersionedEntityController& caster, int level);
  void RemoveEffect(EffectId id);
  void RemoveEffect(const engine::Ptr<Effect>& effect);  // if it is here

  Effect* Find(EffectId id) const;
  bool HasElementaryType(const engine::Ptr<ElementaryDamageType>& type) const;
  bool IsEmpty() const noexcept { return _effects.empty(); }
  bool HasModifiers() const noexcept { return !_modifiers.empty(); }
  const std::vector<engine::Ptr<Effect>>& Effects() const noexcept { return _effects; }
  // Another one after each effect that came or went.
  uint32_t Revision() const noexcept { return _revision; }

  // Once in each frame: effects grow older, those whose time is over go.
  void Update(float deltaTime);
  // Soon: the memory that it reads can be on its way.
  void Fetch() const {
    for (const Active& active : _modifiers) __builtin_prefetch(&active);
  }
  // The modifiers that work in this frame, each with the factor for what it changes in it.
  template <class F>
  void ForEachModifier(float deltaTime, F&& function) {
    for (const Active& active : _modifiers) {
      const ParameterModifierDefinition& modifier = *active.modifier;
      if (modifier.IsInterval() && !active.effect->IsDue(modifier, deltaTime)) continue;
      function(active, modifier.frequency == EValueUpdateFrequency::PerSecond ? deltaTime : 1);
    }
  }
  struct Active {
    const ParameterModifierDefinition* modifier;
    const EffectDefinition* definition;
    Effect* effect;
  };
  void Clear();
  void Close();  // for good: it takes no more

  // Where its effects are seen; without a place nowhere.
  void ShowOn(const EntityTransforms& transforms) noexcept { _shownOn = &transforms; }
  // The look that the effects give the entity; none is its own.
  engine::Event<void(const engine::Ptr<engine::Material>&)>& OnMaterialChanged() {
    return _materials.OnMaterialChanged;
  }

  // The first effect of an element has come.
  engine::Event<void(const engine::Ptr<ElementaryDamageType>&)> OnElementaryTypeAdded;

 private:
  friend class Effect;
  template <class F>
  engine::Ptr<Effect> Add(const EffectDefinition& definition, const VersionedEntityController& caster, int level,
                          F&& make);
  void Append(const engine::Ptr<Effect>& effect);
  void RemoveAt(size_t index);
  void Show(Effect& effect);
  void Hide(Effect& effect);

  const EntityTransforms* _shownOn = nullptr;
  EffectsMaterialContainer _materials;
  EffectsVFXContainer _vfx;

  std::vector<engine::Ptr<Effect>> _effects;
  std::vector<engine::Ptr<Effect>> _removed;  // since the last update: what they did may still be on its way
  bool _isClosed = false;

  // What each frame reads comes last, beside that of the traits.
  bool _isQuiet = true;  // the next update has nothing to do: no effect will go by itself, none was removed
  uint32_t _revision = 0;
  std::vector<Active> _modifiers;  // of the effects, so that most frames needn't look at these
};

}  // namespace vantor
