/*
 * Keeps a list of entries and gives scene objects just to those near the view. A layout writes a
 * position into each entry, a visibility update compares these with the seen part of the content,
 * and objects move between the pools and the entries accordingly. Scrolling triggers a narrow
 * update around the entries already shown, while OnFrame runs a full one after additions or when a
 * drag has come to rest. Callbacks of elements may change the list in the middle of an update, so
 * loops check their bounds again and cleared entries live on until the next frame.
 */
#include "ui/lists/APooledScroller.h"

#include <algorithm>

#include "engine/interface/Graphic.h"
#include "engine/interface/ScrollView.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/Describe.h"
#include "ui/lists/ScrollerUtils.h"

namespace vantor {

using namespace engine;

namespace {

// With y upwards this lies 100000 units above the content's upper edge, while VisibleArea starts
// at 0 or below it.
constexpr Vector2 kNowhere{100000, 100000};  // for entries that no layout has placed yet

void NameInstance(const ScrollerItem& item) {
  item.instance->SetName(item.prefab->Name() + "(" + std::to_string(item.index) + ")");
}

}  // namespace

void APooledScroller::AnimatedScrollParam::Describe(TypeBuilder& type) {
  type.Class<AnimatedScrollParam>()
      .Field("speed", &AnimatedScrollParam::speed)
      .Field("maxDuration", &AnimatedScrollParam::maxDuration)
      .Field("lerpToStepCurve", &AnimatedScrollParam::lerpToStepCurve)
      .Field("useCustomDuration", &AnimatedScrollParam::useCustomDuration)
      .Field("customDuration", &AnimatedScrollParam::customDuration);
}

float APooledScroller::AnimatedScrollParam::SecondsFor(float distance) const {
  // With the defaults, 50 units take 0.5 seconds, and 300 units would take 3 but are cut to 1. A
  // custom duration holds for any distance, even for none.
  return useCustomDuration ? customDuration : std::min(distance / speed, maxDuration);
}

void APooledScroller::Describe(TypeBuilder& type) {
  type.Class<APooledScroller>("Game.UI.PooledScroller.APooledScroller")
      .Base<Component>()
      .Field("_padding", &APooledScroller::_padding)
      .Field("_childAlignment", &APooledScroller::_childAlignment)
      .Field("_spacing", &APooledScroller::_spacing)
      .Field("_reverseArrangement", &APooledScroller::_reverseArrangement)
      .Field("_scrollDirection", &APooledScroller::_scrollDirection)
      .Field("_scrollRect", &APooledScroller::_scrollRect)
      .Field("_autoRegisterToScroll", &APooledScroller::_autoRegisterToScroll)
      .Field("_defaultAnimatedScrollParam", &APooledScroller::_defaultAnimatedScrollParam)
      .Field("_visibilityMargin", &APooledScroller::_visibilityMargin);
}

Ref<RectTransform> IGenericScrollableElement::Instantiate(RectTransform& parent) {
  const Ref<SceneObject> instance = SceneObject::Instantiate(Prefab()->Owner(), &parent);
  // The copy is switched on here whatever the template's own state; AddItem switches off those it
  // makes for the pool.
  instance->SetActive(true);
  return instance->RectTransform();
}

RectTransform& APooledScroller::Content() const { return *_scrollRect->Content(); }
RectTransform& APooledScroller::Viewport() const { return _scrollRect->Viewport(); }

void APooledScroller::OnWake() {
  if (!_scrollRect) _scrollRect = Get<ScrollView>();
  // Without this, somebody has to call RegisterScroll, or else scrolling neither updates the
  // entries nor raises scrollEvent.
  if (_autoRegisterToScroll) RegisterScroll();
}

void APooledScroller::RegisterScroll() {
  _scrolls = _scrollRect->onValueChanged.Subscribe(this, [this](Vector2) { OnScroll(); });
}

void APooledScroller::SetIsInteractable(bool isInteractable) {
  _isInteractable = isInteractable;
  // Needs a Graphic on the viewport, since that is what takes the pointers.
  Viewport().Get<Graphic>()->SetTakesPointers(isInteractable);
}

// --- entries ---

ScrollerItem& APooledScroller::AddItem(Ptr<IGenericScrollableElement> element, int index) {
  const int count = static_cast<int>(_scrollerItems.size());
  // -1 means behind all others, and so does an index equal to the count; anything beyond these
  // throws before the list or the pools are touched.
  if (index < -1 || index > count) throw ArgumentOutOfRangeError("index", "There is no such place in the list");
  const auto prefab = element->Prefab();
  if (_availablePools.Open(prefab)) {
    for (int i = 0; i < element->ItemsPerPool(); ++i) {
      const Ref<engine::RectTransform> instance = element->Instantiate(Content());
      instance->Owner().SetActive(false);
      _availablePools.Return(prefab, instance);
    }
  }
  auto item = std::make_unique<ScrollerItem>();
  item->prefab = prefab;
  // The size is read once, here. An element that grows later keeps its old room until it is added
  // anew.
  item->size = element->Size();
  item->position = kNowhere;
  item->scrollableElement = std::move(element);
  const int place = index < 0 ? count : index;
  _scrollerItems.insert(_scrollerItems.begin() + place, std::move(item));
  // Entries behind the new one move up by one: an insertion at 1 into a list of 3 renumbers places
  // 1 to 3. Shown objects get a new name but no new OnBecameVisible.
  for (int i = place; i <= count; ++i) {
    ScrollerItem& moved = *_scrollerItems[i];
    moved.index = i;
    if (moved.instance) NameInstance(moved);
  }
  // Brings a visibility update in the next frame, not a layout; the new entry stays out of sight
  // until RecomputeAllItemsPosition has placed it.
  _deferredRecompute = true;
  return *_scrollerItems[place];
}

void APooledScroller::ClearAllInstances() {
  HideIf([](const ScrollerItem&) { return true; });
}

void APooledScroller::ClearAllData() {
  // Objects go back to their pools first, while the entries that hold them are still there.
  ClearAllInstances();
  // The list is emptied but its entries are kept until the next OnFrame, because Show or Hide may
  // still be working with one of them when its callback calls this.
  std::ranges::move(std::exchange(_scrollerItems, {}), std::back_inserter(_clearedItems));
}

ScrollerItem* APooledScroller::TryGetVisibleItem(int index) const {
  const auto found = std::ranges::find(_visibleItems, index, &ScrollerItem::index);
  return found != _visibleItems.end() ? *found : nullptr;
}

// --- layout ---

void APooledScroller::UpdateScrollDirections() {
  _scrollRect->SetHorizontal(!IsVertical());
  _scrollRect->SetVertical(IsVertical());
}

void APooledScroller::RecomputeAllItemsPosition() {
  _autoScroll.Kill();  // its goal may lie elsewhere now
  UpdateScrollDirections();
  const Vector2 view = Viewport().Size();
  _arrangedFor = view;
  const Axis axis = ScrollAxis(), across = IsVertical() ? Axis::Horizontal : Axis::Vertical;
  // The content is never shorter than 0 along the list, and across it never wider than the view.
  Vector2 size = GetContentSize(view) + Vector2{_padding.Along(Axis::Horizontal), _padding.Along(Axis::Vertical)};
  Along(size, axis) = std::max(Along(size, axis), 0.0f);
  Along(size, across) = std::min(Along(size, across), Along(view, across));

  engine::RectTransform& content = Content();
  const Vector2 pivot = PivotOf(_childAlignment);
  // Anchor and pivot are the same point, so an anchored position of zero aligns the content with
  // the view. TargetFor and FirstSeenIn count on this.
  content.SetAnchors(pivot, pivot);
  content.SetPivot(pivot);
  content.SetSizeDelta(size);
  content.SetAnchoredPosition({});

  // Starts as an empty box at the padding's corner, which each entry then replaces with its own.
  // In reverse, a list of 3 is placed as 2, 1, 0, so entry 0 lies farthest along.
  Placed previous{{_padding.left, _padding.top}, {}};
  const size_t count = _scrollerItems.size();
  for (size_t i = 0; i < count; ++i) {
    RecomputeItemPosition(*_scrollerItems[_reverseArrangement ? count - 1 - i : i], previous);
    previous.isFirst = false;
  }
}

void APooledScroller::FollowViewport() {
  if (!_arrangedFor || _arrangedFor == Viewport().Size()) return;
  // Has to be found before the new layout, which overwrites the positions and the content's
  // offset.
  const int first = FirstSeenIn(*_arrangedFor);
  RecomputeAllItemsPosition();
  UpdateAllItemsVisibility();
  GoToItem(first, 0, _reverseArrangement ? 1 : 0, false);  // it begins at the end where its list does
}

int APooledScroller::FirstSeenIn(Vector2 view) const {
  const engine::RectTransform& content = Content();
  const Vector2 pivot = content.Pivot(), position = content.AnchoredPosition(), size = content.Size();
  const Vector2 hidden{std::max(size.x - view.x, 0.0f), std::max(size.y - view.y, 0.0f)};
  // Works with the size of the last layout, since the viewport already has its new one. With a
  // content of 1000, a view of 400 and a pivot of 0.5 in height, 600 are hidden, so an offset of
  // -100 means that the area starts at 300 - 100 = 200.
  const Rect area{hidden.x * pivot.x - position.x, hidden.y * (1 - pivot.y) + position.y, view.x, view.y};
  const auto first = std::ranges::find_if(_scrollerItems, [&](const auto& item) {
    return Rect{item->position.x, -item->position.y, item->size.x, item->size.y}.Overlaps(area);
  });
  // When no entry overlaps, this is the count of entries, an index for which GoToItemAsync doesn't
  // move.
  return static_cast<int>(first - _scrollerItems.begin());
}

// --- what is seen ---

Rect APooledScroller::VisibleArea() const {
  const engine::RectTransform &content = Content(), &viewport = Viewport();
  const Rect own = content.Rect(), view = viewport.Rect();
  const Vector3 pivot = content.LocalPosition();
  // How far the content's left and upper edges lie outside the view. Both are negative when the
  // content starts inside it, and are then cut to 0 below.
  const float left = view.x - (pivot.x + own.x), top = pivot.y + own.MaxY() - view.MaxY();
  const Vector2 min{std::max(left, 0.0f), std::max(top, 0.0f)};
  const Vector2 max{std::min(left + view.width, own.width), std::min(top + view.height, own.height)};
  if (min.x > max.x || min.y > max.y) return {};
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

bool APooledScroller::IsVisible(const ScrollerItem& item, const Rect& area) const {
  const float margin = _visibilityMargin;
  // The margin lets entries get their objects before they come into view: with 100, one that
  // starts at 640 counts as seen in an area that ends at 600.
  return Rect{item.position.x - margin, -item.position.y - margin, item.size.x + 2 * margin, item.size.y + 2 * margin}
      .Overlaps(area);
}

void APooledScroller::UpdateAllItemsVisibility() {
  const Rect area = VisibleArea();
  HideIf([&](const ScrollerItem& item) { return !IsVisible(item, area); });
  bool isOrderBroken = false;
  for (size_t i = 0; i < _scrollerItems.size(); ++i) {  // which may change meanwhile
    if (IsVisible(*_scrollerItems[i], area)) Show(*_scrollerItems[i], isOrderBroken);
  }
  SortVisibleItems();
}

// Looks only at the entries around those that are seen.
void APooledScroller::UpdateItemsVisibility() {
  if (_visibleItems.empty()) return UpdateAllItemsVisibility();
  const Rect area = VisibleArea();
  // The search starts from the middle one of the shown entries, which is why they are kept sorted.
  const auto range = ScrollerUtils::GetClusterRange(
      _scrollerItems, [&](const auto& item) { return IsVisible(*item, area); },
      _visibleItems[_visibleItems.size() / 2]->index);
  // Without a range, entry 0 alone is kept or shown.
  const auto [first, last] = range.value_or(ScrollerUtils::Cluster{0, 0});
  HideIf([&](const ScrollerItem& item) { return item.index < first || item.index > last; });
  bool isOrderBroken = false;
  // The size is checked in each round, as OnBecameVisible may have shortened the list.
  for (int i = first; i <= last && i < static_cast<int>(_scrollerItems.size()); ++i) {
    Show(*_scrollerItems[i], isOrderBroken);
  }
  SortVisibleItems();
}

// Objects are drawn in the order of their entries. From the first new one on, all have to be moved to the end for that.
void APooledScroller::Show(ScrollerItem& item, bool& isOrderBroken) {
  const bool isNew = !item.instance;
  if (isNew) {
    // The pool may have run out, or never been filled when ItemsPerPool is 0; then the element
    // makes an object on the spot.
    item.instance = _availablePools.Take(item.prefab);
    if (!item.instance) item.instance = item.scrollableElement->Instantiate(Content());
    item.instance->SetAnchors({0, 1}, {0, 1});
    item.instance->SetPivot({0, 1});
    NameInstance(item);
    _visibleItems.push_back(&item);
    isOrderBroken = true;
  }
  item.instance->SetAnchoredPosition(item.position);
  // If 3 to 5 are shown and 2 joins them, 2, 3, 4 and 5 are moved in turn. If 6 joins instead, it
  // moves alone.
  if (isOrderBroken) _reverseArrangement ? item.instance->MoveFirst() : item.instance->MoveLast();
  if (!isNew) return;
  item.instance->Owner().SetActive(true);
  item.scrollableElement->OnBecameVisible(item);  // last, since it may fill the list anew
}

void APooledScroller::Hide(ScrollerItem& item) {
  if (!item.instance) return;  // somebody has destroyed it
  item.instance->Owner().SetActive(false);
  item.scrollableElement->OnBecameNotVisible(item);
  // The callback above may have destroyed the object, and then there is nothing to give back. The
  // exchange leaves the entry without one, which Show takes as new.
  if (item.instance) _availablePools.Return(item.prefab, std::exchange(item.instance, {}));
}

template <class Condition>
void APooledScroller::HideIf(const Condition& condition) {
  // Goes backwards, so that erasing doesn't shift those still to be checked. Hide may remove more
  // of them through its callback, hence the check of the bound.
  for (size_t i = _visibleItems.size(); i-- > 0;) {
    if (i >= _visibleItems.size()) continue;
    ScrollerItem& item = *_visibleItems[i];
    if (item.instance && !condition(item)) continue;
    // Taken out before Hide, so that a nested call from the callback doesn't meet it again.
    _visibleItems.erase(_visibleItems.begin() + static_cast<ptrdiff_t>(i));
    Hide(item);
  }
}

void APooledScroller::SortVisibleItems() {
  std::ranges::sort(_visibleItems, [&](const ScrollerItem* a, const ScrollerItem* b) {
    if (_reverseArrangement) std::swap(a, b);
    // Larger y comes first, and in the same row larger x; in horizontal lists the two change
    // roles. The swap above turns all this round for a reversed list.
    const Vector2 one = SwapToVertical(a->position), other = SwapToVertical(b->position);
    return one.y != other.y ? one.y > other.y : one.x > other.x;
  });
}

void APooledScroller::OnScroll() {
  UpdateItemsVisibility();
  if (!_autoScroll.IsRunning()) _isManuallyScrolling = true;
  scrollEvent.Raise();
}

void APooledScroller::OnFrame() {
  _clearedItems.clear();
  FollowViewport();
  // The length is compared squared, so this means slower than 0.1.
  if (_isManuallyScrolling && _scrollRect->Velocity().SquaredLength() < 0.01f) {
    _isManuallyScrolling = false;
    _deferredRecompute = true;
    _scrollRect->SetVelocity({});
  }
  // The flag is reset before the update, so that an entry added by a callback still gets its own
  // update in the next frame.
  if (std::exchange(_deferredRecompute, false)) UpdateAllItemsVisibility();
}

// --- jumps ---

Vector2 APooledScroller::TargetFor(const ScrollerItem& item, float itemCoefficient, float viewCoefficient) const {
  const engine::RectTransform& content = Content();
  const Axis axis = ScrollAxis();
  const float view = Along(Viewport().Size(), axis), hidden = std::max(Along(content.Size(), axis) - view, 0.0f);
  const float point = Along(item.size, axis) * (_reverseArrangement ? 1 - itemCoefficient : itemCoefficient);
  const float start = IsVertical() ? -item.position.y : item.position.x;
  // With a view of 400, 600 hidden, and an entry of 100 that starts at 500, middle to middle gives
  // 500 + 50 - 200 = 350. The clamp keeps the ends of the list from leaving the view's edges, so
  // the first entry can't reach the middle.
  const float scrolled = std::clamp(start + point - view * viewCoefficient, 0.0f, hidden);
  Vector2 target = content.AnchoredPosition();
  if (IsVertical()) {
    // The offset counts from the aligned position: 350 stays 350 for a pivot at the top, and
    // becomes 350 - 300 = 50 for one in the middle.
    target.y = scrolled - hidden * (1 - content.Pivot().y);
  } else {
    target.x = hidden * content.Pivot().x - scrolled;
  }
  return target;
}

Task<> APooledScroller::GoToItemAsync(int index, float itemCoefficient, float viewCoefficient, bool animated,
                                      std::optional<AnimatedScrollParam> given) {
  const AnimatedScrollParam param = given ? std::move(*given) : _defaultAnimatedScrollParam;
  const auto exists = [&] { return index >= 0 && index < static_cast<int>(_scrollerItems.size()); };
  if (exists()) _autoScroll.Kill();  // whoever waits for it may change the list
  // Asked again after the kill. An index that isn't there moves nothing, but the callback at the
  // end still runs.
  if (exists()) {
    _scrollRect->SetVelocity({});
    const Vector2 target = TargetFor(*_scrollerItems[index], itemCoefficient, viewCoefficient);
    const float seconds = param.SecondsFor((target - Content().AnchoredPosition()).Length());
    if (animated && seconds > 0) {
      // Players can't drag meanwhile.
      _scrollRect->SetHorizontal(false);
      _scrollRect->SetVertical(false);
      _isManuallyScrolling = false;
      _autoScroll = TweenAnchoredPosition(Content(), target, seconds).SetUnscaled().SetEase(param.lerpToStepCurve);
      co_await _autoScroll.Ended();
      if (!IsAlive() || !_scrollRect) co_return;  // whom the callback is for may have gone too
      UpdateScrollDirections();
    } else {
      Content().SetAnchoredPosition(target);
      // Done directly, since the list may not be registered to the scroll view.
      UpdateAllItemsVisibility();
      scrollEvent.Raise();
    }
  }
  if (param.onCompleteScroll) param.onCompleteScroll();
}

void APooledScroller::RecomputeAndGoToItem(int index, float coefficient) {
  if (index < 0 || index >= static_cast<int>(_scrollerItems.size())) return;
  // The jump reads positions and the content's size, so the layout must come first.
  RecomputeAllItemsPosition();
  GoToItem(index, coefficient, 0.5f, false);
}

}  // namespace vantor
