#pragma once

namespace vantor {

void RegisterLoadoutConditionsTypes();

}  // namespace vantor
