#pragma once

namespace vantor {

void RegisterEntitiesLookTypes();

}  // namespace vantor
