#pragma once

namespace vantor {

void RegisterLoadoutEquipmentTypes();

}  // namespace vantor
