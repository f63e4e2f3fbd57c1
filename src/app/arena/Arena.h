#pragma once

#include "assets/pools/PoolableAssetReference.h"
#include "engine/scene/Component.h"

namespace engine {
class NavigationSurface;
}

namespace vantor {

// Lets monsters come from all sides, in a scene of its own that starts the services by itself.
class Arena : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override { StartRoutine(&Arena::Run).Forget(); }

 private:
  engine::Task<> Run();

  engine::Ref<engine::NavigationSurface> _ground;
  engine::Ref<engine::SceneObject> _fight;  // what needs the services
  PoolableAssetReference _monster;
  float _interval = 0.35f, _distance = 24;
  size_t _maxCount = 60;
};

}  // namespace vantor
