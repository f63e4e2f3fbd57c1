#pragma once

#include "ui/views/AAnimationController.h"

namespace engine {
class Graphic;
class SceneObject;
}  // namespace engine

namespace vantor {

class ADualStateView;
class BlurredBackground;
class ButtonView;

// A popup that a touch beside it may close.
class IGamePopup {
 public:
  virtual bool HasTapToClose() const = 0;

 protected:
  ~IGamePopup() = default;
};

// How all popups of the game come and go: in front of what was on the screen, blurred.
class GamePopupVisual : public AAnimationController {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<> Show(engine::Ref<AUIView> view) override;
  engine::Task<> Hide(engine::Ref<AUIView> view) override;
  void OnWake() override;

 private:
  void CloseAreaTouched();
  bool IsOverAnotherPopup() const;

  engine::Ref<ADualStateView> _showHide;  // both are found on the same object unless data names others
  engine::Ref<BlurredBackground> _blurredBackground;
  engine::Ref<ButtonView> _closeTouchArea;
  engine::Ref<engine::SceneObject> _tapToCloseHint;
  engine::Ref<engine::Graphic> _shade;
  engine::Ref<AUIView> _popup;
};

}  // namespace vantor
