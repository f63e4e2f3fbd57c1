#pragma once

#include "engine/base/Event.h"
#include "engine/system/Device.h"

namespace engine {

// Tells when the screen's size, orientation or safe area changes, before the update hooks of that frame.
class ScreenWatch {
 public:
  static ScreenWatch& Current();
  ScreenWatch();

  Event<void(const Screen&)> Changed;

 private:
  Screen _last;
};

}  // namespace engine
