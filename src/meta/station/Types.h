#pragma once

namespace vantor {

void RegisterMetaStationTypes();

}  // namespace vantor
