/*
 * Adds ApiClientSettings to the current type registry when called.
 */
#include "backend/clients/ApiClientSettings.h"

namespace vantor {

void RegisterBackendClientsTypes() { engine::TypeRegistry::Current().Add<ApiClientSettings>(); }

}  // namespace vantor
