#pragma once

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

ENGINE_ENUM(EGameContext, NONE, GAMEPLAY, META, VICTORY, DEFEAT, TRAIN_ROAD, SHOP, EQUIPMENT, MISSIONS);

// Knows in which part of the game the player is.
class GameContextService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  using Listener = engine::Delegate<void(EGameContext)>;
  static void Describe(engine::TypeBuilder& type);

  EGameContext GetContext() const { return _gameContext; }
  // Listeners hear of it each time, also when it's the same context.
  void SetContext(EGameContext gameContext);
  void RegisterToContextChange(Listener listener) { _onContextChange.Add(std::move(listener)); }
  void UnregisterFromContextChange(const Listener& listener) { _onContextChange.Remove(listener); }

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { SetContext(EGameContext::NONE); }

 private:
  EGameContext _gameContext = EGameContext::NONE;
  engine::Event<void(EGameContext)> _onContextChange;
};

}  // namespace vantor
