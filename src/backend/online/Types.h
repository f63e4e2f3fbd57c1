#pragma once

namespace vantor {

void RegisterBackendOnlineTypes();

}  // namespace vantor
