#pragma once

#include "engine/scene/Transform.h"

namespace engine {

enum class Axis { Horizontal, Vertical };
constexpr float Along(const Vector2& v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }
constexpr float& Along(Vector2& v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }

// The room that something wants along an axis. What is below 0 isn't said.
struct LayoutSize {
  static void Describe(TypeBuilder& type);

  float minimum = -1;
  float preferred = -1;
  float flexible = -1;  // its share of what is left when everybody has the preferred size

  friend constexpr bool operator==(const LayoutSize&, const LayoutSize&) = default;
};

// A component that says how much room its object wants.
class ILayoutElement {
 public:
  virtual ~ILayoutElement() = default;
  // Comes before the sizes of an axis are asked. Widths are final when that of the vertical axis comes.
  virtual void CalculateLayout(Axis axis) {}
  virtual LayoutSize GetLayoutSize(Axis axis) const = 0;
  // Where several components of an object say something, the highest number holds, and the largest size among equals.
  virtual int LayoutPriority() const { return 0; }
  virtual bool IgnoresLayout() const { return false; }
};

// A component that sets the rectangles of its object's children, or its own.
class ILayoutController {
 public:
  virtual ~ILayoutController() = default;
  virtual void Arrange(Axis axis) = 0;
  virtual bool ArrangesChildren() const = 0;

 private:
  friend class LayoutQueue;
  bool _isStale = true;  // something that it rests on has changed since it arranged the children
};

// What an object wants all in all; nothing wanted is 0, and the preferred size is at least the minimum.
LayoutSize LayoutSizeOf(const RectTransform& rect, Axis axis);

// Something has changed in a component that a layout rests on. The layouts that depend on its object are arranged once,
// in the frame's layout stage. Components of the engine call it by themselves.
void MarkForLayout(const Component& component);
// Arranges the layouts of the object and of all below it at once, whether something has changed or not.
void RebuildLayout(RectTransform& rect);

// Base of components that exist for layouts: these are arranged anew when the component comes, goes or changes.
class LayoutPart : public Component {
 public:
  void OnEnable() override { Mark(); }
  void OnDisable() override { Mark(); }

 protected:
  void Mark() { MarkForLayout(*this); }
  template <class T>
  void Set(T& field, T value) {
    if (field == value) return;
    field = value;
    Mark();
  }
};

}  // namespace engine
