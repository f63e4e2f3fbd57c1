#pragma once

#include "assets/pools/PoolableAssetReference.h"
#include "engine/scene/Component.h"

namespace vantor {

class EntityView;
class StageGeneratorView;
class StagesService;

// Travels through the stages one after another, with walkers after it, in a scene of its own that starts the services
// by itself.
class Line : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override { StartRoutine(&Line::Run).Forget(); }

  int Stages() const noexcept { return _stages; }  // that were travelled to their ends

  float speed = 6.5f;

 private:
  engine::Task<> Run();
  engine::Task<> Travel();
  void SpawnWalkers();

  engine::Ref<engine::SceneObject> _level;  // what needs the services
  engine::Ref<StageGeneratorView> _generator;
  engine::Ref<EntityView> _traveller;
  PoolableAssetReference _walker;
  size_t _walkerCount = 40;
  int _stages = 0;
};

}  // namespace vantor
