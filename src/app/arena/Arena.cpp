#include "app/arena/Arena.h"

#include "assets/pools/ObjectPoolingManager.h"
#include "engine/base/Random.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "framework/startup/ServicesInitializer.h"

namespace vantor {

using engine::Vector3;

void Arena::Describe(engine::TypeBuilder& type) {
  type.Class<Arena>()
      .Base<engine::Component>()
      .Field("_ground", &Arena::_ground)
      .Field("_fight", &Arena::_fight)
      .Field("_monster", &Arena::_monster)
      .Field("_interval", &Arena::_interval)
      .Field("_distance", &Arena::_distance)
      .Field("_maxCount", &Arena::_maxCount);
}

engine::Task<> Arena::Run() {
  co_await _ground->Build(4);
  if (co_await ServicesInitializer::Instance()->InitializeServices() != ServicesLocatorStatus::INITIALIZED) co_return;
  _fight->SetActive(true);
  co_await ObjectPoolingManager::Find()->InitializePools();
  const auto entities = ServicesManager::Instance().GetService<EntityService>();
  while (true) {
    co_await engine::Seconds(_interval);
    if (entities->GetControllers(EEntityGroup::ENEMY).Count() >= _maxCount) continue;
    const engine::Quaternion way = engine::Quaternion::FromEuler({0, engine::SharedRandom().Range(0.f, 360.f), 0});
    _monster.Spawn(way * engine::kForward * _distance, way);
  }
}

}  // namespace vantor
