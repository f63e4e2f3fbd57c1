#pragma once

namespace vantor {

void RegisterCoreLogTypes();

}  // namespace vantor
