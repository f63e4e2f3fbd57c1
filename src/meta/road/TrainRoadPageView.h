#pragma once

#include "framework/events/EventSubscriptions.h"
#include "ui/views/Views.h"

namespace vantor {

class InputBlockerService;
class TrainRoadService;
class TrainRoadWaypointsScroller;
struct TrainRoadChanged;
enum class TrainRoadWaypointState : int;

struct TrainRoadPageConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "TrainRoadPageView"; }
  bool IsReusable() const override { return false; }
};

// The train road, a card for each of its waypoints. What was bought is shown once it has happened: the card lights up,
// and the page goes on to the next one.
class TrainRoadPageView : public ZelTweenAnimatedPageView<TrainRoadPageConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

  // The waypoint that is shown as the next one; it comes after the service's while a purchase is shown.
  int ShownTrainRoadIndex() const noexcept { return _shownTrainRoadIndex; }
  TrainRoadWaypointState CalculateState(int index) const;

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override { _defaultEventSubscriptions.Clear(); }

 private:
  void UpdateVisibleItems();
  void OnTrainRoadChanged(const TrainRoadChanged&);
  engine::Task<> ShowClaimingAnimation();
  engine::Task<> GoOn();
  void OnAddDebugButtonClicked();

  engine::Ref<TrainRoadWaypointsScroller> _waypointsScroller;
  CachedService<TrainRoadService> _trainRoadService;
  CachedService<InputBlockerService> _inputBlockerService;
  DefaultEventSubscriptions _defaultEventSubscriptions;
  int _shownTrainRoadIndex = 0;
};

}  // namespace vantor
