#pragma once

#include <span>

#include "engine/content/DataAsset.h"
#include "entities/targeting/TargetBehaviourRequest.h"
#include "entities/targeting/TargetOrderScores.h"

namespace vantor {

class VersionedEntityController;

enum class TargetBehaviourStatus {
  Success,
  Failure,                 // the query finds nobody, unless a later step begins it anew
  InterruptIfSuccessful,   // this will do; the same as the next one after a failure
  IgnorePreviousFailures,  // the query begins anew after this step
};

// One step of a query for targets: it changes the list that the step before it has left. Many queries share a step.
class ATargetBehaviourSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Whether it also runs after a failure, and gives the latter two statuses.
  virtual bool HasExtendedStatuses() const { return false; }
  virtual TargetBehaviourStatus TryGettingTarget(const TargetBehaviourRequest& request, TargetList& targets,
                                                 const TargetOrderScoreModifier& modifier) = 0;
};

// A query for targets, as a field of whoever asks:
//
//   for (EntityController* enemy : _targetBehaviour.TryGettingTarget(*this)) ...
//
// Answers are valid until it is asked again, and not beyond the frame.
class TargetBehaviourContainer {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The best one first; empty when there is none.
  std::span<EntityController* const> TryGettingTarget(const TargetBehaviourRequest& request) const;
  std::span<const TargetOrderedEntity> TryGettingTargetWithScores(const TargetBehaviourRequest& request) const;
  // Whether this one, as the only one to begin with, would still be the best. Without steps nobody is.
  bool TryFilterTarget(const TargetBehaviourRequest& request, const VersionedEntityController& target) const;

  const std::vector<engine::Ptr<ATargetBehaviourSO>>& Steps() const noexcept { return _targetBehaviours; }

 private:
  bool Run(const TargetBehaviourRequest& request, TargetList& targets) const;

  std::vector<engine::Ptr<ATargetBehaviourSO>> _targetBehaviours;
  // The last answer.
  mutable TargetList _orderedTargets;
  mutable std::vector<EntityController*> _availableTargets;
};

}  // namespace vantor
