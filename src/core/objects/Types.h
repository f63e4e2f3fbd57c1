#pragma once

namespace vantor {

void RegisterCoreObjectsTypes();

}  // namespace vantor
