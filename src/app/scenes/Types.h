#pragma once

namespace vantor {

void RegisterAppScenesTypes();

}  // namespace vantor
