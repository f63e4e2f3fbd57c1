#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace vantor {

// Keeps the child "SafeArea" of a canvas where nothing of the device is in the way, and tells when the screen changes.
class SafeAreaCanvas : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // What all of them share. A screen that turns raises only the first event.
  struct ScreenWatch {
    engine::Event<void()> onOrientationChange, onResolutionChange;
    bool isLandscape = false;
  };
  static ScreenWatch& Watch();
  // In units of the canvas that woke first; nothing without one.
  static engine::Vector2 GetCanvasSize();
  static engine::Vector2 GetSafeAreaSize();

  void OnWake() override;
  void OnStart() override { ApplySafeArea(); }
  void OnFrame() override;
  void OnDestroy() override;

 private:
  struct Helpers;
  static Helpers& All();
  void ApplySafeArea();

  engine::Ref<engine::RectTransform> safeAreaTransform;  // none: there is nothing to keep
};

}  // namespace vantor
