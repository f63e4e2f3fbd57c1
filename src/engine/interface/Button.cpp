/*
 * Raises onClick for a player's click or a call of Click, but only while the button can interact.
 */
#include "engine/interface/Button.h"

#include "engine/types/Describe.h"

namespace engine {

void Button::Describe(TypeBuilder& type) {
  type.Class<Button>().Base<Control>().Field("onClick", &Button::onClick).Operation("Click", &Button::Click);
}

void Button::Click() {
  if (CanInteract()) onClick.Raise();
}

}  // namespace engine
