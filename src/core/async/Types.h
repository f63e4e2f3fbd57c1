#pragma once

namespace vantor {

void RegisterCoreAsyncTypes();

}  // namespace vantor
