#pragma once

namespace vantor {

// Lists the classes of this room that data names.
void RegisterAnalyticsInhouseTypes();

}  // namespace vantor
