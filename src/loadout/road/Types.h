#pragma once

namespace vantor {

void RegisterLoadoutRoadTypes();

}  // namespace vantor
