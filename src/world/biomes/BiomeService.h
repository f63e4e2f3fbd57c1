#pragma once

#include "configuration/types/EBiome.h"
#include "core/services/ServicesManager.h"

namespace engine {
class SceneObject;
}

namespace vantor {

class StagesService;

// Tells which biome the level belongs to.
class BiomeService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  // That of the actual stage, unless a developer has chosen another one.
  EBiome GetCurrentBiome() const;
  // The same for those who may ask before the service is there: then it is DESERT.
  static EBiome GetCurrentBiomeEditorSafe(const CachedService<BiomeService>& handle);

 private:
  engine::Ref<StagesService> _stagesService;
};

struct BiomeHelper {
  // Dresses everything below an object for the current biome. Ends when all of it stands.
  static engine::Task<> InitBiomeAsync(engine::Ref<engine::SceneObject> root);
  // Loads all that copies of a template may wear in it.
  static engine::Task<> PreloadAsync(engine::Ref<engine::SceneObject> root);
};

}  // namespace vantor
