#pragma once

namespace vantor {

void RegisterAppLineTypes();

}  // namespace vantor
