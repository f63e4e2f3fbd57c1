/*
 * Runs the steps of a query in order over one shared list of targets, sorts what is left by score
 * and copies it into the container that was asked. Since the list is shared, a step that asked
 * another container while it runs would clear the list it works on. The spans returned point into
 * the asked container, so its next answer of the same kind overwrites them.
 */
#include "entities/targeting/TargetBehaviourContainer.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"

namespace vantor {

using Status = TargetBehaviourStatus;

void ATargetBehaviourSO::Describe(engine::TypeBuilder& type) { type.Class<ATargetBehaviourSO>().Base<DataAsset>(); }

void TargetBehaviourContainer::Describe(engine::TypeBuilder& type) {
  type.Class<TargetBehaviourContainer>().Field("_targetBehaviours", &TargetBehaviourContainer::_targetBehaviours);
}

namespace {

// All queries work on one list: it stays in the processor's cache, which those of hundreds of weapons would not.
TargetList& WorkList() {
  TargetList& targets = engine::App::Current().Static<TargetList>();
  targets.clear();
  return targets;
}

}  // namespace

bool TargetBehaviourContainer::Run(const TargetBehaviourRequest& request, TargetList& targets) const {
  bool failed = false;
  int rank = 0;
  for (const auto& step : _targetBehaviours) {
    const TargetOrderScoreModifier modifier(rank++);
    // A failed query skips its plain steps, yet they still use up a rank. An empty slot counts as
    // a failure.
    if (failed && !(step && step->HasExtendedStatuses())) continue;
    const Status status = step ? step->TryGettingTarget(request, targets, modifier) : Status::Failure;
    if (status == Status::InterruptIfSuccessful && !failed) break;
    // Success from an extended step does not lift an earlier failure; it takes a restart, which
    // also counts ranks from 0 again.
    if (status == Status::Failure) {
      failed = true;
    } else if (status != Status::Success) {
      targets.clear();
      failed = false;
      rank = 0;
    }
  }
  // TryFilterTarget fills the list beforehand, so without the check for steps an empty query would
  // accept its target.
  if (failed || targets.empty() || _targetBehaviours.empty()) return false;
  std::sort(targets.begin(), targets.end());
  return true;
}

std::span<const TargetOrderedEntity> TargetBehaviourContainer::TryGettingTargetWithScores(
    const TargetBehaviourRequest& request) const {
  TargetList& targets = WorkList();
  if (!Run(request, targets)) return {};
  _orderedTargets.assign(targets.begin(), targets.end());
  return _orderedTargets;
}

std::span<EntityController* const> TargetBehaviourContainer::TryGettingTarget(
    const TargetBehaviourRequest& request) const {
  TargetList& targets = WorkList();
  if (!Run(request, targets)) return {};
  _availableTargets.clear();
  for (const TargetOrderedEntity& target : targets) _availableTargets.push_back(target.entity);
  return _availableTargets;
}

bool TargetBehaviourContainer::TryFilterTarget(const TargetBehaviourRequest& request,
                                               const VersionedEntityController& target) const {
  EntityController* const entity = target.Get();
  if (entity == nullptr) return false;
  TargetList& targets = WorkList();
  // A step that gathers targets replaces this one, and then it has to be the best of those.
  targets.emplace_back(entity);
  return Run(request, targets) && targets.front().entity == entity;
}

}  // namespace vantor
