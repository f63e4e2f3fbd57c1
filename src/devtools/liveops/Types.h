#pragma once

namespace vantor {

void RegisterDevtoolsLiveopsTypes();

}  // namespace vantor
