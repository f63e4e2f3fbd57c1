#pragma once

namespace vantor {

void RegisterSessionIdentityTypes();

}  // namespace vantor
