#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Event.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/motion/AnimationCurve.h"
#include "engine/motion/Tween.h"
#include "ui/lists/InstancePools.h"

namespace engine {
class ScrollView;
}

namespace vantor {

struct ScrollerItem;

// Shows one kind of entries of a scroller. One object serves any number of them, and finds the data by the item's
// index:
//
//   void OnBecameVisible(ScrollerItem& item) override { item.instance->Get<Card>()->Show(_cards[item.index]); }
class IGenericScrollableElement : public engine::Shared {
 public:
  virtual engine::Ref<engine::RectTransform> Prefab() const = 0;
  // How many objects are made when the scroller meets the template first, rather than while players scroll.
  virtual int ItemsPerPool() const { return 0; }
  virtual engine::Vector2 Size() const { return Prefab()->Size(); }
  virtual engine::Ref<engine::RectTransform> Instantiate(engine::RectTransform& parent);
  virtual void OnBecameVisible(ScrollerItem& item) = 0;
  virtual void OnBecameNotVisible(ScrollerItem& item) {}
};

struct ScrollerItem {
  engine::Ref<engine::RectTransform> prefab;
  engine::Ptr<IGenericScrollableElement> scrollableElement;
  engine::Vector2 position;  // of its upper left corner from the content's; y points upwards
  engine::Vector2 size;
  engine::Ref<engine::RectTransform> instance;  // while it is seen
  int index = 0;
};

ENGINE_ENUM(ScrollDirection, Horizontal, Vertical);

// A list of any length. Only the entries that are seen have scene objects, which come from pools. Whoever fills it says
// when: ClearAllData, AddItem for each entry, RecomputeAllItemsPosition, UpdateAllItemsVisibility. Derived classes say
// where the entries lie.
class APooledScroller : public engine::Component {
 public:
  struct AnimatedScrollParam {
    static void Describe(engine::TypeBuilder& type);
    float SecondsFor(float distance) const;

    float speed = 100;  // units a second
    float maxDuration = 1;
    engine::AnimationCurve lerpToStepCurve = engine::AnimationCurve::EaseInOut();
    bool useCustomDuration = false;
    float customDuration = 0.5f;
    std::function<void()> onCompleteScroll;  // after a jump, however it ended, unless the list has gone
  };

  static void Describe(engine::TypeBuilder& type);

  // Behind all others, or at the index. It isn't seen before the next layout.
  ScrollerItem& AddItem(engine::Ptr<IGenericScrollableElement> element, int index = -1);
  // Lays out all entries, and goes back to the start.
  void RecomputeAllItemsPosition();
  void UpdateAllItemsVisibility();
  void ClearAllInstances();  // the entries stay
  void ClearAllData();       // the pools stay

  // Scrolls until a point of the entry meets a point of the view; both go from 0, their start, to 1. The task ends when
  // it's there, which also happens while nobody sees it, when a newer jump or layout takes over, or when the list goes.
  engine::Task<> GoToItemAsync(int index, float itemCoefficient, float viewCoefficient, bool animated,
                               std::optional<AnimatedScrollParam> param = {});
  void GoToItem(int index, float itemCoefficient, float viewCoefficient, bool animated,
                std::optional<AnimatedScrollParam> param = {}) {
    GoToItemAsync(index, itemCoefficient, viewCoefficient, animated, std::move(param)).Forget();
  }
  // Lays out all entries first, and puts the point of the entry into the middle of the view.
  void RecomputeAndGoToItem(int index, float coefficient);

  // The entry, when it is seen.
  ScrollerItem* TryGetVisibleItem(int index) const;
  // From top to bottom, or from right to left.
  const std::vector<ScrollerItem*>& VisibleItems() const { return _visibleItems; }
  const std::vector<std::unique_ptr<ScrollerItem>>& ScrollerItems() const { return _scrollerItems; }
  const engine::Ref<engine::ScrollView>& ScrollRect() const { return _scrollRect; }
  const AnimatedScrollParam& DefaultAnimatedScrollParam() const { return _defaultAnimatedScrollParam; }
  // Whether players can touch the list.
  bool IsInteractable() const { return _isInteractable; }
  void SetIsInteractable(bool isInteractable);

  // The entries that are seen may have changed.
  engine::Event<void()> scrollEvent;

  void RegisterScroll();
  void UnRegisterScroll() { _scrolls.Dispose(); }

  void OnWake() override;
  void OnFrame() override;
  void OnDestroy() override { UnRegisterScroll(); }

 protected:
  struct Placed {
    engine::Vector2 position, size;
    bool isFirst = true;
  };
  // The room that the entries need, without the padding.
  virtual engine::Vector2 GetContentSize(engine::Vector2 viewportSize) = 0;
  // Sets the place of an entry. `previous` is that of the one before, from the upper left corner with y downwards, and
  // becomes its own.
  virtual void RecomputeItemPosition(ScrollerItem& item, Placed& previous) = 0;

  // The other way round for horizontal lists, so that y always goes along the list.
  engine::Vector2 SwapToVertical(engine::Vector2 v) const { return IsVertical() ? v : engine::Vector2{v.y, v.x}; }
  bool IsVertical() const { return _scrollDirection == ScrollDirection::Vertical; }
  engine::Axis ScrollAxis() const { return IsVertical() ? engine::Axis::Vertical : engine::Axis::Horizontal; }

  engine::Padding _padding;
  float _spacing = 0;
  bool _reverseArrangement = false;

 private:
  engine::RectTransform& Content() const;
  engine::RectTransform& Viewport() const;
  // The seen part of the content, from its upper left corner with y downwards.
  engine::Rect VisibleArea() const;
  bool IsVisible(const ScrollerItem& item, const engine::Rect& area) const;
  void OnScroll();
  // Lays the entries out anew when there is another amount of room, such as on a screen that was turned.
  void FollowViewport();
  int FirstSeenIn(engine::Vector2 view) const;  // a view of this size
  void UpdateItemsVisibility();
  void Show(ScrollerItem& item, bool& isOrderBroken);
  void Hide(ScrollerItem& item);
  template <class Condition>
  void HideIf(const Condition& condition);
  void SortVisibleItems();
  void UpdateScrollDirections();
  engine::Vector2 TargetFor(const ScrollerItem& item, float itemCoefficient, float viewCoefficient) const;

  engine::Alignment _childAlignment = engine::Alignment::UpperLeft;
  ScrollDirection _scrollDirection = ScrollDirection::Vertical;
  engine::Ref<engine::ScrollView> _scrollRect;  // that of the same object unless data names another
  bool _autoRegisterToScroll = true;
  AnimatedScrollParam _defaultAnimatedScrollParam;
  float _visibilityMargin = 100;

  InstancePools<engine::RectTransform> _availablePools;
  std::vector<std::unique_ptr<ScrollerItem>> _scrollerItems;
  std::vector<std::unique_ptr<ScrollerItem>> _clearedItems;  // in this frame, maybe by one of them that leaves
  std::vector<ScrollerItem*> _visibleItems;
  std::optional<engine::Vector2> _arrangedFor;  // the view's size at the last layout
  engine::Subscription _scrolls;
  engine::Tween _autoScroll;
  bool _isManuallyScrolling = false;  // and the content hasn't come to rest
  bool _deferredRecompute = false;
  bool _isInteractable = true;
};

}  // namespace vantor
