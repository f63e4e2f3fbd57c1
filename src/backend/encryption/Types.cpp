/*
 * Adds the settings of the encryption to the current type registry.
 */
#include "backend/encryption/ZelkorEncryption.h"

namespace vantor {

void RegisterBackendEncryptionTypes() { engine::TypeRegistry::Current().Add<EncryptionSettings>(); }

}  // namespace vantor
