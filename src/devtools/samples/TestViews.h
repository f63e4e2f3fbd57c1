#pragma once

#include "ui/views/Views.h"

namespace engine {
class Button;
}

// Small views that show how pages and popups are written, for the scene SampleViews.
namespace vantor {

class ButtonView;

// A page that closes itself.
class ATestPage : public ZelTweenAnimatedPageView<GenericAssetConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;

 private:
  void Hide();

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

 protected:
  void TriggerHide() { Close(); }
  virtual void OnOkClicked() { TriggerHide(); }

 private:
  engine::Ref<ButtonView> _closeButton, _okButton;
};
// One that answers: who prompts with it hears whether the player agreed.
class TestPopupStack2 : public TestPopup {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  void OnOkClicked() override { Close(true); }
};

}  // namespace vantor
