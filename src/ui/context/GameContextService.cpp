/*
 * Keeps the current context and tells listeners whenever it is set. Starting sets META and a reset
 * sets NONE, both through SetContext, so listeners hear of these as well.
 */
#include "ui/context/GameContextService.h"

#include "core/services/ServicesManager.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"
#include "ui/views/UIService.h"

namespace vantor {

void GameContextService::Describe(engine::TypeBuilder& type) {
  type.Class<GameContextService>("Game.Core.Context.GameContextService").Base<IService>();
}

std::vector<const engine::TypeInfo*> GameContextService::GetDependencyClasses() const {
  return ServiceTypes<UIService>();
}

engine::Task<ServiceInitializationResponse> GameContextService::AsyncInit() {
  SetContext(EGameContext::META);
  co_return ServiceInitializationResponse::Success;
}

void GameContextService::SetContext(EGameContext gameContext) {
  // Stored before the event is raised, so that a listener that calls GetContext gets the new
  // value.
  _gameContext = gameContext;
  _onContextChange.Raise(gameContext);
  engine::LogInfo("Game context set to: " + engine::EnumText(gameContext));
}

}  // namespace vantor
