#pragma once

#include "engine/base/Subscription.h"
#include "engine/scene/Component.h"

namespace vantor {

class ButtonView;

// A place for a button that only developers see, once they have asked for such buttons in the editor. It calls an
// operation of the nearest object around it that has one of this name:
//
//   {"template": "ui/DebugButton", "components": [{"type": "vantor.DebugButton", "_text": "+100", "_operation":
//   "AddAmount"}]}
class DebugButton : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  // All of them, on every screen.
  static bool AreShown();
  static void ShowAll(bool shown);

  void OnEnable() override;
  void OnDisable() override { _changes.Dispose(); }
  bool HasOperation() const;

 private:
  void Update();
  void Clicked();

  engine::Ref<ButtonView> _buttonTemplate;
  std::string _text, _operation;
  engine::Ref<ButtonView> _button;  // from the first time on when it's shown
  engine::Subscription _changes;
};

}  // namespace vantor
