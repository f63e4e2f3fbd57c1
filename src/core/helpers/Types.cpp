#include "core/helpers/Types.h"

#include "core/helpers/TransformHelper.h"

void Game::Core::RegisterHelpersTypes() { engine::TypeRegistry::Current().Add<Helpers::RecordableCursor>(); }
