#pragma once

namespace vantor {

void RegisterUiStylesTypes();

}  // namespace vantor
