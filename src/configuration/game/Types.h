#pragma once

namespace vantor {

void RegisterConfigurationGameTypes();

}  // namespace vantor
