#pragma once

namespace vantor {

void RegisterEntitiesSimulationTypes();

}  // namespace vantor
