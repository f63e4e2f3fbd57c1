#pragma once

namespace vantor {

void RegisterProgressRewardsTypes();

}  // namespace vantor
