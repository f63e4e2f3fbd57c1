#pragma once

namespace vantor {

void RegisterSettingsConfigurationTypes();

}  // namespace vantor
