#pragma once

namespace vantor {

void RegisterEntitiesModelTypes();

}  // namespace vantor
