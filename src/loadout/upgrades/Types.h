#pragma once

namespace vantor {

void RegisterLoadoutUpgradesTypes();

}  // namespace vantor
