#pragma once

namespace vantor {

void RegisterWorldGameplayTypes();

}  // namespace vantor
