#pragma once

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class GameConfigDTO;

// Hands out the game's numbers, which stay the same from the start of the program to its end:
//
//   const WagonConfigDTO* wagon = service->GameConfig().combat.GetWagonById("parcelVan");
class GameConfigService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  const GameConfigDTO& GameConfig() const { return *_gameConfig; }

 private:
  engine::Ptr<GameConfigDTO> _gameConfig;
};

}  // namespace vantor
