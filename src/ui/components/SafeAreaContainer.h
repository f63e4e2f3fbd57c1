#pragma once

#include "engine/scene/Component.h"
#include "engine/system/Device.h"

namespace vantor {

// Pixels on each side of the screen.
struct Margins {
  static void Describe(engine::TypeBuilder& type);
  int left = 0, right = 0, top = 0, bottom = 0;
  friend bool operator==(const Margins&, const Margins&) = default;
};

// Keeps its object in the part of the screen where nothing of the device is in the way. The object has to lie in
// something that fills the screen; its rectangle keeps its distances from the edges of that part.
class ASafeAreaContainer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // In pixels, from the lower left corner of the screen.
  virtual engine::Rect GetSafeArea() = 0;
  // What is left free on each side now.
  Margins GetSafeAreaOffset() const;

  void OnWake() override;
  void OnFrame() override;

 protected:
  // Whether there is a canvas to fit into.
  bool GetTargetAndRootCanvas();

  engine::Ref<engine::RectTransform> rectTransformTarget;  // its own unless data names another
  engine::Ref<engine::RectTransform> rectTransformCanvas;

 private:
  void Fit();
  engine::Rect ApplyMinimumOffset(engine::Rect safeArea) const;
  engine::Rect ApplyConform(engine::Rect safeArea) const;
  void ApplySafeArea(engine::Rect safeArea);

  bool _conformX = true, _conformY = true;  // whether the sides, and top and bottom, count
  Margins _minimumOffset;
  engine::Rect _lastSafeArea;
};

// As the device tells it.
class SimpleSafeAreaContainer : public ASafeAreaContainer {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Rect GetSafeArea() override { return engine::Device::Current().screen.safeArea; }
};

// The same, for some of the sides only: a page's upper bar keeps free of the notch, and the page reaches below it.
class AdvancedSafeAreaContainer : public ASafeAreaContainer {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Rect GetSafeArea() override;

 private:
  bool _top = true, _bottom = true, _left = true, _right = true;
};

class DeviceNotchChecker {
 public:
  static bool HasNotch() { return false; }
};

}  // namespace vantor
