#pragma once

namespace vantor {

void RegisterAppArenaTypes();

}  // namespace vantor
