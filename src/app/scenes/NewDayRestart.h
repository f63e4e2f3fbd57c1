#pragma once

#include "engine/scene/Component.h"

namespace vantor {

// Stands in the station. The gifts and missions of a new day come with a start, and phones keep the game open for days.
// So it begins anew when the player comes to the station, or back to the game, on another day than that of the last
// start: as soon as that interrupts nothing.
class NewDayRestart : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFocus(bool focus) override { _hasCome |= focus; }
  void OnFrame() override;

 private:
  bool _hasCome = true;
};

}  // namespace vantor
