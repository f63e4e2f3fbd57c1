#pragma once

namespace vantor {

void RegisterProgressMissionsTypes();

}  // namespace vantor
