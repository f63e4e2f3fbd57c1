#pragma once

namespace vantor {

void RegisterWorldCamerasTypes();

}  // namespace vantor
