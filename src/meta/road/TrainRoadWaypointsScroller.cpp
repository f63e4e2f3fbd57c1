/*
 * Feeds the pooled list with the cards of the train road. ShowItems adds the same element once for
 * each waypoint, and when an item becomes visible the element initialises its card with the page
 * and the item's index. Only cards in view can be had through VisibleCard.
 */
#include "meta/road/TrainRoadWaypointsScroller.h"

#include "engine/types/Describe.h"
#include "meta/road/TrainRoadPageView.h"
#include "meta/road/TrainRoadWaypointCard.h"

namespace vantor {

// One object for all waypoints, which finds them by their index.
class TrainRoadWaypointsScroller::TrainRoadWaypointScrollableElement : public IGenericScrollableElement {
 public:
  explicit TrainRoadWaypointScrollableElement(TrainRoadWaypointsScroller& scroller) : _scroller(&scroller) {}
  engine::Ref<engine::RectTransform> Prefab() const override { return _scroller->_cardPrefab->Owner().RectTransform(); }
  int ItemsPerPool() const override { return _scroller->_poolSize; }
  // The pooled instance may have shown another waypoint before, so the card is initialised again
  // each time.
  void OnBecameVisible(ScrollerItem& item) override {
    item.instance->Get<TrainRoadWaypointCard>()->Init(_scroller->_pageView, item.index);
  }

 private:
  engine::Ref<TrainRoadWaypointsScroller> _scroller;
};

void TrainRoadWaypointsScroller::Describe(engine::TypeBuilder& type) {
  type.Class<TrainRoadWaypointsScroller>("Game.Meta.TrainRoad.UI.TrainRoadWaypointsScroller")
      .Base<LinearPooledScroller>()
      .Requires<TrainRoadPageView>()
      .Field("_cardPrefab", &TrainRoadWaypointsScroller::_cardPrefab)
      .Option("Required")
      .Field("_poolSize", &TrainRoadWaypointsScroller::_poolSize);
}

void TrainRoadWaypointsScroller::OnWake() {
  // The page is on the same object, as Requires in Describe demands.
  _pageView = Get<TrainRoadPageView>();
  _cards = engine::New<TrainRoadWaypointScrollableElement>(*this);
  LinearPooledScroller::OnWake();
}

void TrainRoadWaypointsScroller::ShowItems(int count) {
  // Drops the former items first, so that a second call replaces the list instead of lengthening
  // it.
  ClearAllData();
  for (int i = 0; i < count; ++i) AddItem(_cards);
  // Positions come before visibility, which is decided by where the items lie.
  RecomputeAllItemsPosition();
  UpdateAllItemsVisibility();
}

// Gives an empty reference when the index isn't in view, so callers have to check it.
engine::Ref<TrainRoadWaypointCard> TrainRoadWaypointsScroller::VisibleCard(int index) const {
  const ScrollerItem* item = TryGetVisibleItem(index);
  return item != nullptr ? item->instance->Get<TrainRoadWaypointCard>() : engine::Ref<TrainRoadWaypointCard>();
}

}  // namespace vantor
