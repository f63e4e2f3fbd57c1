#pragma once

namespace vantor {

void RegisterScreensUpgradeTypes();

}  // namespace vantor
