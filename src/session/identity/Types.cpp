#include "engine/types/Type.h"
#include "session/identity/AnalyticsUserIdService.h"

namespace vantor {

void RegisterSessionIdentityTypes() { engine::TypeRegistry::Current().Add<AnalyticsUserIdService>(); }

}  // namespace vantor
