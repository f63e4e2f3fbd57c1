#pragma once

namespace vantor {

// Lists the classes of this room that data names.
void RegisterAssetsAddressTypes();

}  // namespace vantor
