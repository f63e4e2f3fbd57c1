#pragma once

namespace vantor {

void RegisterDevtoolsSamplesTypes();

}  // namespace vantor
