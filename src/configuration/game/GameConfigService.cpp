/*
 * Builds the configuration that the rest of the game reads: a copy of the shipped asset,
 * overwritten by the remote settings if there are any, then checked. GameConfig can be called only
 * after AsyncInit has got past loading the asset, since there is no object before that.
 */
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

// The settings must be ready before this service starts, as AsyncInit reads them just once.
std::vector<const engine::TypeInfo*> GameConfigService::GetDependencyClasses() const {
  return IRemoteSettings::DependencyClasses();
}

engine::Task<ServiceInitializationResponse> GameConfigService::AsyncInit() {
  const auto shipped = GameConfigDTO::Instance();
  if (!shipped) co_return ServiceInitializationResponse::Failure;
  // Starting from a fresh copy each time keeps values of an earlier document from lingering. It
  // also replaces the object that earlier references from GameConfig point into.
  _gameConfig = shipped->Copy();
  if (const IRemoteSettings* remote = IRemoteSettings::Find()) remote->GetConfigOverwrite(*_gameConfig);
  // Only the level design falls back, and only if the shipped one can be played; the document's
  // other sections stay in force.
  if (!_gameConfig->level_design.CanBePlayed() && shipped->level_design.CanBePlayed()) {
    engine::LogError("The settings have chapters without stages, or none: those that came with the game hold.");
    _gameConfig->level_design = shipped->level_design;
  }
  // Comes last so that it reports on the rows that are really handed out. Repeated ids are logged
  // but don't fail the start.
  TellRepeatedIds(*_gameConfig, [](std::string message) { engine::LogError(std::move(message)); });
  co_return ServiceInitializationResponse::Success;
}

}  // namespace vantor
