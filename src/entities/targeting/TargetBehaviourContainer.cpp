#include "entities/targeting/TargetBehaviourContainer.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"

namespace vantor {

using Status = TargetBehaviourStatus;

void ATargetBehaviourSO::Describe(engine::TypeBuilder& type) { type.Class<ATargetBehaviourSO>().Base<DataAsset>(); }

void TargetBehaviourContainer::Describe(engine::TypeBuilder& type) {
  type.Class<TargetBehaviourContainer>().Field("_targetBehaviours", &TargetBehaviourContainer::_targetBehaviours);
}

// Leaves the best one in front.
bool TargetBehaviourContainer::Run(const TargetBehaviourRequest& request) const {
  TargetList& targets = _orderedTargets;
  bool failed = false;
  int rank = 0;
  for (const auto& step : _targetBehaviours) {
    const TargetOrderScoreModifier modifier(rank++);
    if (failed && !(step && step->HasExtendedStatuses())) continue;
    const Status status = step ? step->TryGettingTarget(request, targets, modifier) : Status::Failure;
    if (status == Status::InterruptIfSuccessful && !failed) break;
    if (status == Status::Failure) {
      failed = true;
    } else if (status != Status::Success) {
      targets.clear();
      failed = false;
      rank = 0;
    }
  }
  if (failed || targets.empty()) return false;
  std::swap(targets.front(), *std::min_element(targets.begin(), targets.end()));
  return true;
}

std::span<const TargetOrderedEntity> TargetBehaviourContainer::TryGettingTargetWithScores(
    const TargetBehaviourRequest& request) const {
  _orderedTargets.clear();
  if (!Run(request)) return {};
  std::sort(_orderedTargets.begin() + 1, _orderedTargets.end());
  return _orderedTargets;
}

std::span<EntityController* const> TargetBehaviourContainer::TryGettingTarget(
    const TargetBehaviourRequest& request) const {
  _availableTargets.clear();
  for (const TargetOrderedEntity& target : TryGettingTargetWithScores(request)) {
    _availableTargets.push_back(target.entity);
  }
  return _availableTargets;
}

bool TargetBehaviourContainer::TryFilterTarget(const TargetBehaviourRequest& request,
                                               const VersionedEntityController& target) const {
  EntityController* const entity = target.Get();
  if (entity == nullptr) return false;
  _orderedTargets.assign(1, {entity});
  return Run(request) && _orderedTargets.front().entity == entity;
}

}  // namespace vantor
