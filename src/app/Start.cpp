#include "app/Start.h"

#include "engine/scene/Scene.h"
#include "framework/analytics/StartupReporter.h"

void Game::Start() {
  using namespace Zelkor;
  ServicesManagerNS::StartupAnalytics::SetReporter(engine::New<Analytics::StartupReporter>());
  engine::SceneWorld::Current().Load(0);
}
