#pragma once

#include <string>

#include "engine/base/Testing.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"

namespace engine {

// An application with a canvas, for tests of what players see and touch. The canvas has 1080 x 1920 units, and as many
// pixels on the screen.
class TestScreen : public TestApp {
 public:
  TestScreen() { canvas = Ref<Canvas>(&SceneObject::CreateRect("Canvas")->Add<Canvas>()); }

  // A rectangle at a place that is counted from the lower left corner of its parent, which is the canvas unless told.
  RectTransform& AddRect(std::string name, Rect place, Transform* parent = nullptr) {
    if (parent == nullptr) parent = &canvas->Transform();
    RectTransform& rect = *SceneObject::CreateRect(std::move(name), parent)->RectTransform();
    rect.SetAnchors({0, 0}, {0, 0});
    rect.SetPivot({0, 0});
    rect.SetSizeDelta(place.Size());
    rect.SetAnchoredPosition(place.Min());
    return rect;
  }
  template <class T>
  T& Add(std::string name, Rect place, Transform* parent = nullptr) {
    return AddRect(std::move(name), place, parent).Owner().template Add<T>();
  }

  // Fingers; each call runs a frame.
  void Press(Vector2 point, int finger = 0) {
    Input::Current().PressPointer(finger, point);
    Frames();
  }
  void Move(Vector2 point, int finger = 0) {
    Input::Current().MovePointer(finger, point);
    Frames();
  }
  void Release(Vector2 point, int finger = 0) {
    Input::Current().ReleasePointer(finger, point);
    Frames();
  }
  void Tap(Vector2 point) {
    Press(point);
    Release(point);
  }

  Ref<Canvas> canvas;
};

}  // namespace engine
