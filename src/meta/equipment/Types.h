#pragma once

namespace vantor {

void RegisterMetaEquipmentTypes();

}  // namespace vantor
