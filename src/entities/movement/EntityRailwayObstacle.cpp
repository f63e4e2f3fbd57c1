/*
 * Divides an obstacle's health into ranges, shows the visual of the current one, and settles what
 * a collision costs both sides. Changes of health go through UpdateCurrentState, which swaps
 * visuals and plays the feedback of a range left downwards. A PickUpEvent looks the range up
 * afresh, lets HandleImpactor slow, affect and damage the train, and then sets the obstacle's own
 * health to zero. From that point _hasCollided shuts off the first path.
 */
#include "entities/movement/EntityRailwayObstacle.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/damage/ImpactHelper.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityView.h"

namespace vantor {

namespace {

// Compared with a strict "greater than" to ask for more than nothing: zero, negative values and
// NaN all fail.
constexpr float kLeast = std::numeric_limits<float>::denorm_min();

}  // namespace

void EntityRailwayObstacle::HealthRangeConfig::Describe(engine::TypeBuilder& type) {
  type.Class<HealthRangeConfig>()
      .Field("minHealthFraction", &HealthRangeConfig::minHealthFraction)
      .Field("damageFractionToImpactor", &HealthRangeConfig::damageFractionToImpactor)
      .Field("speedDecreaseFractionToImpactor", &HealthRangeConfig::speedDecreaseFractionToImpactor)
      .Field("appliedEffect", &HealthRangeConfig::appliedEffect)
      .Field("currentVisual", &HealthRangeConfig::currentVisual)
      .Field("rangeDecreasedFeedback", &HealthRangeConfig::rangeDecreasedFeedback)
      .Field("rangeDecreasedVfx", &HealthRangeConfig::rangeDecreasedVfx)
      .Field("collisionVfx", &HealthRangeConfig::collisionVfx);
}

void EntityRailwayObstacle::Describe(engine::TypeBuilder& type) {
  type.Class<EntityRailwayObstacle>().Base<EntityComponent>().Field("_healthRanges",
                                                                    &EntityRailwayObstacle::_healthRanges);
}

void EntityRailwayObstacle::OnWake() {
  // FindRange counts thresholds, so its result is a valid index only while the list ascends. Among
  // equal thresholds the last one wins, and the stable sort keeps their configured order.
  std::ranges::stable_sort(_healthRanges, {}, &HealthRangeConfig::minHealthFraction);
}

void EntityRailwayObstacle::OnInitialize() {
  // With -1 as the previous range, the update below sees a change as soon as a range is found and
  // sets the visuals, but plays no feedback.
  _currentHealthRangeIndex = -1;
  _hasCollided = false;
  Controller().AddListener(this, &EntityRailwayObstacle::OnPickedUp);
  for (const EntityParameter* parameter : {&EntityParameters::CURRENT_HEALTH, &EntityParameters::MAX_HEALTH}) {
    Model().Parameters().Subscribe(*parameter, {this, &EntityRailwayObstacle::OnHealthChanged});
  }
  UpdateCurrentState(true);
}

void EntityRailwayObstacle::OnReset(bool) {
  Controller().RemoveListener(this, &EntityRailwayObstacle::OnPickedUp);
  for (const EntityParameter* parameter : {&EntityParameters::CURRENT_HEALTH, &EntityParameters::MAX_HEALTH}) {
    Model().Parameters().Unsubscribe(*parameter, {this, &EntityRailwayObstacle::OnHealthChanged});
  }
  _currentHealthRangeIndex = -1;
  _hasCollided = false;
}

void EntityRailwayObstacle::OnHealthChanged(const EntityParameterDTO& change) {
  UpdateCurrentState(change.sourceInfo.suppressFeedback);
}

int EntityRailwayObstacle::FindRange() {
  const float highest = Controller().GetParameterValue(EntityParameters::MAX_HEALTH);
  const float health = Controller().GetParameterValue(EntityParameters::CURRENT_HEALTH);
  // A maximum of zero gives 0 instead of a division by zero, and health above the maximum counts
  // as full.
  const float fraction = highest > kLeast ? engine::Clamp01(health / highest) : 0;
  int range = -1;
  // With thresholds 0, 0.3 and 0.7 and health 50 of 100, two are at or below 0.5, so the index is
  // -1 + 2 = 1. Below the lowest threshold, or without ranges, it stays -1.
  for (const HealthRangeConfig& each : _healthRanges) range += each.minHealthFraction <= fraction;
  return range;
}

void EntityRailwayObstacle::UpdateCurrentState(bool suppressFeedback) {
  // The collision sets the health to zero; without this check that would switch the visual and
  // play the feedback of a lost range on top of the collision.
  if (_hasCollided) return;
  const int previous = std::exchange(_currentHealthRangeIndex, FindRange());
  if (previous == _currentHealthRangeIndex) return;
  for (size_t i = 0; i < _healthRanges.size(); ++i) {
    const engine::Ref<engine::SceneObject>& visual = _healthRanges[i].currentVisual;
    if (visual) visual->SetActive(static_cast<int>(i) == _currentHealthRangeIndex);
  }
  // The first range after a start, a gain of health and a suppressed change swap the visual
  // silently.
  if (previous < 0 || suppressFeedback || _currentHealthRangeIndex > previous) return;
  // Feedback comes from the range that was left, not the one entered: a drop from 2 to 0 plays
  // that of 2 and skips 1.
  const HealthRangeConfig& left = _healthRanges[static_cast<size_t>(previous)];
  const engine::Transform& place = *Controller().Transforms().vfx;
  if (left.rangeDecreasedFeedback) left.rangeDecreasedFeedback->Play(place.Position());
  if (!left.rangeDecreasedVfx.IsEmpty()) left.rangeDecreasedVfx.Spawn(place.Position(), place.Rotation());
}

void EntityRailwayObstacle::OnPickedUp(const PickUpEvent& event) {
  const engine::Ptr<EntityController> self(&Controller());  // whatever the train's listeners do
  // HandleImpactor can set off listeners that end either life, so both handles are tested again
  // after it.
  const VersionedEntityController obstacle(*self), train = event.picker;
  _currentHealthRangeIndex = FindRange();
  // The lowest range, index 0, costs the train nothing, and neither does -1.
  if (_currentHealthRangeIndex > 0 && train) {
    const HealthRangeConfig& range = _healthRanges[static_cast<size_t>(_currentHealthRangeIndex)];
    const engine::Transform& place = *self->Transforms().vfx;
    if (!range.collisionVfx.IsEmpty()) range.collisionVfx.Spawn(place.Position(), place.Rotation());
    HandleImpactor(range, *train);
  }
  if (!obstacle) return;
  // Must precede the change of health, which comes back through OnHealthChanged.
  _hasCollided = true;
  ParameterChangeInfo info = ParameterChangeInfo().AttackType(EAttackType::Ramming);
  if (train) {
    const engine::Transform& root = *train->Transforms().root;
    info = info.SourceInstanceId(train->View()->InstanceId()).HitRay(root.Position(), root.Forward());
  }
  self->SetParameter(EntityParameters::CURRENT_HEALTH, 0, info);
}

void EntityRailwayObstacle::HandleImpactor(const HealthRangeConfig& range, EntityController& train) {
  const VersionedEntityController target(train), obstacle(Controller());
  const engine::Vector3 back = -train.Transforms().root->Forward();
  const ParameterChangeInfo info = ParameterChangeInfo()
                                       .AttackType(EAttackType::Ramming)
                                       .SourceInstanceId(Controller().View()->InstanceId())
                                       .HitRay(Transform().Position(), back);
  // A DAMAGE of 200 with a fraction of 0.25 takes 50 health from the train.
  const float damage = Controller().GetParameterValue(EntityParameters::DAMAGE) * range.damageFractionToImpactor;
  if (range.speedDecreaseFractionToImpactor > kLeast) {
    const float strength = ImpactHelper::GetHittingStrengthFraction(Controller(), train, ImpactType::Ram);
    ImpactHelper::ModifySpeed(train, EntityParameters::CURRENT_SPEED, EntityParameters::MAX_SPEED,
                              strength * range.speedDecreaseFractionToImpactor, back, 0, info);
  }
  // The change of speed may already have ended the train's life, so from here on the handle is
  // asked before each step and the plain reference is left alone.
  if (range.appliedEffect && target) {
    target->Model().Effects().AddEffect(engine::New<Effect>(range.appliedEffect->Definition(), obstacle));
  }
  if (damage > kLeast && target) target->AddParameter(EntityParameters::CURRENT_HEALTH, -damage, info);
}

}  // namespace vantor
