/*
 * Lays items out in one column and gives views only to those near the viewport, taking the views
 * from pools kept by template. Add puts an item at the end and grows the content. UpdateView, run
 * on each scroll change, hides what has left, then shows and initializes what has come. RemoveItem
 * shifts the later items at once, but their views follow with the next update. GoToItem moves the
 * content and then updates the views itself. _itemControllers holds the items in order,
 * _shownItems those given a view.
 */
#include "ui/lists/VerticalPooledScroller.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "core/async/TasksExtensions.h"
#include "engine/interface/ScrollView.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/Describe.h"
#include "ui/lists/ScrollerUtils.h"

namespace vantor {

using namespace engine;

void AItemController::SetPrefab(Ref<Component> prefab) {
  // The prefab must not be null. Its size replaces one set before, so a subclass has to call
  // SetSize after this and before Add.
  _prefab = std::move(prefab);
  _size = _prefab->RectTransform()->SizeDelta();
}

void AVerticalPooledScroller::Describe(TypeBuilder& type) {
  type.Class<AVerticalPooledScroller>()
      .Base<Component>()
      .Field("_scrollRect", &AVerticalPooledScroller::_scrollRect)
      .Field("_reverse", &AVerticalPooledScroller::_reverse)
      .Field("_reverseZIndex", &AVerticalPooledScroller::_reverseZIndex)
      .Field("_defaultAnimationCurve", &AVerticalPooledScroller::_defaultAnimationCurve)
      .Field("_sizeMargin", &AVerticalPooledScroller::_sizeMargin);
}

void AVerticalPooledScroller::OnWake() {
  if (!_scrollRect) _scrollRect = Get<ScrollView>();
  _scrollRect->onValueChanged.Add(this, [this](Vector2) { UpdateView().Forget(LogTaskException); });
}

RectTransform& AVerticalPooledScroller::Content() const { return *_scrollRect->Content(); }

// --- items ---

void AVerticalPooledScroller::SetLength(float length) {
  _size = length;
  engine::RectTransform& content = Content();
  content.SetSize({content.Size().x, length});
}

Ref<Component> AVerticalPooledScroller::CreateView(const AItemController& item) const {
  const Ref<Component> view = SceneObject::Instantiate(*item._prefab, &Content());
  view->Owner().SetActive(false);
  return view;
}

void AVerticalPooledScroller::Add(Ptr<AItemController> item, int itemsPerPool) {
  // Views are made ahead only when Open returns true: 26 items of one template leave 10 views, not
  // 260.
  if (_viewsPool.Open(item->_prefab)) {
    for (int i = 0; i < itemsPerPool; ++i) _viewsPool.Return(item->_prefab, CreateView(*item));
  }
  // Position and index are read off the list before it grows: with heights of 100, the third item
  // gets -200 and index 2, and the length becomes 300.
  item->_position = {0, _reverse ? _size : -_size};
  item->_index = GetNbItems();
  _itemControllers.push_back(item);
  SetLength(_size + item->_size.y);
}

void AVerticalPooledScroller::RemoveItem(const Ptr<AItemController>& item) {
  const auto found = std::ranges::find(_itemControllers, item);
  if (found == _itemControllers.end()) return;
  const Ptr<AItemController> removed = *found;
  if (std::erase(_shownItems, removed) > 0) Hide(*removed);
  const float height = removed->_size.y;
  // Closes the gap: when a height of 100 goes, the item at -1000 moves to -900 and its index from
  // 10 to 9.
  for (auto later = _itemControllers.erase(found); later != _itemControllers.end(); ++later) {
    (*later)->_position.y += _reverse ? -height : height;
    --(*later)->_index;
  }
  SetLength(_size - height);
}

void AVerticalPooledScroller::ClearData() {
  _scrolling.Kill();  // its goal goes too
  for (const auto& item : _shownItems) Hide(*item);
  _shownItems.clear();
  _itemControllers.clear();
  SetLength(0);
}

void AVerticalPooledScroller::ClearUselessPools() {
  // Has to run after the new items are in, or a template that is used again would lose its views.
  std::set<const Component*> used;
  for (const auto& item : _itemControllers) used.insert(item->_prefab.Get());
  _viewsPool.CloseIf([&](const Component* prefab) { return !used.contains(prefab); });
}

Ptr<AItemController> AVerticalPooledScroller::ItemAt(int index) const {
  // Without items the upper bound would be -1, below the lower one, which std::clamp does not
  // allow.
  if (_itemControllers.empty()) return {};
  return _itemControllers[std::clamp(index, 0, GetNbItems() - 1)];
}

Task<> AVerticalPooledScroller::ShowData(int focusedIndex) {
  return focusedIndex < 0 ? UpdateView() : GoToItem(focusedIndex, false);
}

// --- what is seen ---

Task<> AVerticalPooledScroller::UpdateView(bool forceRefresh) {
  const float position = Content().AnchoredPosition().y;
  // With a margin of 49 and a viewport of 400, a position of 850 gives the range 801 to 1299. Of
  // items 100 high, those at 800 to 1200 touch it; the one at 700 ends at 800 and does not.
  const float top = (_reverse ? -position : position) - _sizeMargin;
  const float bottom = top + _scrollRect->Viewport().Size().y + 2 * _sizeMargin;
  const auto isSeen = [&](const Ptr<AItemController>& item) {
    const float distance = DistanceOf(*item);
    return distance <= bottom && distance + item->_size.y >= top;
  };
  const int hint = _shownItems.empty() ? -1 : _shownItems[_shownItems.size() / 2]->_index;
  // Hiding comes first, so that the views it returns can serve the items shown below.
  std::erase_if(_shownItems, [&](const Ptr<AItemController>& item) {
    if (isSeen(item)) return false;
    Hide(*item);
    return true;
  });
  std::vector<TaskBase> initializations;
  if (const auto seen = ScrollerUtils::GetClusterRange(_itemControllers, isSeen, hint)) {
    bool isOrderBroken = false;
    for (int i = 0; i <= seen->last - seen->first; ++i) {
      const int place = _reverseZIndex ? seen->last - i : seen->first + i;
      if (place >= GetNbItems()) continue;  // a view has filled the list anew
      // Holds the item, since InitializeView may run code that clears the list.
      const Ptr<AItemController> item = _itemControllers[place];
      if (item->_size.y <= 0) continue;
      const bool isNew = !item->_view;
      Show(*item, isOrderBroken);
      if (isNew || forceRefresh) item->_initializationTask = item->InitializeView(*item->_view);
      // A view still being initialized by an earlier update is waited for as well.
      if (isNew || forceRefresh || !item->_initializationTask.IsCompleted()) {
        initializations.push_back(item->_initializationTask);
      }
    }
  }
  if (!initializations.empty()) co_await WhenAllSucceed(std::move(initializations));
  OnScrolled.Raise();
}

// Views are drawn in the order of this call. From the first new one on, all have to be moved to the end for that.
void AVerticalPooledScroller::Show(AItemController& item, bool& isOrderBroken) {
  if (!item._view) {
    item._view = _viewsPool.Take(item._prefab);
    if (!item._view) item._view = CreateView(item);
    _shownItems.push_back(Ptr(&item));
    item._view->Owner().SetActive(true);
    item._view->SetName(item._prefab->Name() + "(" + std::to_string(item._index) + ")");
    isOrderBroken = true;
  }
  engine::RectTransform& rect = *item._view->RectTransform();
  rect.SetSizeDelta(item._size);
  rect.SetAnchoredPosition(item._position);
  if (isOrderBroken) rect.MoveLast();
}

void AVerticalPooledScroller::Hide(AItemController& item) {
  if (!item._view) return;  // somebody has destroyed it
  item._view->Owner().SetActive(false);
  // The emptied _view makes the item count as new when it is next seen, so it is initialized
  // again.
  _viewsPool.Return(item._prefab, std::exchange(item._view, {}));
}

// --- scrolling ---

void AVerticalPooledScroller::SetScrollLock(bool lockScroll) {
  _scrollRect->SetVertical(!lockScroll);
  if (lockScroll) _scrollRect->SetVelocity({});
}

Task<> AVerticalPooledScroller::GoToItem(int index, bool animated, float itemScrollCoefficient,
                                         float viewportScrollCoefficient, std::optional<AnimationCurve> curve) {
  const Ptr<AItemController> item = ItemAt(index);
  if (!item) co_return;
  const float view = _scrollRect->Viewport().Size().y;
  // Item 10 of height 100 in a viewport of 400, with both coefficients 0.5: 1000 + 50 - 200 = 850.
  const float point = DistanceOf(*item) + item->_size.y * itemScrollCoefficient - view * viewportScrollCoefficient;
  float target = std::clamp(point, 0.0f, std::max(Content().Size().y - view, 0.0f));
  if (_reverse) target = -target;
  // Comes before IsVertical is read: the scroll that this ends resumes at once and restores the
  // flag it had switched off.
  _scrolling.Kill();
  if (animated) {
    const bool wasVertical = _scrollRect->IsVertical();
    _scrollRect->SetVertical(false);
    const float distance = std::abs(target - Content().AnchoredPosition().y);
    // 1000 units take 0.5 seconds; 9600 would take 4.8 and are cut to 1.6.
    const float seconds = std::min(distance / ANIMATION_MIN_SPEED, ANIMATION_MAX_DURATION);
    _scrolling = TweenAnchoredY(Content(), target, seconds)
                     .SetUnscaled()
                     .SetEase(curve ? std::move(*curve) : _defaultAnimationCurve);
    const Task<> arrival = _scrolling.Done();
    co_await Settled(arrival);
    // The scroll view may have been destroyed during the wait.
    if (!_scrollRect) co_return;
    _scrollRect->SetVertical(wasVertical);
    if (!arrival.IsCompletedSuccessfully()) co_return;  // another one has taken over
  }
  _scrollRect->SetVelocity({});
  Content().SetAnchoredPosition({Content().AnchoredPosition().x, target});
  co_await UpdateView();
}

}  // namespace vantor
