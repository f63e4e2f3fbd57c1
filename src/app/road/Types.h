#pragma once

namespace Zelkor {

// Lists the classes of this room that data names.
void RegisterRoadTypes();

}  // namespace Zelkor
