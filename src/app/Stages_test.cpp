// How the run through a stage begins, and what players are told of the stages.
#include <fstream>

#include "app/Testing.h"
#include "app/scenes/GameplaySceneLogic.h"
#include "engine/content/AssetLoader.h"
#include "entities/simulation/RunEvents.h"
#include "framework/events/EventDispatcherService.h"
#include "framework/startup/ServicesInitializerSettings.h"
#include "progress/chapters/StagesService.h"
#include "progress/missions/Testing.h"
#include "railway/RailwaysData.h"
#include "screens/stages/StageInfoPopupConfig.h"
#include "screens/stages/StageSequenceView.h"
#include "ui/context/GameContextService.h"
#include "ui/loading/LoadingService.h"
#include "ui/views/UIService.h"
#include "world/level/LevelEvents.h"

namespace vantor {
namespace {

using namespace engine;

// The first chapter has a single stage, and the second one two.
class StagesTest : public PlayedGame {
 protected:
  StagesTest() {
    // Both steps have to come before Start(): the list decides by name which services are made,
    // and the name put in has to belong to a registered type.
    TypeRegistry::Current().Add<TestMissions>();
    std::ranges::replace(ServicesInitializerSettings::Instance()->registeredServices,
                         std::string("_Game.Meta.Missions.MissionsService"), std::string("vantor.TestMissions"));
    Start();
    // Each test begins as soon as the scene's logic exists, while the loading screen may still be
    // up and the run still being made.
    Await([] { return SceneWorld::Current().FindFirst<GameplaySceneLogic>(); }, "the run's scene");
  }
};

TEST_F(StagesTest, ARunIsMadeOnceAndItsLevelAsOftenAsWanted) {
  int levels = 0;
  const auto count = [&](const RailwaysUpdated&) { ++levels; };
  Get<EventDispatcherService>()->AddListener<RailwaysUpdated>(count);
  // This request comes while the run is still being made. It has to be refused with a warning and
  // must not make a second level, so the count below is 1 and not 2.
  Get<EventDispatcherService>()->Raise<LevelReloadingRequested>();
  EXPECT_TRUE(test.Logged("GameplaySceneLogic is already initializing", LogKind::Warning));
  // The expected warning has to go from the log, because ~PlayedGame fails on every entry that is
  // not a plain one.
  test.log.clear();

  const auto missions = Get<TestMissions>();
  const int begin = Time().frame;
  Await([&] { return missions->told.find("PlayXStages 1 ;") != std::string::npos; }, "the run");
  EXPECT_LT(Time().frame - begin, 60) << "the loading screen stands in front of each of them";
  EXPECT_FALSE(Get<LoadingService>()->IsLoading());
  EXPECT_EQ(Get<GameContextService>()->GetContext(), EGameContext::GAMEPLAY);
  EXPECT_EQ(levels, 1);

  // Takes out what was told of the first run, so that the search at the end sees just what the
  // reload adds.
  missions->Take();
  Get<EventDispatcherService>()->Raise<LevelReloadingRequested>();
  Await([&] { return levels == 2; }, "the new level");
  EXPECT_EQ(missions->Take().find("PlayXStages"), std::string::npos);
}

TEST_F(StagesTest, ItsSignNamesTheStageAndGoes) {
  Await([] { return Shows("The Morning Post") && Shows("Amber Woods"); }, "the sign of a chapter's only stage");
  // The sign's time must stand still during the pause. If the 4 seconds behind the popup counted,
  // the name would be gone half a second after Resume.
  Tap("Pause");
  test.Seconds(4);
  Tap("Resume");
  test.Seconds(0.5);
  EXPECT_TRUE(Shows("Amber Woods")) << "nobody could read it behind the popup";
  test.Seconds(4);
  EXPECT_FALSE(Shows("Amber Woods"));

  Get<StagesService>()->SetNextStage();
  // The index counts from zero within the chapter: SetNextStage() leads to the first stage of the
  // second chapter, and 1 is its second stage, so the sign reads 2/2.
  Get<StagesService>()->SetCurrentStage(1);
  Get<UIService>()->ShowHUD(New<StageInfoPopupConfig>());
  Await([] { return Shows("Stage 2/2"); }, "the sign of a second stage");
  EXPECT_TRUE(Shows(Get<StagesService>()->GetCurrentStageConfig(EStageVisibility::Actual).name));
  // Quitting the run has to take the sign down along with it.
  Get<EventDispatcherService>()->Raise<GameQuit>();
  Await([] { return Get<UIService>()->GetCurrentPage(); }, "the defeat");
  test.Seconds(0.8f);
  EXPECT_FALSE(Shows("Stage 2/2"));
}

TEST_F(StagesTest, TheLoadingScreenNamesTheNextOneAlsoInAnotherChapter) {
  // Waits for the run's own loading screen to go, or the first name would be looked for on that
  // one.
  Await([] { return !Get<LoadingService>()->IsLoading(); }, "the run");
  for (const char* stage : {"Amber Woods", "Whistling Dunes", "Lantern Fen"}) {
    const TokenHold loading(Get<LoadingService>()->ShowLoading());
    test.Seconds(1);
    EXPECT_TRUE(Shows(stage)) << stage;
    // Moves on after the check, so each round opens its screen with the next stage: the first
    // round sees the only stage of chapter one, the other two those of chapter two.
    Get<StagesService>()->SetNextStage();
  }
}

// One stage of a map, whose clips move it to the right: to 1 and 2 for its states, and to 3 when it opens.
TEST_F(StagesTest, AWaypointShowsWhatHasBecomeOfItsStage) {
  const std::filesystem::path content = folder.path / "content";
  std::filesystem::create_directories(content);
  // The stream is a temporary, so the file is written and closed at the end of this statement,
  // before the folder is mounted.
  std::ofstream(content / "Map.template.json") << R"({"components": [{
    "type": "Game.Meta.Stages.StageSequenceWaypoint",
    "_instantFeedbacks": [
      {"state": "Locked", "clip": {"tracks": [{"property": "position.x", "curve": [[0, 0], [0.1, 1]]}]}},
      {"state": "Current", "clip": {"tracks": [{"property": "position.x", "curve": [[0, 0], [0.1, 2]]}]}}],
    "_transitionFeedbacks": [{
      "from": "Locked", "to": "Current", "clip": {"tracks": [{"property": "position.x", "curve": [[0, 0], [0.1, 3]]}]}}]
  }]})";
  Content::Current().Mount(content);
  const auto map = test.Await(AssetLoader::Current().Instantiate("Map"));
  StageSequenceWaypoint& waypoint = *map->Get<StageSequenceWaypoint>();
  // Rounded to hundredths, so that a clip ending at 0.9996 still compares equal to 1.
  const auto x = [&] { return std::round(map->Transform().LocalPosition().x * 100) / 100; };
  const auto stages = Get<StagesService>();
  const auto& second = *stages->GetStagesInChapter(1)[0];
  waypoint.Initialize(second.chapterId, second.stageId);

  // A disabled waypoint plays nothing when shown, so x stays at 0. Once enabled, the same call
  // plays the clip for Locked, which ends at 1 well within the 0.2 seconds.
  waypoint.SetEnabled(false);
  waypoint.Show(EStageVisibility::Actual);
  test.Seconds(0.2);
  EXPECT_EQ(x(), 0);
  waypoint.SetEnabled(true);
  waypoint.Show(EStageVisibility::Actual);
  test.Seconds(0.2);
  EXPECT_EQ(x(), 1);
  EXPECT_FALSE(waypoint.HasUnshownChanges());

  // Changes the actual state to Current, while the shown one stays Locked until it is marked
  // below.
  stages->SetNextStage();
  EXPECT_TRUE(waypoint.HasUnshownChanges());
  const Task<> change = waypoint.ShowWithTransition();
  test.Seconds(0.1);
  // The clip of the transition takes 0.1 seconds to reach 3, so an x of at most 1 proves that it
  // did not start at once.
  EXPECT_LE(x(), 1);
  test.Await(change);
  EXPECT_EQ(x(), 3);
  // From here on the shown state is Current as well, and its clip leads to 2.
  stages->MarkActualStageAsShown();
  waypoint.Show(EStageVisibility::Shown);
  test.Seconds(0.2);
  EXPECT_EQ(x(), 2);
  EXPECT_TRUE(waypoint.SetStateVisual(EStageState::Completed, EStageState::Completed).IsCompleted());  // has no clip
}

}  // namespace
}  // namespace vantor
