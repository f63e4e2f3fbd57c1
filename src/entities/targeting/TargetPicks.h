#pragma once

#include "configuration/types/EntityParameter.h"
#include "entities/targeting/TargetBehaviourContainer.h"

// Steps that end a search: those that keep a few targets, and one that is content with what there is.
namespace vantor {

class TakeFirstTargetBehaviourSO : public ATargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  TargetBehaviourStatus TryGettingTarget(const TargetBehaviourRequest& request, TargetList& targets,
                                         const TargetOrderScoreModifier& modifier) override;

 private:
  int _count = 1;
};

// Draws some by the share of their weight. One can be drawn more than once.
class TakeWeightedRandomTargetBehaviourSO : public ATargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  TargetBehaviourStatus TryGettingTarget(const TargetBehaviourRequest& request, TargetList& targets,
                                         const TargetOrderScoreModifier& modifier) override;

 private:
  EntityParameter _weightParameter;
  int _count = 1;
  TargetList _targetsCache;  // only to keep its memory
};

// Ends the query when there are enough targets, and else begins it anew with the next step.
class InterruptTargetBehaviourSO : public ATargetBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool HasExtendedStatuses() const override { return true; }
  TargetBehaviourStatus TryGettingTarget(const TargetBehaviourRequest& request, TargetList& targets,
                                         const TargetOrderScoreModifier& modifier) override;

 private:
  int _targetsAmountToInterrupt = 1;
};

}  // namespace vantor
