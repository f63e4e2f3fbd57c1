#pragma once

#include "ui/views/Views.h"

namespace engine {
class Button;
class CanvasGroup;
}  // namespace engine

// Small views that show how pages and popups are written, for the scene SampleViews.
namespace vantor {

class ButtonView;

// A page that fades in and out, and closes itself.
class ATestPage : public APageView<GenericAssetConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 protected:
  void InitializeAnimation() override;
  engine::Task<> DoShowAnimation() override { return Fade(1); }
  engine::Task<> DoHideAnimation() override { return Fade(0); }
  engine::Task<bool> Activate() override;
  void Deactivate() override;

 private:
  engine::Task<> Fade(float alpha);
  void SetUsable(bool usable);
  void Hide();

  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<engine::Button> _closeButton;
};
class TestGamePage : public ATestPage {
 public:
  static void Describe(engine::TypeBuilder& type);
};
class TestMenuPage : public ATestPage {
 public:
  static void Describe(engine::TypeBuilder& type);
};

// A popup with two buttons, both of which close it.
class TestPopup : public ZelTweenAnimatedPopupView<GenericAssetConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 private:
  void TriggerHide() { Close(); }

  engine::Ref<ButtonView> _closeButton, _okButton;
};

}  // namespace vantor
