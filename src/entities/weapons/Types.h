#pragma once

namespace vantor {

void RegisterEntitiesWeaponsTypes();

}  // namespace vantor
