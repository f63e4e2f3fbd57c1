#pragma once

namespace vantor {

void RegisterAssetsBundlesTypes();

}  // namespace vantor
