#pragma once

namespace vantor {

void RegisterWorldLevelTypes();

}  // namespace vantor
