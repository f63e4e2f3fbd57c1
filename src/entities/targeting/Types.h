#pragma once

namespace vantor {

void RegisterEntitiesTargetingTypes();

}  // namespace vantor
