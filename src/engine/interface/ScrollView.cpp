/*
 * Moves a content inside a view by finger, wheel, glide or code. Look measures both rectangles in
 * the view's coordinates, Excess tells from them how far the content would have to come back, and
 * MoveContent applies a position in the directions that are allowed. While a finger holds the
 * content, OnLateFrame derives the velocity from how far it moved since the last frame; afterwards
 * Glide uses that velocity up. OnLateFrame is also where listeners hear of a change, whatever
 * caused it.
 */
#include "engine/interface/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/base/App.h"
#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"
#include "engine/types/Describe.h"

namespace engine {

namespace {

constexpr Axis kAxes[] = {Axis::Horizontal, Axis::Vertical};
constexpr float kAtRest = 1;  // units a second

// How far the content follows when it's pulled beyond its end.
float Yielding(float excess, float length) {
  // Grows ever more slowly and stays below `length`: in a view of 400, a pull of 100 moves the
  // content about 48 units, a pull of 200 about 86. The sign of the pull is kept.
  return (1 - 1 / (std::abs(excess) * 0.55f / length + 1)) * length * (excess < 0 ? -1.0f : 1.0f);
}

}  // namespace

void ScrollView::Describe(TypeBuilder& type) {
  type.Class<ScrollView>()
      .Base<Component>()
      .Field("content", &ScrollView::_content)
      .Field("viewport", &ScrollView::_viewport)
      .Field("horizontal", &ScrollView::_horizontal)
      .Field("vertical", &ScrollView::_vertical)
      .Field("elasticity", &ScrollView::_elasticity)
      .Field("decelerationRate", &ScrollView::_decelerationRate)
      .Field("wheelStep", &ScrollView::_wheelStep)
      .Field("onValueChanged", &ScrollView::onValueChanged);
}

engine::RectTransform& ScrollView::Viewport() const { return _viewport ? *_viewport : *RectTransform(); }

// --- places ---

ScrollView::Places ScrollView::Look() const {
  Places places;
  if (!_content) return places;
  const engine::RectTransform& view = Viewport();
  places.view = view.Rect();
  places.position = _content->AnchoredPosition();
  // By the way up to the view, which also tells places while a popup around it comes from no size at all.
  Matrix4 toView;
  for (const engine::Transform* at = _content.Get(); at != nullptr && at != &view; at = at->Parent()) {
    // Each parent's pose goes to the left, so the content's own is applied first. The loop stops
    // below the view, whose own scale therefore doesn't count.
    toView = Matrix4::FromPose(at->LocalPosition(), at->LocalRotation(), at->LocalScale()) * toView;
  }
  const Rect area = BoundsOf(toView, _content->Rect());
  // A content that is smaller than the view keeps its pivot's side.
  const Vector2 pivot = _content->Pivot(), missing{std::max(0.0f, places.view.width - area.width),
                                                   std::max(0.0f, places.view.height - area.height)};
  // A content 100 high with its pivot at the top, in a view of 400, misses 300. The area is
  // extended downward by these, so its upper edge stays the content's.
  const Vector2 corner = area.Min() - missing * pivot;
  places.content = {corner.x, corner.y, area.width + missing.x, area.height + missing.y};
  return places;
}

Vector2 ScrollView::Excess(const Places& places, Vector2 change) const {
  Vector2 excess;
  // Below 0, a gap shows at the left or lower end; `high` above 0 means one at the right or upper
  // end. As the content is at least as large as the view, both can't happen at once. For a view
  // from 0 to 400, a content from -600 to 400 and a change of -100, `high` is 100: back up by 100.
  const Vector2 low = places.view.Min() - places.content.Min() - change;
  const Vector2 high = places.view.Max() - places.content.Max() - change;
  for (const Axis axis : kAxes) {
    if (!(axis == Axis::Horizontal ? _horizontal : _vertical)) continue;
    // A hair's breadth comes from rounding.
    if (Along(low, axis) < -0.01f) {
      Along(excess, axis) = Along(low, axis);
    } else if (Along(high, axis) > 0.01f) {
      Along(excess, axis) = Along(high, axis);
    }
  }
  return excess;
}

void ScrollView::MoveContent(Vector2 position) {
  const Vector2 present = _content->AnchoredPosition();
  _content->SetAnchoredPosition({_horizontal ? position.x : present.x, _vertical ? position.y : present.y});
}

Vector2 ScrollView::NormalizedPosition() const {
  const Places places = Look();
  Vector2 result;
  for (const Axis axis : kAxes) {
    const float hidden = Along(places.content.Size() - places.view.Size(), axis);
    const float before = Along(places.view.Min() - places.content.Min(), axis);
    // With 1000 units in a view of 400, 600 are hidden; 300 of them before the view give 0.5.
    // Beyond the ends the result leaves 0 to 1. Where nothing is hidden there is nothing to divide
    // by, and it is one of the ends.
    Along(result, axis) = hidden > 0.01f ? before / hidden : before > 0 ? 1.0f : 0.0f;
  }
  return result;
}

void ScrollView::SetNormalizedPosition(Axis axis, float position) {
  if (!_content) return;
  const Places places = Look();
  const float hidden = Along(places.content.Size() - places.view.Size(), axis);
  if (hidden <= 0.01f) return;
  const float before = Along(places.view.Min() - places.content.Min(), axis);
  // With 600 hidden and 300 before the view, position 0.8 wants 480 there, so the content moves by
  // -180.
  const float change = before - position * hidden;
  if (std::abs(change) < 0.001f) return;
  Vector2 target = places.position;
  Along(target, axis) += change;
  // Set directly and not through MoveContent, so that code can also scroll in a direction closed
  // to players.
  _content->SetAnchoredPosition(target);
  Along(_velocity, axis) = 0;
}

// --- dragging ---

// A finger that holds the content goes on from where code has taken it meanwhile.
void ScrollView::Allow(Axis axis, bool& isAllowed, bool on) {
  if (on && !isAllowed && IsDragged() && _content) {
    // OnDrag counts from the drag's start. Without a new start here, the content would jump back
    // to where the finger would have taken it.
    Along(_dragStartPosition, axis) = Along(_content->AnchoredPosition(), axis);
    Along(_dragStartPoint, axis) = Along(_dragPoint, axis);
  }
  isAllowed = on;
}

void ScrollView::OnPrepareDrag(PointerEvent&) { _velocity = {}; }

void ScrollView::OnBeginDrag(PointerEvent& event) {
  const auto point = ScreenToLocal(Viewport(), event.position, event.pressCamera.Get());
  // A second finger is turned away here and so can't replace the start points of the first.
  if (IsDragged() || !_content || !point || (!_horizontal && !_vertical)) return;
  _dragStartPoint = _dragPoint = *point;
  _dragStartPosition = _content->AnchoredPosition();
  _finger = event.finger;
}

void ScrollView::OnDrag(PointerEvent& event) {
  const auto point = ScreenToLocal(Viewport(), event.position, event.pressCamera.Get());
  if (_finger != event.finger || !_content || !point) return;
  _dragPoint = *point;
  const Places places = Look();
  // Counted from the drag's start and not from the last event, so resistance at the ends doesn't
  // add up, and a finger that returns brings the content back with it.
  Vector2 position = _dragStartPosition + *point - _dragStartPoint;
  const Vector2 excess = Excess(places, position - places.position);
  // First back to the end, then beyond it by the yielding part of the pull.
  position += excess;
  for (const Axis axis : kAxes) {
    const float beyond = Along(excess, axis), length = Along(places.view.Size(), axis);
    if (beyond != 0 && length > 0) Along(position, axis) -= Yielding(beyond, length);
  }
  MoveContent(position);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
  if (_finger == event.finger) _finger.reset();
}

void ScrollView::OnScroll(PointerEvent& event) {
  if (!_content) return;
  const Places places = Look();
  Vector2 change{event.wheel.x * -_wheelStep, event.wheel.y * -_wheelStep};
  // The usual wheel also moves what only goes sideways.
  if (_horizontal && !_vertical && change.x == 0) change.x = -change.y;
  // The wheel stops at the ends, without resistance or springing back.
  change += Excess(places, change);
  MoveContent(places.position + change);
}

// --- each frame ---

void ScrollView::OnDisable() {
  // A drag doesn't outlive the view's being disabled; otherwise the finger would still count as
  // holding it later.
  _finger.reset();
  _velocity = {};
}

void ScrollView::OnLateFrame() {
  if (!_content) return;
  // Unscaled, so gliding doesn't depend on the speed of game time.
  const float seconds = Time().unscaledDelta;
  Places places = Look();
  if (IsDragged()) {
    if (seconds > 0) {
      const Vector2 moved = (places.position - _last.position) / seconds;
      // Takes over a part of the difference each frame, a fifth at 0.02 seconds, so one uneven
      // frame hardly changes the speed of the glide. Closed directions get none.
      _velocity = Lerp(_velocity, moved, seconds * 10) * Vector2{_horizontal ? 1.0f : 0.0f, _vertical ? 1.0f : 0.0f};
    }
  } else if (seconds > 0) {
    Glide(places, seconds);
    places = Look();
  }
  if (places == _last) return;
  onValueChanged.Raise(NormalizedPosition());
  // Listeners may shift the content, together with what lies on it: that's no movement.
  _last = Look();
}

void ScrollView::Glide(const Places& places, float seconds) {
  const Vector2 excess = Excess(places, {});
  if (excess == Vector2{} && _velocity == Vector2{}) return;
  Vector2 position = places.position;
  for (const Axis axis : kAxes) {
    float& at = Along(position, axis);
    float& speed = Along(_velocity, axis);
    const float beyond = Along(excess, axis);
    if (beyond != 0) {
      // Also updates `speed`, which carries the spring's motion into the next frame.
      at = SmoothDamp(at, at + beyond, speed, _elasticity, seconds);
    } else {
      // The power makes the fading independent of the frame rate: at 0.135, half a second leaves
      // 0.37 of the speed, whether in one step or in thirty.
      speed *= std::pow(_decelerationRate, seconds);
      at += speed * seconds;
    }
    if (std::abs(speed) < kAtRest) {
      speed = 0;
      // Less than a unit from the end, it lands exactly there. Within its ends `beyond` is 0, and
      // it stays where it was.
      if (std::abs(beyond) < 1) at = Along(places.position, axis) + beyond;
    }
  }
  MoveContent(position);
}

}  // namespace engine
