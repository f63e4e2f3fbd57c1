/*
 * Joins ButtonView clicks to one shared handler, so that the first click on a member switches off
 * the whole group. A button has the handler for as long as it is in the list: AddButton puts both
 * in place, and RemoveButton and Reset take both away.
 */
#include "ui/buttons/ExclusiveButtonGroup.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "ui/components/ButtonView.h"

namespace vantor {

using namespace engine;

void ExclusiveButtonGroup::Describe(TypeBuilder& type) {
  type.Class<ExclusiveButtonGroup>("Game.Core.Components.ExclusiveButtonGroup")
      .Base<Component>()
      .Field("buttons", &ExclusiveButtonGroup::buttons);
}

// The list is emptied first because AddButton skips what is already in it; the buttons from the
// saved field would otherwise get no handler.
void ExclusiveButtonGroup::OnWake() { AddButtons(std::exchange(buttons, {})); }

void ExclusiveButtonGroup::AddButton(const Ref<ButtonView>& button) {
  if (!button || std::ranges::find(buttons, button) != buttons.end()) return;
  buttons.push_back(button);
  button->OnClick.Add(this, &ExclusiveButtonGroup::Clicked);
}

void ExclusiveButtonGroup::RemoveButton(const Ref<ButtonView>& button) {
  if (button && std::erase(buttons, button) > 0) button->OnClick.Remove(this, &ExclusiveButtonGroup::Clicked);
}

void ExclusiveButtonGroup::Reset() {
  while (!buttons.empty()) {
    const Ref<ButtonView> button = buttons.back();
    buttons.pop_back();
    if (button) button->OnClick.Remove(this, &ExclusiveButtonGroup::Clicked);
  }
}

void ExclusiveButtonGroup::ResetButtons() {
  for (const auto& button : buttons) {
    if (button) button->SetEnabled(true);
  }
}

// A component that is off gets no touches, and looks as before.
void ExclusiveButtonGroup::Clicked() {
  // The qualified call goes past ButtonView's own SetEnabled, which is the one that ResetButtons
  // calls.
  for (const auto& button : buttons) {
    if (button) button->Component::SetEnabled(false);
  }
}

}  // namespace vantor
