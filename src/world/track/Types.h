#pragma once

namespace vantor {

void RegisterWorldTrackTypes();

}  // namespace vantor
