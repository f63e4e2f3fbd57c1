#pragma once

namespace vantor {

// Lists the classes of this room that data names, and its types of requirements.
void RegisterInventorySchedulesTypes();

}  // namespace vantor
