#pragma once

namespace vantor {

void RegisterUiPopupsTypes();

}  // namespace vantor
