#pragma once

namespace vantor {

void RegisterWorldSceneryTypes();

}  // namespace vantor
