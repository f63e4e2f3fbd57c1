#include "configuration/game/GameConfigService.h"

#include "configuration/game/ConfigurationChecks.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/remote/IRemoteSettings.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"

namespace vantor {

void GameConfigService::Describe(engine::TypeBuilder& type) {
  type.Class<GameConfigService>("Game.Data.GameConfigService").Base<IService>();
}

std::vector<const engine::TypeInfo*> GameConfigService::GetDependencyClasses() const {
  return IRemoteSettings::DependencyClasses();
}

engine::Task<ServiceInitializationResponse> GameConfigService::AsyncInit() {
  _gameConfig = GameConfigDTO::Instance();
  if (!_gameConfig) co_return ServiceInitializationResponse::Failure;
  if (const IRemoteSettings* remote = IRemoteSettings::Find()) remote->GetConfigOverwrite(*_gameConfig);
  TellRepeatedIds(*_gameConfig, [](std::string message) { engine::LogError(std::move(message)); });
  co_return ServiceInitializationResponse::Success;
}

}  // namespace vantor
