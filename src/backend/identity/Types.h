#pragma once

namespace vantor {

void RegisterBackendIdentityTypes();

}  // namespace vantor
