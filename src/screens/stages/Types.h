#pragma once

namespace vantor {

void RegisterScreensStagesTypes();

}  // namespace vantor
