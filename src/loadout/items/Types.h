#pragma once

namespace vantor {

void RegisterLoadoutItemsTypes();

}  // namespace vantor
