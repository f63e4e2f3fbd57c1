#pragma once

namespace vantor {

void RegisterUiListsTypes();

}  // namespace vantor
