/*
 * Drops targets from the list of a query, one condition for each kind of step. The base class
 * walks the list and asks IsSuitableTarget of the step about each target, so a new filter needs
 * just that answer and its fields. Most conditions depend on the target alone or on the request,
 * and are worked out afresh; visibility costs a raycast and is remembered for a while, which makes
 * that step the one with state.
 */
#include "entities/targeting/TargetFilters.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/base/LogConsole.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityView.h"

namespace vantor {

using Request = TargetBehaviourRequest;
using Status = TargetBehaviourStatus;

void AFilterTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<AFilterTargetBehaviourSO>().Base<ATargetBehaviourSO>();
}

// A list that is already empty fails as well, so a filter can't be the first step of
// TryGettingTarget, but it can be for TryFilterTarget, which puts its target in beforehand.
Status AFilterTargetBehaviourSO::TryGettingTarget(const Request& request, TargetList& targets,
                                                  const TargetOrderScoreModifier&) {
  std::erase_if(targets, [&](const TargetOrderedEntity& target) { return !IsSuitableTarget(*target.entity, request); });
  return targets.empty() ? Status::Failure : Status::Success;
}

void ExcludeSelfTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<ExcludeSelfTargetBehaviourSO>().Base<AFilterTargetBehaviourSO>();
}

// A request without an entity excludes nobody.
bool ExcludeSelfTargetBehaviourSO::IsSuitableTarget(EntityController& target, const Request& request) {
  return &target != request.entity;
}

void FilterGroupTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<FilterGroupTargetBehaviourSO>().Base<AFilterTargetBehaviourSO>().Field(
      "_groups", &FilterGroupTargetBehaviourSO::_groups);
}

// With no groups chosen nobody is suitable.
bool FilterGroupTargetBehaviourSO::IsSuitableTarget(EntityController& target, const Request&) {
  return std::ranges::find(_groups, target.Model().Group()) != _groups.end();
}

void FilterRangeTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<FilterRangeTargetBehaviourSO>()
      .Base<AFilterTargetBehaviourSO>()
      .Field("_customRange", &FilterRangeTargetBehaviourSO::_customRange)
      .Field("_range", &FilterRangeTargetBehaviourSO::_range);
}

bool FilterRangeTargetBehaviourSO::IsSuitableTarget(EntityController& target, const Request& request) {
  // The custom range wins even when the request has a larger one: with 3 against 10, a target at 3
  // stays and one at 5 is dropped.
  const std::optional<float> range = _customRange ? _range : request.range;
  return !range || Distance(request.position, target.TargetPosition()) <= *range;
}

void FilterTagTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<FilterTagTargetBehaviourSO>().Base<AFilterTargetBehaviourSO>().Field("_tags",
                                                                                  &FilterTagTargetBehaviourSO::_tags);
}

bool FilterTagTargetBehaviourSO::IsSuitableTarget(EntityController& target, const Request&) {
  return target.Tags().Contains(_tags);
}

void FilterElementaryTypeTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<FilterElementaryTypeTargetBehaviourSO>().Base<AFilterTargetBehaviourSO>().Field(
      "_types", &FilterElementaryTypeTargetBehaviourSO::_types);
}

// One matching element is enough; with no types chosen nobody is suitable.
bool FilterElementaryTypeTargetBehaviourSO::IsSuitableTarget(EntityController& target, const Request&) {
  const EffectsContainer& effects = target.Model().Effects();
  return !effects.IsEmpty() &&
         std::ranges::any_of(_types, [&](const auto& type) { return effects.HasElementaryType(type); });
}

void FilterParameterTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<FilterParameterTargetBehaviourSO>()
      .Base<AFilterTargetBehaviourSO>()
      .Field("_parameter", &FilterParameterTargetBehaviourSO::_parameter)
      .Field("_hasMinLimit", &FilterParameterTargetBehaviourSO::_hasMinLimit)
      .Field("_minLimitIncluded", &FilterParameterTargetBehaviourSO::_minLimitIncluded)
      .Field("_hasMaxLimit", &FilterParameterTargetBehaviourSO::_hasMaxLimit)
      .Field("_maxLimitIncluded", &FilterParameterTargetBehaviourSO::_maxLimitIncluded);
}

bool FilterParameterTargetBehaviourSO::IsSuitableTarget(EntityController& target, const Request&) {
  if (!_hasMinLimit && !_hasMaxLimit) return true;
  const float value = target.GetParameterValue(_parameter);
  // Limits count as inside. A limit that is switched off is not looked at, whatever its value.
  return !(_hasMinLimit && value < _minLimitIncluded) && !(_hasMaxLimit && value > _maxLimitIncluded);
}

void FilterVisibleTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<FilterVisibleTargetBehaviourSO>()
      .Base<AFilterTargetBehaviourSO>()
      .Field("_cacheLifetime", &FilterVisibleTargetBehaviourSO::_cacheLifetime)
      .Field("_layerMask", &FilterVisibleTargetBehaviourSO::_layerMask)
      .Field("_mode", &FilterVisibleTargetBehaviourSO::_mode);
}

bool FilterVisibleTargetBehaviourSO::IsSuitableTarget(EntityController& target, const Request& request) {
  if (request.entity == nullptr) {
    engine::LogWarning("For the raycast filter to work, you need to specify the request entity");
    return false;
  }
  // The asking entity is part of the key because many queries may share this step, and each asker
  // sees something else. An answer may be out of date by up to _cacheLifetime: a wall that moves
  // in between is noticed only when the ray is cast again.
  return _cache.Get(request.entity->View()->InstanceId(), target.View()->InstanceId(),
                    static_cast<float>(engine::Time().time), _cacheLifetime,
                    [&] { return Sees(*request.entity, target); });
}

// Casts one ray between the points where the two are aimed at. If the layers hold targets, the
// first hit has to belong to the target, and hitting nothing means not seen. If they hold
// obstacles, hitting nothing means seen, and a hit on a part of the target itself does no harm.
bool FilterVisibleTargetBehaviourSO::Sees(const EntityController& from, const EntityController& target) const {
  const bool seesTargets = _mode == Mode::TargetOverlapping;
  const engine::Vector3 origin = from.TargetPosition(), way = target.TargetPosition() - origin;
  // Obstacles behind the target hide nothing.
  const auto hit = engine::CollisionWorld::Current().Raycast(
      {origin, way.Normalized()}, seesTargets ? engine::kAnyDistance : way.Length(), _layerMask);
  return hit ? hit->Object().Transform().IsChildOf(*target.Transforms().root) : !seesTargets;
}

}  // namespace vantor
