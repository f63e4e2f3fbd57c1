#include "app/Types.h"
#include "engine/launcher/Launcher.h"
#include "engine/scene/Scene.h"

int main(int argc, char** argv) {
  return engine::Launch(argc, argv, {.content = CONTENT_DIR, .registerTypes = Game::RegisterTypes, .start = [] {
                                       engine::SceneWorld::Current().Load(0);
                                     }});
}
