#pragma once

namespace vantor {

void RegisterDevtoolsOverlaysTypes();

}  // namespace vantor
