#pragma once

namespace vantor {

void RegisterWorldSpawningTypes();

}  // namespace vantor
