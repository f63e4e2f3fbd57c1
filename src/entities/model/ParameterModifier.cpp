/*
 * Describes a modifier's fields to the type system, keeps its target valid while it is built, and
 * writes it as a short formula. The setters for target mode and target entity both pass through
 * Checked, so they can be called in either order.
 */
#include "entities/model/ParameterModifier.h"

#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"

namespace vantor {

using Definition = ParameterModifierDefinition;

void Definition::Describe(engine::TypeBuilder& type) {
  type.Class<ParameterModifierDefinition>()
      .Field("target", &Definition::target)
      .Field("targetMode", &Definition::targetMode)
      .Field("targetEntity", &Definition::targetEntity)
      .Field("calculationType", &Definition::calculationType)
      .Field("source", &Definition::source)
      .Field("sourceMode", &Definition::sourceMode)
      .Field("sourceEntity", &Definition::sourceEntity)
      .Field("constant", &Definition::constant)
      .Field("useCasterAttack", &Definition::useCasterAttack)
      .Field("frequency", &Definition::frequency)
      .Field("time", &Definition::time);
}

Definition Definition::Modify(const EntityParameter& target) {
  return Definition().Target(target).TargetMode(EEntityParameterMode::Modified);
}

Definition Definition::TargetMode(EEntityParameterMode mode) const {
  return With(&Definition::targetMode, mode).Checked();
}

Definition Definition::TargetEntity(EAffectedEntity entity) const {
  return With(&Definition::targetEntity, entity).Checked();
}

// Modified together with TraitCaster becomes Base, with a warning:
// Modify(x).TargetEntity(TraitCaster) ends up in Base. The mode does not return if the entity is
// changed back later. Fields that are written directly do not pass through here.
Definition Definition::Checked() const {
  if (targetMode != EEntityParameterMode::Modified || targetEntity != EAffectedEntity::TraitCaster) return *this;
  engine::LogWarning("Target mode was changed to Base because the target entity is the caster");
  return With(&Definition::targetMode, EEntityParameterMode::Base);
}

// --- as text ---

namespace {

// The mode goes around the owner: a modified DAMAGE of the caster gives "m(Caster.DAMAGE)".
std::string TextOf(const EntityParameter& parameter, EEntityParameterMode mode, EAffectedEntity entity) {
  const std::string name = (entity == EAffectedEntity::TraitCaster ? "Caster." : "") + parameter.Name();
  return mode == EEntityParameterMode::Modified ? "m(" + name + ")" : name;
}

std::string FrequencyOf(const Definition& definition) {
  switch (definition.frequency) {
    case EValueUpdateFrequency::EachFrame:
      return {};
    case EValueUpdateFrequency::PerSecond:
      return " per second";
    case EValueUpdateFrequency::EachInterval:
      return engine::Format(" each {0:0.##}s", definition.time);
  }
  // Reached only by a number outside the enum.
  return "Unknown";
}

}  // namespace

std::string Definition::ToString() const {
  // Indexed by EValueCalculationType, so the entries must follow its order.
  static constexpr const char* kOperators[] = {" = ", " = ", " += ", " -= ", " = ", " += ", " -= "};
  const auto type = static_cast<size_t>(calculationType);
  // A negative value turns into a huge one in the cast and is caught here as well.
  if (type >= std::size(kOperators)) return "Unknown";
  std::string text = TextOf(target, targetMode, targetEntity) + kOperators[type];
  if (calculationType == EValueCalculationType::SetEmpty) return text + "0" + FrequencyOf(*this);
  // Relies on the percentage kinds standing last in the enum.
  const bool isPart = calculationType >= EValueCalculationType::SetValuePercentage;
  if (isPart) text += TextOf(source, sourceMode, sourceEntity) + " * ";
  text += engine::Format(isPart ? "{0}%" : "{0}", constant);
  // The caster's attack is shown for these two targets only. A full text is "CURRENT_HEALTH -=
  // Caster.DAMAGE * 50% * CasterAttack per second".
  const bool isScaled = target == EntityParameters::CURRENT_HEALTH || target == EntityParameters::DAMAGE;
  return text + (useCasterAttack && isScaled ? " * CasterAttack" : "") + FrequencyOf(*this);
}

}  // namespace vantor
