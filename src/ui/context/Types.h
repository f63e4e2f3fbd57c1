#pragma once

namespace vantor {

void RegisterUiContextTypes();

}  // namespace vantor
