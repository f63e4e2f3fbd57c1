#pragma once

namespace vantor {

void RegisterDevtoolsInspectorTypes();

}  // namespace vantor
