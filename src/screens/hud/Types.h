#pragma once

namespace vantor {

void RegisterScreensHudTypes();

}  // namespace vantor
