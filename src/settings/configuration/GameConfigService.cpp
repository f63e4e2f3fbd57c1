/*
 * Hands out the game's configuration after the remote settings have had their chance to overwrite
 * it. The services that implement IRemoteSettings are found by a cast, in the dependency list and
 * again in AsyncInit, so a new one takes part without a change here.
 */
#include "settings/configuration/GameConfigService.h"

#include "core/services/ServicesManager.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"
#include "settings/configuration/ConfigurationChecks.h"
#include "settings/configuration/GameConfigDTO.h"
#include "settings/remote/IRemoteSettings.h"

namespace vantor {

namespace {

const IRemoteSettings* AsRemoteSettings(const ServiceWrapper& service) {
  return dynamic_cast<const IRemoteSettings*>(service.Instance().Get());
}

}  // namespace

void GameConfigService::Describe(engine::TypeBuilder& type) {
  type.Class<GameConfigService>("Game.Data.GameConfigService").Base<IService>();
}

std::vector<const engine::TypeInfo*> GameConfigService::GetDependencyClasses() const {
  std::vector<const engine::TypeInfo*> types;
  for (const auto& service : ServicesManager::Instance().Services()) {
    if (AsRemoteSettings(*service) != nullptr) types.push_back(&service->Type());
  }
  return types;
}

engine::Task<ServiceInitializationResponse> GameConfigService::AsyncInit() {
  _gameConfig = GameConfigDTO::Instance();
  if (!_gameConfig) co_return ServiceInitializationResponse::Failure;
  for (const auto& service : ServicesManager::Instance().Services()) {
    if (const IRemoteSettings* remote = AsRemoteSettings(*service)) remote->GetConfigOverwrite(*_gameConfig);
  }
  // After the overwrites, so that ids repeated by remote values are told too. They are only
  // logged; the start still succeeds.
  TellRepeatedIds(*_gameConfig, [](std::string message) { engine::LogError(std::move(message)); });
  co_return ServiceInitializationResponse::Success;
}

}  // namespace vantor
