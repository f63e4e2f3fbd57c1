#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace vantor {

class ButtonView;

// Lets players click one of its buttons, and then none of them any more.
class ExclusiveButtonGroup : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void AddButton(const engine::Ref<ButtonView>& button);
  void AddButtons(const std::vector<engine::Ref<ButtonView>>& buttons) {
    for (const auto& button : buttons) AddButton(button);
  }
  void RemoveButton(const engine::Ref<ButtonView>& button);
  void Reset();         // to no buttons
  void ResetButtons();  // switches on those that code has switched off; what a click has ended stays so

  void OnWake() override;
  void OnDestroy() override { Reset(); }

 private:
  void Clicked();
  std::vector<engine::Ref<ButtonView>> buttons;
};

}  // namespace vantor
