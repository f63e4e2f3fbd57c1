#pragma once

namespace vantor {

void RegisterProgressDailyTypes();

}  // namespace vantor
