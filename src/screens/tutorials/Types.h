#pragma once

namespace vantor {

void RegisterScreensTutorialsTypes();

}  // namespace vantor
