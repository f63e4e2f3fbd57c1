#pragma once

namespace vantor {

void RegisterMetaMissionsTypes();

}  // namespace vantor
