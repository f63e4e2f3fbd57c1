#pragma once

#include "ui/lists/LinearPooledScroller.h"

namespace vantor {

class TrainRoadPageView;
class TrainRoadWaypointCard;

// The cards of the train road. It stands beside the page.
class TrainRoadWaypointsScroller : public LinearPooledScroller {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

  void ShowItems(int count);
  engine::Ref<TrainRoadWaypointCard> VisibleCard(int index) const;  // none while it isn't seen

 private:
  class TrainRoadWaypointScrollableElement;

  engine::Ref<TrainRoadWaypointCard> _cardPrefab;
  int _poolSize = 10;
  engine::Ref<TrainRoadPageView> _pageView;
  engine::Ptr<TrainRoadWaypointScrollableElement> _cards;
};

}  // namespace vantor
