// The station between two runs. The pictures are saved where tests keep theirs, as station_*.png.
#include <random>

#include "app/StationTesting.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/picture/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/system/Journal.h"
#include "framework/scenes/ScenesCommands.h"
#include "meta/station/NavigationBarButton.h"
#include "meta/station/NavigationBarView.h"
#include "progress/rewards/CurrencyService.h"
#include "ui/loading/LoadingService.h"
#include "ui/views/UIService.h"
#include "world/level/InfiniteLevelView.h"
#include "world/level/TileView.h"

namespace vantor {
namespace {

using namespace engine;
using enum ENavigationBarPageType;

// Works the navigation bar by key and by tap. The station reacts over some time, so the helpers
// and tests let it pass before they look.
class NavigationTest : public StationTest {
 protected:
  void Press(Key key) {
    Input::Current().PressKey(key);
    test.Frames();
    Input::Current().ReleaseKey(key);
    test.Seconds(0.6);
  }
  static NavigationBarButton& Button(ENavigationBarPageType type) { return *Find<NavigationBarView>().GetButton(type); }
  static int Selected() {
    const auto buttons = SceneWorld::Current().FindAll<NavigationBarButton>();
    // Counts the selected tabs instead of looking for one, so that none or two at once are
    // noticed.
    return static_cast<int>(std::ranges::count_if(buttons, [](const auto& each) { return each->IsTabSelected(); }));
  }
  static EGameContext Context() { return Get<GameContextService>()->GetContext(); }
};

TEST_F(NavigationTest, TheBarOpensPagesAndTheBackKeyLeadsHome) {
  // Who can pay for the next step sees the road first, if it can be loaded.
  NavigationPages::Current().Add(TrainRoad, EGameContext::TRAIN_ROAD, New<GenericAssetConfig>("nowhere"));
  // Has to come before the station opens, because what the player owns on arrival decides whether
  // the road is shown first. Its page can't be loaded here, so the main page has to step in.
  Get<CurrencyService>()->Add(CurrencyKeys::trainParts, 1000);
  GiveUp();
  EXPECT_TRUE(test.Logged("nowhere", LogKind::Exception));
  // The exception was provoked, and left in the log it would fail the test in ~PlayedGame.
  test.log.clear();
  EXPECT_TRUE(Button(TrainRoad).HasAttention());
  EXPECT_TRUE(Button(Main).IsTabSelected());
  const Ref<AUIView> home = Get<UIService>()->GetCurrentPage();

  // A tap on a locked tab gives the hint and leaves the current page as it is.
  Button(WIP_Shop).SetLocked(true);
  Tap("Shop");
  test.Seconds(0.5);
  EXPECT_TRUE(Shows("Opens at road step 2."));
  EXPECT_EQ(Get<UIService>()->GetCurrentPage(), home);

  // Unlocked, so that the taps on the road below really try to load its page.
  Button(TrainRoad).SetLocked(false);
  Tap("Workshop");
  AwaitContext(EGameContext::EQUIPMENT);
  EXPECT_TRUE(Button(Equipment).IsTabSelected());
  EXPECT_EQ(Selected(), 1);

  Tap("Road");  // can't be loaded, now or later
  test.Seconds(0.5);
  EXPECT_TRUE(test.Logged("nowhere", LogKind::Exception));
  test.log.clear();
  EXPECT_TRUE(Button(Equipment).IsTabSelected());
  EXPECT_EQ(Selected(), 1);
  // The second tap has to log the exception again: a failed load must neither block the tab nor
  // move the selection away from the workshop.
  Tap("Road");
  test.Seconds(0.5);
  EXPECT_TRUE(test.Logged("nowhere", LogKind::Exception));
  test.log.clear();

  Press(Key::Escape);
  EXPECT_EQ(Context(), EGameContext::META);
  EXPECT_TRUE(Button(Main).IsTabSelected());
  EXPECT_TRUE(HasElement("Play"));
  // On the main page the back key has nowhere to go, and the page has to stay.
  Press(Key::Escape);
  EXPECT_TRUE(HasElement("Play"));
}

// The first stage of a chapter is ahead, or the player is on his way.
TEST_F(NavigationTest, TheTrainDrivesForEverOrWaitsAtThePlatform) {
  GiveUp();
  const auto& tiles = Find<InfiniteLevelView>().ActiveTiles();
  EXPECT_TRUE(Shows("Depart"));
  TakePicture("station_chapter");
  const auto z = [] { return Train()->Transforms().root->Position().z; };
  const float start = z();
  const auto all = Train()->Transforms().root->Owner().GetAllInChildren<ParticleSystem>();
  for (int i = 0; i < 30; ++i) {
    test.Seconds(1);
    // There is track, and land, as far as one sees behind the train and in front of it.
    EXPECT_LT(tiles.front()->Position().z + tiles.front()->TileMinPosition(), z() - 95);
    EXPECT_GT(tiles.back()->Position().z + tiles.back()->TileMaxPosition(), z() + 20);
    // Passes for every other particle system, so only BrakeLeft has to be without particles.
    for (const auto& each : all) EXPECT_TRUE(each->Name() != "BrakeLeft" || each->Count() == 0) << "it brakes";
  }
  // At 6.5 units a second, 30 seconds make 195.
  EXPECT_NEAR(z() - start, 30 * 6.5f, 2);
  // Neighbouring tiles have to lie exactly 50 apart with consecutive indices, which rules out gaps
  // and tiles left out.
  for (size_t i = 1; i < tiles.size(); ++i) {
    EXPECT_EQ(tiles[i]->Position().z - tiles[i - 1]->Position().z, 50);
    EXPECT_EQ(tiles[i]->Index() - tiles[i - 1]->Index(), 1);
  }

  // After hours everything comes back to the origin, and nobody sees it.
  while (z() < 5000) {
    // Moves on by at most 1000 at a time, so that the tiles can follow. From 200 it goes by way of
    // 1200, 2200, 3200 and 4200 to about 5010.
    Train()->AddParameter(EntityParameters::CURRENT_POSITION, std::min(5010 - z(), 1000.0f));
    test.Frames(2);
  }
  test.Seconds(2);
  const auto camera = [&] { return Camera::Main()->Transform().Position().z - z(); };
  const float view = camera();
  const Ref<ParticleSystem> smoke = *std::ranges::find(all, "Smoke", [](const auto& each) { return each->Name(); });
  float before = 0;
  // Ends with the first frame in which z falls, which is the jump back. Until then before follows
  // the train, so afterwards it holds the last position ahead of the jump, beyond 5000. Camera and
  // smoke are checked in the frame of the jump too, as they have to move along with the train.
  for (int i = 0; i < 3000 && z() > before; ++i) {
    before = z();
    test.Frames();
    EXPECT_NEAR(camera(), view, 0.01f);
    EXPECT_NEAR(smoke->WorldBounds().center.z, z(), 12);
  }
  EXPECT_LT(z(), 300);
  EXPECT_GT(before, 5000);

  Tap("Play");
  AwaitRun();
  // A victory leads to the next stage of the same chapter, so the train now waits, and its
  // position may not change at all.
  Win();
  EXPECT_TRUE(Shows("Roll on"));
  EXPECT_TRUE(Shows("Whistling Dunes"));
  EXPECT_FALSE(HasElement("Workshop"));
  TakePicture("station_progress");
  const float platform = z();
  test.Seconds(3);
  EXPECT_EQ(z(), platform);
}

TEST_F(NavigationTest, AFullDiskIsToldOnce) {
  const auto isTold = [] { return Shows("Nothing gets saved"); };
  {
    // The disk is full just within this block, so that saving works again before the second part.
    const FullDisk full;
    GiveUp();
    Await(isTold);
  }
  test.Seconds(1);
  TakePicture("station_full_disk");
  Tap("Left");
  test.Seconds(1);
  {
    const FullDisk full;
    // Gives the game something new to save. This failure must stay untold, since the player has
    // already heard of it since the last start.
    Get<CurrencyService>()->Add(CurrencyKeys::trainParts, 1);
    test.Seconds(3);
    EXPECT_FALSE(isTold());
    ScenesCommands::RestartGame();  // as on another day
    Await(isTold);
  }
  EXPECT_TRUE(test.Logged("Failed to save"));
  test.log.clear();
}

TEST_F(NavigationTest, AFileThatCantBeReadIsToldOnce) {
  const std::filesystem::path file = Application::Current().DataFolder() / "gone";
  // A link to itself exists but can't be opened, so reading it fails differently from a file that
  // is simply not there.
  std::filesystem::create_symlink(file, file);
  Journal::Current().Read(file);
  Journal::Current().Write({{file, "new"}});
  GiveUp();
  Await([] { return Shows("Old pages can't be read"); });
  test.Seconds(1);
  TakePicture("station_unreadable");
  Tap("Left");
  test.Seconds(3);
  EXPECT_FALSE(Shows("Old pages can't be read"));
  test.log.clear();
}

// Whatever a player touches in whatever order. STATION_TAPS tells how often, and STATION_SEED where.
TEST_F(NavigationTest, NothingBreaksUnderRandomFingers) {
  std::mt19937 random(static_cast<unsigned>(Asked("STATION_SEED", 1)));
  // The engine's numbers are fixed by the standard, but those of the library's distributions are
  // not. Taking the remainder makes a seed give the same taps everywhere.
  const auto upTo = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
  const char* const elements[] = {"Road", "Buy",   "Workshop", "Station", "Shop", "Settings", "Close", "Switch",
                                  "Play", "Pause", "Resume",   "Quit",    "Left", "Continue", "Home"};
  Get<CurrencyService>()->Set(CurrencyKeys::trainParts, 500);
  GiveUp();
  for (int taps = Asked("STATION_TAPS", 150); taps > 0; --taps) {
    // Of ten choices, 0 presses the back key, 1 to 7 aim at the drawn element, and 8 and 9 touch a
    // random point. An element that isn't on the screen is replaced by a random point as well.
    const int choice = upTo(10);
    const auto element = ScreenReader::Current().findElement(elements[upTo(std::size(elements))]);
    if (choice == 0) {
      Press(Key::Escape);
    } else {
      const Vector2 point =
          choice < 8 && element ? *element : Vector2{static_cast<float>(upTo(1080)), static_cast<float>(upTo(1920))};
      Input::Current().PressPointer(0, point);
      test.Frames(1 + upTo(3));
      Input::Current().ReleasePointer(0, point);
      test.Frames(1 + upTo(20));
    }
  }
  // Leaves time for whatever the last taps set off to finish, so that the checks see a settled
  // game.
  test.Seconds(15);
  EXPECT_FALSE(Get<LoadingService>()->IsLoading());
  for (const InputDevice& device : Input::Current().Devices()) EXPECT_TRUE(device.IsEnabled());
  // The bar belongs to the station and may be absent in a run.
  if (SceneWorld::Current().FindFirst<NavigationBarView>()) {
    EXPECT_EQ(Selected(), 1);
  }
  const bool isInRun = SceneWorld::Current().Active()->Name() == "GameplayScene";
  // The player must not be stranded: either a run is on, or some page is open.
  EXPECT_TRUE(isInRun || Get<UIService>()->GetCurrentPage());
}

}  // namespace
}  // namespace vantor
