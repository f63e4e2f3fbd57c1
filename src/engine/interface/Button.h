#pragma once

#include "engine/interface/Control.h"
#include "engine/scene/AuthoredEvent.h"

namespace engine {

class Button : public Control, public IPointerClickHandler {
 public:
  static void Describe(TypeBuilder& type);

  AuthoredEvent<> onClick;
  // The same as a player's click.
  void Click();

  void OnPointerClick(PointerEvent&) override { Click(); }
};

}  // namespace engine
