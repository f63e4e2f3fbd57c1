#pragma once

namespace vantor {

void RegisterEntitiesDamageTypes();

}  // namespace vantor
