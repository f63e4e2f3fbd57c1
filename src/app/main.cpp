#include "app/Types.h"
#include "engine/launcher/Launcher.h"
#include "engine/scene/Scene.h"
#include "framework/analytics/StartupReporter.h"

namespace {

void Start() {
  using namespace Zelkor;
  ServicesManagerNS::StartupAnalytics::SetReporter(engine::New<Analytics::StartupReporter>());
  engine::SceneWorld::Current().Load(0);
}

}  // namespace

int main(int argc, char** argv) {
  return engine::Launch(argc, argv, {.content = CONTENT_DIR, .registerTypes = Game::RegisterTypes, .start = Start});
}
