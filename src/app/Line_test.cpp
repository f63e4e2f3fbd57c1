/*
 * Travels the first stage in the Line scene from start to end and checks the tiles and the Burrs
 * on the way. Frames are stepped until the traveller reaches a given z or the stage is done. Up to
 * 60 the traveller keeps its usual speed, so that Burrs can follow; then a listener notes the
 * tiles and the rest goes by faster. The log is checked last, and a single entry of another kind
 * than Log fails the test.
 */
#include "app/line/Line.h"

#include <gtest/gtest.h>

#include "app/Start.h"
#include "core/services/GetService.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "engine/system/Testing.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "world/level/LevelEvents.h"
#include "world/level/TileView.h"

namespace vantor {
namespace {

using namespace engine;

// The first stage as the content has it: its tiles come and go in their order, Burrs follow over the seams, and it can
// be won.
TEST(LineTest, AStageIsTravelledToItsEnd) {
  // Declared before the app, so the folder is still there when the app ends.
  const TestFolder folder;
  std::optional<TestApp> held;
  TestApp& test = held.emplace();
  Application::Current().SetDataFolder(folder);
  Content::Current().Mount(Content::ProjectFolder());
  PrepareScene();
  SceneWorld::Current().SetSource(New<ContentScenes>());
  test.Await(SceneWorld::Current().Load("Line")->Done());
  const Ref<Line> line = SceneWorld::Current().FindFirst<Line>();
  Ref<EntityService> entities;
  const auto traveller = [&] { return entities ? entities->TryGettingPlayerEntity() : nullptr; };
  // Looks for the service anew in each frame, as neither it nor the traveller exists at first. The
  // stage's end also stops it, or a z beyond the last tile would never be reached.
  const auto go = [&](float z) {
    while (line->Stages() == 0 && (traveller() == nullptr || traveller()->TargetPosition().z < z)) {
      entities = ServicesManager::Instance().TryGetService<EntityService>();
      test.Frames();
    }
  };
  go(60);
  size_t followers = 0;
  for (const EntityController& burr : entities->GetControllers(EEntityGroup::ENEMY)) {
    // The first seam lies at 50, where the second tile begins.
    followers += burr.TargetPosition().z > 50 ? 1u : 0u;
  }
  EXPECT_GT(followers, 3u) << "have crossed a seam";

  std::vector<int> tiles;
  std::optional<Vector3> target;
  // Added only now, so tiles loaded earlier are missing from the list and it needn't begin with 0.
  GetService<EventDispatcherService>()->AddListener<LevelTileLoaded>(
      EventDispatcher::Listener<LevelTileLoaded>([&](const LevelTileLoaded& event) {
        tiles.push_back(event.tileIndex);
        // The last tile, whose position is where the journey ends.
        if (event.tileIndex + 1 == event.tilesCount)
          target = event.tileView->Get<EntityView>()->Controller().TargetPosition();
      }));
  line->speed = 60;
  size_t most = 0;
  for (float z = 80; line->Stages() == 0; z += 20) {
    go(z);
    most = std::max(most, SceneWorld::Current().FindAll<TileView>().size());
  }
  ASSERT_TRUE(target);
  EXPECT_LT(target->z, 23 * 50 - 10);
  EXPECT_GT(tiles.size(), 18u);
  // A skipped, repeated or swapped tile breaks the step of one.
  for (size_t i = 0; i + 1 < tiles.size(); ++i) EXPECT_EQ(tiles[i + 1], tiles[i] + 1);
  // Tiles left behind must go away, or the number would grow with the distance.
  EXPECT_LT(most, 8u);
  for (const LogEntry& entry : test.log) EXPECT_EQ(entry.kind, LogKind::Log) << entry.text;
  held.reset();  // it writes to its end
}

}  // namespace
}  // namespace vantor
