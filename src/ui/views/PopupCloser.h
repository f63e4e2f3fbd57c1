#pragma once

#include "engine/base/Subscription.h"
#include "engine/scene/Component.h"

namespace vantor {

// On a button of a popup: a click closes the popup without an answer.
class PopupCloser : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnDisable() override { _listening.Dispose(); }

 private:
  void ClosePopup();
  engine::Subscription _listening;
};

}  // namespace vantor
