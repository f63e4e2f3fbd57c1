#pragma once

namespace vantor {

void RegisterBackendClockTypes();

}  // namespace vantor
