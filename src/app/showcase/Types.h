#pragma once

namespace vantor {

void RegisterAppShowcaseTypes();

}  // namespace vantor
