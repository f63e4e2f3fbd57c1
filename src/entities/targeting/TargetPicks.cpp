/*
 * Narrows a list of targets down, or decides from its length whether the query may end. Taking the
 * first ones relies on scores that earlier steps have written, while the weighted draw ignores
 * these and reads a parameter of each entity. None of the three writes scores, so the modifier
 * goes unused.
 */
#include "entities/targeting/TargetPicks.h"

#include <algorithm>

#include "core/values/RandomHelper.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"

namespace vantor {

using Modifier = TargetOrderScoreModifier;
using Request = TargetBehaviourRequest;
using Status = TargetBehaviourStatus;

void TakeFirstTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<TakeFirstTargetBehaviourSO>().Base<ATargetBehaviourSO>().Field("_count",
                                                                            &TakeFirstTargetBehaviourSO::_count);
}

Status TakeFirstTargetBehaviourSO::TryGettingTarget(const Request&, TargetList& targets, const Modifier&) {
  if (targets.empty()) return Status::Failure;
  const auto count = std::max(_count, 1);
  // Returns the list in the order it had: with a count of 3 and 3 targets nothing gets sorted.
  if (static_cast<size_t>(count) >= targets.size()) return Status::Success;
  if (count == 1) {
    // One pass is enough for a single target. Of equal ones the earliest in the list wins.
    targets.front() = *std::min_element(targets.begin(), targets.end());
  } else {
    std::partial_sort(targets.begin(), targets.begin() + count, targets.end());
  }
  targets.erase(targets.begin() + count, targets.end());
  return Status::Success;
}

void TakeWeightedRandomTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<TakeWeightedRandomTargetBehaviourSO>()
      .Base<ATargetBehaviourSO>()
      .Field("_weightParameter", &TakeWeightedRandomTargetBehaviourSO::_weightParameter)
      .Field("_count", &TakeWeightedRandomTargetBehaviourSO::_count);
}

Status TakeWeightedRandomTargetBehaviourSO::TryGettingTarget(const Request&, TargetList& targets, const Modifier&) {
  const auto weightOf = [this](const TargetOrderedEntity& target) {
    // A negative parameter counts as 0, so it can't reduce the sum that the others share.
    return std::max(target.entity->GetParameterValue(_weightParameter), 0.f);
  };
  const float sum = GetSummaryWeight(targets, weightOf);
  if (sum <= 0) return Status::Failure;
  _targetsCache.clear();
  // Each draw is made from the full list, so targets must stay unchanged until the swap. A count
  // of 3 gives three entries even if there is one target.
  for (int i = 0; i < std::max(_count, 1); ++i) _targetsCache.push_back(*PickByWeight(targets, weightOf, sum).first);
  targets.swap(_targetsCache);
  return Status::Success;
}

void InterruptTargetBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<InterruptTargetBehaviourSO>().Base<ATargetBehaviourSO>().Field(
      "_targetsAmountToInterrupt", &InterruptTargetBehaviourSO::_targetsAmountToInterrupt);
}

Status InterruptTargetBehaviourSO::TryGettingTarget(const Request&, TargetList& targets, const Modifier&) {
  return targets.size() >= static_cast<size_t>(std::max(_targetsAmountToInterrupt, 1)) ? Status::InterruptIfSuccessful
                                                                                       : Status::IgnorePreviousFailures;
}

}  // namespace vantor
