#pragma once

namespace PoolingSystem {

// Lists the classes of this room that data names.
void RegisterPoolsTypes();

}  // namespace PoolingSystem
