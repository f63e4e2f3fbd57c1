#pragma once

namespace vantor {

void RegisterUiButtonsTypes();

}  // namespace vantor
