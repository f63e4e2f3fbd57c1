#pragma once

namespace vantor {

void RegisterScreensRewardsTypes();

}  // namespace vantor
