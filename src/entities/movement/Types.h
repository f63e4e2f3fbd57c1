#pragma once

namespace vantor {

void RegisterEntitiesMovementTypes();

}  // namespace vantor
