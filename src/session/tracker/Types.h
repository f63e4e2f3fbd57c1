#pragma once

namespace vantor {

void RegisterSessionTrackerTypes();

}  // namespace vantor
