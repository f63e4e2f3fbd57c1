#pragma once

namespace vantor {

void RegisterMetaRoadTypes();

}  // namespace vantor
