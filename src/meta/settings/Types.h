#pragma once

namespace vantor {

void RegisterMetaSettingsTypes();

}  // namespace vantor
