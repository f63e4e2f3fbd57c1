#pragma once

#include "engine/scene/Component.h"

namespace vantor {

class TextPopupConfigSO;

// Stands in the station. The gifts and missions of a new day come with a start, and phones keep the game open for days.
// So it begins anew in the station on another day than that of the last start, as soon as that interrupts nothing: who
// waits in the shop for its timer gets what it promised. What his missions have earned he gets before, as the start
// takes it.
class NewDayRestart : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;
  void OnFocus(bool focus) override { _looksOn = _looksOn && focus; }

 private:
  engine::Task<> Begin();

  engine::Ptr<TextPopupConfigSO> _message;
  bool _begins = false;
  bool _looksOn = false;  // he is here already, and is told, or it would look like a crash
  double _restsUntil = 0;
};

}  // namespace vantor
