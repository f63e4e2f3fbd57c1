#pragma once

namespace vantor {

void RegisterMetaWagonsTypes();

}  // namespace vantor
