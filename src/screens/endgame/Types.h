#pragma once

namespace vantor {

void RegisterScreensEndgameTypes();

}  // namespace vantor
