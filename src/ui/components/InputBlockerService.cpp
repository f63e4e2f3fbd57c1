/*
 * Switches all input devices on or off together, as the callback of the token factory that counts
 * who wants input blocked.
 */
#include "ui/components/InputBlockerService.h"

#include "engine/input/Input.h"
#include "engine/types/Describe.h"

namespace vantor {

void InputBlockerService::Describe(engine::TypeBuilder& type) {
  type.Class<InputBlockerService>("Game.Core.InputBlockerService").Base<IService>();
}

engine::Task<ServiceInitializationResponse> InputBlockerService::AsyncInit() {
  // Nothing has to be prepared, as the factory is built together with the service.
  co_return ServiceInitializationResponse::Success;
}

void InputBlockerService::SwitchInput(bool isBlocked) {
  for (engine::InputDevice& device : engine::Input::Current().Devices()) device.SetEnabled(!isBlocked);
}

}  // namespace vantor
