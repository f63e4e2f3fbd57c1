#pragma once

namespace vantor {

void RegisterFrameworkEventsTypes();

}  // namespace vantor
