#pragma once

namespace vantor {

void RegisterRailwayTypes();

}  // namespace vantor
