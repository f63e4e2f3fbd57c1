/*
 * Adds both end sequences and the completion controller to the current type registry.
 */
#include "engine/types/Type.h"
#include "run/completion/GameplayCompletionController.h"

namespace vantor {

void RegisterRunCompletionTypes() {
  engine::TypeRegistry::Current().Add<GameplayVictorySequence, GameplayDefeatSequence, GameplayCompletionController>();
}

}  // namespace vantor
