#pragma once

namespace vantor {

void RegisterFrameworkManagersTypes();

}  // namespace vantor
