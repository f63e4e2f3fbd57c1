/*
 * Moves a traveller along the railways of one stage after another without end. Run starts the
 * services once and then repeats: it loads weather and level, awaits Travel and steps to the next
 * stage. Travel moves the traveller each frame and calls SpawnWalkers, which fills up the enemies.
 * When the services don't come up, Run ends and the level stays switched off.
 */
#include "app/line/Line.h"

#include "assets/pools/ObjectPoolingManager.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "framework/startup/ServicesInitializer.h"
#include "progress/chapters/StagesService.h"
#include "railway/RailwaySearcher.h"
#include "world/biomes/LevelWeatherManager.h"
#include "world/level/StageGeneratorView.h"

namespace vantor {

using engine::Vector3;

void Line::Describe(engine::TypeBuilder& type) {
  type.Class<Line>()
      .Base<engine::Component>()
      .Field("_level", &Line::_level)
      .Field("_generator", &Line::_generator)
      .Field("_traveller", &Line::_traveller)
      .Field("_walker", &Line::_walker)
      .Field("_walkerCount", &Line::_walkerCount)
      .Field("speed", &Line::speed);
}

engine::Task<> Line::Run() {
  if (co_await ServicesInitializer::Instance()->InitializeServices() != ServicesLocatorStatus::INITIALIZED) co_return;
  _level->SetActive(true);
  co_await ObjectPoolingManager::Find()->InitializePools();
  GetService<EntityService>()->SetPlayerEntity(&_traveller->Controller());
  const auto stages = GetService<StagesService>();
  while (true) {
    // Travel begins at the rail point nearest to the origin, so the traveller waits there while
    // the stage loads.
    _traveller->Transform().SetPosition({});
    const auto weather = GetService<ManagersLocatorService>()->Get<LevelWeatherManager>();
    co_await engine::WhenAll({weather->SetStageConfigAsync(true), _generator->LoadLevel()});
    co_await StartRoutine(&Line::Travel);
    ++_stages;
    const int stage = stages->GetCurrentStage(EStageVisibility::Actual).totalIndex;
    stages->SetNextStage();
    // An index that didn't grow means there was no further stage: from 4 to 5 the journey goes on,
    // from 5 to 5 the progress is reset.
    if (stages->GetCurrentStage(EStageVisibility::Actual).totalIndex <= stage) stages->ResetData();
  }
}

engine::Task<> Line::Travel() {
  RailwaySearcher searcher(RailwaysController::Current());
  const float end = RailwaysController::Current()->RailwaysLength();
  for (float way = searcher.SearchNearestPoint({}).reference.EvaluateLinearPosition(); way < end;) {
    const RailwayPointReference point = searcher.SearchPoint(way);
    _traveller->Transform().SetPosition(point.EvaluatePosition());
    _traveller->Transform().SetRotation(engine::Quaternion::Look(point.EvaluateTangent(), point.EvaluateUp()));
    SpawnWalkers();
    co_await engine::NextFrame();
    // Scaled by the frame's time, so the pace doesn't depend on the frame rate: at 6.5 and 60
    // frames a second a step is about 0.11.
    way += speed * engine::App::Current().Time().delta;
  }
}

void Line::SpawnWalkers() {
  const auto entities = GetService<EntityService>();
  const EntityControllers walkers = entities->GetControllers(EEntityGroup::ENEMY);
  // At most one walker comes per call, so 40 of them take at least 40 frames.
  if (walkers.Count() >= _walkerCount) return;
  const engine::Quaternion way = engine::Quaternion::FromEuler({0, engine::SharedRandom().Range(0.f, 360.f), 0});
  const auto ground = engine::NearestGround(_traveller->Transform().Position() + way * engine::kForward * 24, 4);
  // Without ground within 4 of the spot nothing is spawned, and the next frame tries another
  // direction.
  if (ground) _walker.Spawn(*ground, way);
}

}  // namespace vantor
