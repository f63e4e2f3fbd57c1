#pragma once

namespace vantor {

void RegisterBackendEncryptionTypes();

}  // namespace vantor
