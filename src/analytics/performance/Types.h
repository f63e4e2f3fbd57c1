#pragma once

namespace vantor {

// Lists the classes of this room that data names.
void RegisterAnalyticsPerformanceTypes();

}  // namespace vantor
