/*
 * Scores targets by angle, distance, parameter or tag. The shared TryGettingTarget asks the
 * concrete class for its order and for a raw score, flips the sign where the highest should win,
 * and lets the modifier write the result into its rank. The list isn't reordered here; the scores
 * are there for whoever compares the targets afterwards. The multi-criteria sort runs several of
 * these on one rank, so that their weighted scores add up.
 */
#include "entities/targeting/TargetSorts.h"

#include "core/log/ZelLog.h"
#include "core/values/MathHelper.h"
#include "engine/base/Random.h"
#include "engine/types/Describe.h"

namespace vantor {

using Modifier = TargetOrderScoreModifier;
using Request = TargetBehaviourRequest;
using Status = TargetBehaviourStatus;

namespace {

ETargetOrder CastToCommonOrder(EDistanceTargetOrder order) {
  return order == EDistanceTargetOrder::RANDOM     ? ETargetOrder::RANDOM
         : order == EDistanceTargetOrder::FARTHEST ? ETargetOrder::DECENDING
                                                   : ETargetOrder::ACCENDING;
}

}  // namespace

void ASortedTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<ASortedTargetBehaviourSO>().Base<ATargetBehaviourSO>();
}

Status ASortedTargetBehaviourSO::TryGettingTarget(const Request& request, TargetList& targets,
                                                  const Modifier& modifier) {
  const ETargetOrder order = TargetOrder();
  for (auto& [entity, scores] : targets) {
    // A random order doesn't call GetScore at all. Each target draws a new number on every call,
    // so the order changes from query to query.
    const float score = order == ETargetOrder::RANDOM ? engine::SharedRandom().Value() : GetScore(*entity, request);
    // Lower scores win, so a descending order needs the sign turned: 3 and 8 become -3 and -8, and
    // the 8 comes first.
    modifier.AddScore(scores, order == ETargetOrder::DECENDING ? -score : score);
  }
  return targets.empty() ? Status::Failure : Status::Success;
}

void SortedAngleTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<SortedAngleTargetBehaviourSO>().Base<ASortedTargetBehaviourSO>().Field(
      "_targetOrder", &SortedAngleTargetBehaviourSO::_targetOrder);
}

ETargetOrder SortedAngleTargetBehaviourSO::TargetOrder() const { return CastToCommonOrder(_targetOrder); }

float SortedAngleTargetBehaviourSO::GetScore(EntityController& target, const Request& request) {
  return AngleBetween(request.direction, target.TargetPosition() - request.position);
}

void SortedDistanceTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<SortedDistanceTargetBehaviourSO>()
      .Base<ASortedTargetBehaviourSO>()
      .Field("_targetOrder", &SortedDistanceTargetBehaviourSO::_targetOrder)
      .Field("_useBounds", &SortedDistanceTargetBehaviourSO::_useBounds);
}

ETargetOrder SortedDistanceTargetBehaviourSO::TargetOrder() const { return CastToCommonOrder(_targetOrder); }

float SortedDistanceTargetBehaviourSO::GetScore(EntityController& target, const Request& request) {
  return _useBounds ? target.Model().Bounds().Distance(request.position)
                    : Distance(request.position, target.TargetPosition());
}

void SortedParameterTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<SortedParameterTargetBehaviourSO>()
      .Base<ASortedTargetBehaviourSO>()
      .Field("_parameter", &SortedParameterTargetBehaviourSO::_parameter)
      .Field("_targetOrder", &SortedParameterTargetBehaviourSO::_targetOrder);
}

float SortedParameterTargetBehaviourSO::GetScore(EntityController& target, const Request&) {
  return target.GetParameterValue(_parameter);
}

void SortedTagTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<SortedTagTargetBehaviourSO>().Base<ASortedTargetBehaviourSO>().Field(
      "_priorities", &SortedTagTargetBehaviourSO::_priorities);
}

// GetScore reads only what is built here, so a change to _priorities has no effect until this runs
// again.
void SortedTagTargetBehaviourSO::OnLoad() {
  _scores.clear();
  // Without an empty entry the rest come last: three tags get 0, 1 and 2, and everyone else 3.
  _defaultPriority = static_cast<float>(_priorities.size());
  float priority = 0;
  for (const EntityTag& tag : _priorities) {
    if (tag.IsEmpty()) {
      // If there are several empty entries, the last one decides.
      _defaultPriority = priority;
    } else {
      // A repeated tag keeps its last place only: A, B, A gives B 1 and A 2. Erasing before
      // appending also keeps the list in rising order, which GetScore needs.
      std::erase_if(_scores, [&](const auto& score) { return score.first == tag; });
      _scores.emplace_back(tag, priority);
    }
    // Counts empty and repeated entries too, so the number is the place in _priorities.
    ++priority;
  }
}

float SortedTagTargetBehaviourSO::GetScore(EntityController& target, const Request&) {
  for (const auto& [tag, priority] : _scores) {
    // The first match is the best one, since the scores rise along the list.
    if (target.Tags().Contains(tag)) return priority;
  }
  return _defaultPriority;
}

void SortedMultiCriteriaTargetBehaviourSO::Criteria::Describe(engine::TypeBuilder& type) {
  type.Class<Criteria>()
      .Field("targetBehaviour", &Criteria::targetBehaviour)
      .Option("Required")
      .Field("weight", &Criteria::weight)
      .Field("hasNormalizationLimit", &Criteria::hasNormalizationLimit)
      .Field("normalizationLimit", &Criteria::normalizationLimit);
}

void SortedMultiCriteriaTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<SortedMultiCriteriaTargetBehaviourSO>().Base<ATargetBehaviourSO>().Field(
      "_criteria", &SortedMultiCriteriaTargetBehaviourSO::_criteria);
}

Status SortedMultiCriteriaTargetBehaviourSO::TryGettingTarget(const Request& request, TargetList& targets,
                                                              const Modifier& modifier) {
  for (const Criteria& criterion : _criteria) {
    // A missing sort is reported and left out, and the other criteria still count.
    if (!criterion.targetBehaviour) {
      ZelLog::Error("Criteria target behaviour is null");
      continue;
    }
    const auto limit = criterion.hasNormalizationLimit ? std::optional(criterion.normalizationLimit) : std::nullopt;
    // Takes just the rank from the given modifier; weight and limit come from the criterion. A
    // distance of 5 with limit 10 and weight 1 adds 0.5, an angle of 90 with limit 180 and weight
    // 2 adds 1, so the target has 1.5.
    const Modifier its(modifier, criterion.weight, limit);
    // Scores that earlier criteria have added stay in the list when a later one fails.
    if (criterion.targetBehaviour->TryGettingTarget(request, targets, its) == Status::Failure) return Status::Failure;
  }
  return Status::Success;
}

}  // namespace vantor
