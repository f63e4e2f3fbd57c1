/*
 * Holds what effects are made of and the state of a running one. A definition comes either from
 * code, through Create and the calls that return changed copies, or from an EffectDefinitionSO,
 * which builds one from its fields. An Effect shares its definition and adds its caster, its
 * lifetime and a cooldown for each modifier when any of them works at intervals.
 */
#include "entities/model/Effect.h"

#include <atomic>

#include "engine/base/Format.h"
#include "engine/picture/Material.h"
#include "engine/text/FontMaterial.h"
#include "engine/types/Describe.h"
#include "entities/model/EffectsContainer.h"

namespace vantor {

using engine::Ptr;

void ElementaryDamageType::Describe(engine::TypeBuilder& type) {
  type.Class<ElementaryDamageType>()
      .Base<DataAsset>()
      .Field("_labelColor", &ElementaryDamageType::_labelColor)
      .Field("_isDefault", &ElementaryDamageType::_isDefault)
      .Field("_labelMaterial", &ElementaryDamageType::_labelMaterial)
      .Field("_priority", &ElementaryDamageType::_priority);
}

// --- definitions ---

EffectId EffectId::CreateFromDefinition(const EffectDefinitionSO& definition) {
  return EffectId(definition.InstanceId());
}

EffectId EffectId::CreateCustom() {
  static std::atomic<int> last = 0;  // ids are kept in statics, and instance ids are positive
  // Counts down before returning, so the first id is -1 and the next -2, apart from the positive
  // instance ids. Being atomic, it gives two threads different numbers.
  return EffectId(--last);
}

EffectDefinition EffectDefinition::Create(EffectId id, std::string name) {
  EffectDefinition definition;
  definition.id = id;
  definition.name = std::move(name);
  return definition;
}

EffectDefinition EffectDefinition::Modifier(ParameterModifierDefinition modifier) const {
  // The original stays as it is, so one definition can be the base of several. The result has to
  // be used, or the modifier is lost.
  EffectDefinition copy = *this;
  copy.modifiers.push_back(std::move(modifier));
  return copy;
}

EffectDefinition EffectDefinition::Duration(std::optional<float> seconds) const {
  // A negative time means no duration at all, the same as passing none, while 0 remains a duration
  // of 0.
  return With(&EffectDefinition::duration, seconds && *seconds < 0 ? std::nullopt : seconds);
}

void EffectDefinitionSO::Describe(engine::TypeBuilder& type) {
  type.Class<EffectDefinitionSO>()
      .Base<DataAsset>()
      .Field("_modifiers", &EffectDefinitionSO::_modifiers)
      .Field("_isDetachable", &EffectDefinitionSO::_isDetachable)
      .Field("_duration", &EffectDefinitionSO::_duration)
      .Field("_chance", &EffectDefinitionSO::_chance)
      .Field("_effectVFX", &EffectDefinitionSO::_effectVFX)
      .Field("_isWorldVFX", &EffectDefinitionSO::_isWorldVFX)
      .Field("_visualMaterial", &EffectDefinitionSO::_visualMaterial)
      .Field("_visualPriority", &EffectDefinitionSO::_visualPriority)
      .Field("_suppressFeedback", &EffectDefinitionSO::_suppressFeedback)
      .Field("_casterEffectVFX", &EffectDefinitionSO::_casterEffectVFX)
      .Field("_isCasterEffectDetachedFromEffect", &EffectDefinitionSO::_isCasterEffectDetachedFromEffect)
      .Field("_parameterChangeType", &EffectDefinitionSO::_parameterChangeType);
}

const Ptr<const EffectDefinition>& EffectDefinitionSO::Definition() const {
  // Built at the first call and then shared, so later changes to the fields of the asset don't
  // reach it.
  if (_definition) return _definition;
  EffectDefinition definition = EffectDefinition::Create(EffectId::CreateFromDefinition(*this), Name());
  definition.modifiers = _modifiers;
  for (ParameterModifierDefinition& modifier : definition.modifiers) {
    // A modifier in this mode refers to the target of the effect, whatever was authored. Only the
    // copy is changed, not the asset.
    if (modifier.targetMode == EEntityParameterMode::Modified) modifier.targetEntity = EAffectedEntity::EffectTarget;
  }
  definition.isDetachable = _isDetachable;
  // A negative time becomes 0 here, so a definition from an asset always has a duration. Whether
  // its effects are timed then depends on isDetachable alone.
  definition.duration = std::max(_duration, 0.0f);
  definition.chance = _chance;
  definition.elementaryType = _parameterChangeType;
  definition.suppressFeedback = _suppressFeedback;
  definition.visualVFX = _effectVFX;
  definition.visualVFXIsWorld = _isWorldVFX;
  definition.visualMaterial = _visualMaterial;
  definition.visualPriority = _visualPriority;
  definition.casterVisualVFX = _casterEffectVFX;
  definition.casterVisualVFXIsDetachedFromEffect = _isCasterEffectDetachedFromEffect;
  return _definition = engine::New<EffectDefinition>(std::move(definition));
}

// --- effects ---

Effect::Effect(Ptr<const EffectDefinition> definition, VersionedEntityController caster)
    : _duration(definition->duration.value_or(0)),
      _isTimed(definition->isDetachable && definition->duration),
      _definition(std::move(definition)),
      _effectCaster(std::move(caster)) {
  // The parameter has been moved from by now, hence the member. As the initializers read the
  // parameter too, _duration and _isTimed must stay declared before _definition in the class.
  const auto& modifiers = _definition->modifiers;
  if (std::ranges::none_of(modifiers, &ParameterModifierDefinition::IsInterval)) return;
  // Modifiers without an interval get an entry as well, so both lists have the same indices. Those
  // with one start at their full time and are first due after it has passed.
  for (const auto& modifier : modifiers) _cooldowns.push_back(modifier.IsInterval() ? modifier.time : 0);
}

bool Effect::CanBeProlongedFrom(const EffectDefinition& definition, const VersionedEntityController& caster,
                                int level) const {
  // Effects of another caster or level stay separate, even with the same definition.
  return IsAlive() && _definition->id == definition.id && Level == level && _effectCaster == caster;
}

void Effect::MarkAsDestroyed() noexcept {
  _destroyed = true;
  // The container has to learn that something changed. An effect outside of any container has
  // nobody to tell.
  if (_container != nullptr) _container->_isQuiet = false;
}

bool Effect::IsDue(const ParameterModifierDefinition& modifier, float deltaTime) {
  // The index comes from the address, so the modifier must be an element of this definition's own
  // list, not a copy. The cooldowns must exist, which takes at least one interval modifier.
  float& cooldown = _cooldowns[static_cast<size_t>(&modifier - _definition->modifiers.data())];
  const bool isDue = cooldown <= 0;
  // With a time of 1 and steps of 0.4 the cooldown goes 1, 0.6, 0.2, -0.2; the fourth call is due
  // and sets it back to 1.
  cooldown = isDue ? modifier.time : cooldown - deltaTime;
  return isDue;
}

std::string Effect::ToString() const {
  const EffectDefinition& definition = *_definition;
  if (definition.name.empty()) return {};
  std::string state;
  if (!IsAlive()) {
    state = "Expired";
  } else if (_isTimed) {
    // A timed effect surely has a duration to read, as the constructor checked. After 1.5 of 3
    // seconds this gives "1.5s/3s".
    state = engine::Format("{0:0.##}s/{1:0.##}s", _lifetime, *definition.duration);
  }
  return definition.name + " (" + state + ")";
}

}  // namespace vantor
