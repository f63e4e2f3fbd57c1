#pragma once

#include "engine/scene/Component.h"
#include "framework/events/EventSubscriptions.h"

namespace vantor {

class RewardView;
struct ImpactRecalculationRequested;
struct LoadoutConfigDTO;

// The wagons, perks and abilities that gear brings along from the start of a run.
class EqupmentStartingLoadoutList : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void OnStart() override;
  void OnDestroy() override { _subscriptions.Clear(); }

 private:
  void OnImpactRecalculationRequested(const ImpactRecalculationRequested& impact);
  void UpdateLoadout(const std::vector<LoadoutConfigDTO>& loadouts);

  engine::Ref<RewardView> _rewardView;
  DefaultEventSubscriptions _subscriptions;
};

}  // namespace vantor
