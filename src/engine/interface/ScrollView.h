#pragma once

#include <optional>

#include "engine/interface/Layout.h"
#include "engine/interface/PointerEvents.h"
#include "engine/scene/AuthoredEvent.h"

namespace engine {

// Moves a content that is larger than the viewport in which it's seen. Beyond its ends it resists more and more, and
// springs back. Let go in motion, it glides on.
class ScrollView : public Component,
                   public IPrepareDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IScrollHandler {
 public:
  static void Describe(TypeBuilder& type);

  Ref<engine::RectTransform> Content() const { return _content; }
  void SetContent(Ref<engine::RectTransform> content) { _content = std::move(content); }
  // The content lies in it. The view's own rectangle when none is set.
  engine::RectTransform& Viewport() const;

  // In which directions players and gliding move it. Code can always do.
  void SetHorizontal(bool on) { Allow(Axis::Horizontal, _horizontal, on); }
  bool IsVertical() const noexcept { return _vertical; }
  void SetVertical(bool on) { Allow(Axis::Vertical, _vertical, on); }

  // Units a second. It fades away after the content was let go.
  Vector2 Velocity() const noexcept { return _velocity; }
  void SetVelocity(Vector2 velocity) { _velocity = velocity; }
  bool IsDragged() const noexcept { return _finger.has_value(); }

  // The seen part: 0 at the left and lower end, 1 at the right and upper one.
  Vector2 NormalizedPosition() const;
  void SetHorizontalNormalizedPosition(float position) { SetNormalizedPosition(Axis::Horizontal, position); }
  void SetVerticalNormalizedPosition(float position) { SetNormalizedPosition(Axis::Vertical, position); }

  // Once in each frame in which the content moved or its size changed, whoever did it; with the normalized position.
  AuthoredEvent<Vector2> onValueChanged;

  void OnPrepareDrag(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnScroll(PointerEvent& event) override;
  void OnDisable() override;
  void OnLateFrame() override;

 protected:
  // The content's anchored position when the drag began. Who shifts the content during a drag shifts this too.
  Vector2 _dragStartPosition;

 private:
  struct Places {
    Rect view, content;  // in the view's coordinates; the content is at least as large as the view
    Vector2 position;
    friend bool operator==(const Places&, const Places&) = default;
  };
  void Allow(Axis axis, bool& isAllowed, bool on);
  Places Look() const;
  // How far the content has to move back, if it moved by `change` first.
  Vector2 Excess(const Places& places, Vector2 change) const;
  void MoveContent(Vector2 position);
  void Glide(const Places& places, float seconds);
  void SetNormalizedPosition(Axis axis, float position);

  Ref<engine::RectTransform> _content, _viewport;
  bool _horizontal = true, _vertical = true;
  float _elasticity = 0.1f;          // seconds in which it springs back
  float _decelerationRate = 0.135f;  // what is left of the velocity after a second
  float _wheelStep = 240;
  Vector2 _velocity;
  std::optional<int> _finger;           // that drags it; others don't disturb
  Vector2 _dragStartPoint, _dragPoint;  // of the finger
  Places _last;
};

}  // namespace engine
