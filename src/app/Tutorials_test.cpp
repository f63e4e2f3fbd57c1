// The tutorials as a new player meets them. The pictures are saved where tests keep theirs, as tutorial_*.png.
#include "app/Testing.h"
#include "engine/picture/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/system/Testing.h"
#include "entities/simulation/RunEvents.h"
#include "entities/simulation/SimulationService.h"
#include "framework/events/EventDispatcherService.h"
#include "framework/storage/KilledProcess.h"
#include "loadout/equipment/EquipmentItem.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/equipment/EquipmentSlot.h"
#include "loadout/road/TrainRoadService.h"
#include "player/saves/GameProgressionService.h"
#include "progress/chapters/StagesService.h"
#include "progress/daily/MissionsService.h"
#include "progress/missions/MissionInfo.h"
#include "progress/rewards/CurrencyService.h"
#include "screens/tutorials/PointerStepSharedDataSO.h"
#include "screens/tutorials/TutorialProgression.h"
#include "screens/tutorials/TutorialRequirementsService.h"
#include "screens/tutorials/TutorialService.h"
#include "screens/tutorials/TutorialTag.h"
#include "screens/upgrade/UpgradeButton.h"
#include "ui/components/BackButton.h"
#include "ui/context/GameContextService.h"
#include "ui/loading/LoadingService.h"
#include "ui/popups/TextPopup.h"
#include "ui/views/UIService.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {
namespace {

using namespace engine;

// Tests start the game in SetUp, cut the open lessons down with LeaveOnly, and step frames until
// TutorialService reports the lesson they expect. Touches go to an element's name (Tap), to the
// target of a tutorial tag (TapTarget) or to a point on the screen (TapAt).
class TutorialsTest : public PlayedGame {
 public:
  // Runs before SetUp starts the game, so the game already finds the changed config. The swap puts
  // the fixture's requirements into use and keeps those of the config in their place.
  explicit TutorialsTest(std::vector<std::string> tiles = {}) {
    std::swap(config->economy.tutorialRequirements, tutorials);
    // Only the first stage gets other tiles; an empty list leaves it as configured.
    if (!tiles.empty()) config->level_design.stages[0].stagePools = std::move(tiles);
  }
  void SetUp() override {
    Start();
    AwaitElement("Pause");
  }

  // An empty string stands for no active lesson, so that tests can compare without asking for
  // null.
  static std::string Running() {
    const std::string* running = Get<TutorialService>()->TryGetActiveTutorial();
    return running != nullptr ? *running : "";
  }
  // All others are done.
  static void LeaveOnly(const std::vector<std::string>& ids) {
    // The skip has to come first. It closes the lessons, and the listed ones are then written back
    // as not completed; the other way round it would close these too.
    Get<TutorialService>()->SkipTutorial();
    const auto progression = Get<GameProgressionService>()->GetProgression<TutorialProgression>();
    for (const std::string& id : ids) progression->SaveTutorialProgression(id, -1, false);
  }
  void AwaitContext(EGameContext context) {
    Await([&] { return Get<GameContextService>()->GetContext() == context; }, EnumText(context));
  }
  // Ends the run through the event instead of the pause menu, then leaves the screen that follows
  // by its Home button.
  void GiveUp() {
    Get<EventDispatcherService>()->Raise<GameQuit>();
    GoHome();
  }
  void GoHome() {
    AwaitElement("Home");
    test.Seconds(0.6);
    Tap("Home");
  }
  // As far as a whistle reaches.
  static int CountBurrsAboard() {
    int count = 0;
    for (const EntityController& burr : Get<EntityService>()->GetControllers(EEntityGroup::ENEMY)) {
      bool isAboard = false;
      for (const EntityController& wagon : Get<EntityService>()->GetControllers(EEntityGroup::VEHICLE)) {
        // One near wagon is enough, and |= keeps that hit while the other wagons are looked at, so
        // a burr between two wagons counts once. Exactly 9 is already too far.
        isAboard |= Distance(burr.TargetPosition(), wagon.TargetPosition()) < 9;
      }
      count += isAboard;
    }
    return count;
  }
  // Chooses the first card of each suitcase meanwhile.
  void AwaitTutorial(const std::string& id) {
    // Gives up after 6000 frames, so a lesson that never comes fails the assertion below, which
    // also tells what was running instead.
    for (int i = 0; i < 6000 && Running() != id; ++i) {
      test.Frames();
      // Tried on frames 0, 50, 100 and so on, and only while nobody speaks, so that the touch
      // can't interfere with a running lesson.
      if (i % 50 == 0 && Running().empty()) TryTakeCard();
    }
    // A fatal assertion leaves only this helper. The picture is skipped then, but the calling test
    // goes on.
    ASSERT_EQ(Running(), id);
    test.Seconds(0.3);
    TakePicture("tutorial_" + id);
    test.Seconds(2);
  }
  void TryTakeCard() {
    // Does nothing, and lets no frame pass, when there is no card.
    if (const auto card = SceneWorld::Current().FindFirst<UpgradeButton>()) TapAt(card->Owner());
  }
  void TapTarget(const std::string& tag) {
    const auto target = PointerStepSharedDataSO::Instance().TryGetTutorialTag(tag);
    // The tag has to be registered by now and belong to the interface. A tag on something in the
    // world would have no rectangle to tap.
    ASSERT_TRUE(target && target->IsUIElement()) << tag;
    TapAt(*target->TargetInteractible());
  }
  void TapAt(const SceneObject& object) {
    // The centre of the rectangle is local to the object. Its transform brings it to where the
    // object is drawn, and x and y of that serve as the screen point.
    TapAt(object.Transform().TransformPoint(object.RectTransform()->Rect().Center()).XY());
  }
  void TapAt(Vector2 point) {
    Input::Current().PressPointer(0, point);
    // Press and release are kept apart by a frame, so that the game sees the finger down before it
    // is up.
    test.Frames();
    Input::Current().ReleasePointer(0, point);
    test.Frames();
  }
};

// No lesson is closed beforehand. The four come in the order whistle, suitcase, steam, defeat, and
// each is ended in its own way: by the button it is about, by taking a card, or by a tap.
TEST_F(TutorialsTest, TheFirstRunExplainsWhistleWagonsSteamAndParts) {
  AwaitContext(EGameContext::GAMEPLAY);
  // Simulation time is counted from the start of gameplay, so loading doesn't count toward the
  // limits of 2 and 10 seconds.
  const float start = Get<SimulationService>()->SimulationTime();
  const auto secondsOfRun = [&] { return Get<SimulationService>()->SimulationTime() - start; };
  Await([] { return Running() == TutorialKey::AbilityTutorial; }, "the first lesson");
  EXPECT_GT(secondsOfRun(), 2) << "The first shots need no words.";
  // The lesson is already running, so this takes the picture and lets 2.3 seconds pass. They count
  // toward the limit below, as the simulation isn't paused.
  AwaitTutorial(TutorialKey::AbilityTutorial);
  EXPECT_LT(secondsOfRun(), 10) << "The whistle belongs to the first fight.";
  EXPECT_GE(CountBurrsAboard(), 3) << "Who has read her words sees whom she means.";
  EXPECT_TRUE(HasElement("Pause")) << "Whoever ignores her can still pause.";
  EXPECT_FALSE(Get<SimulationService>()->IsPaused());
  Tap("AbilityButton");

  // AwaitTutorial would tap cards while it waits and could take the first one before the lesson
  // speaks of it, so the wait and the picture are done by hand.
  Await([] { return Running() == TutorialKey::WelcomeTutorial; }, "the lesson of the first suitcase");
  test.Seconds(0.3);
  TakePicture("tutorial_welcomeTutorial");
  TryTakeCard();
  // Taking the card is what the lesson asks for, so it has to be completed without a further tap.
  EXPECT_TRUE(Get<TutorialService>()->IsTutorialCompleted(TutorialKey::WelcomeTutorial)) << "She still speaks.";
  test.Seconds(1);
  EXPECT_FALSE(SceneWorld::Current().FindFirst<UpgradeButton>());

  AwaitTutorial(TutorialKey::EnergyTutorial);
  EXPECT_TRUE(Get<SimulationService>()->IsPaused()) << "Nobody can whistle meanwhile.";
  Tap("Taps");

  // Without health the train is defeated, which brings the last lesson of the run.
  Train()->SetParameter(EntityParameters::CURRENT_HEALTH, 0);
  AwaitTutorial(TutorialKey::DefeatTutorial);
  Tap("Taps");
  // The first tap only leads on to the second step, which is pictured here; the Home button then
  // ends the lesson.
  test.Seconds(2);
  TakePicture("tutorial_defeatTutorial2");
  Tap("Home");
  AwaitContext(EGameContext::META);
  for (const char* id : {TutorialKey::WelcomeTutorial, TutorialKey::AbilityTutorial, TutorialKey::EnergyTutorial,
                         TutorialKey::DefeatTutorial}) {
    EXPECT_TRUE(Get<TutorialService>()->IsTutorialCompleted(id)) << id;
  }
}

TEST_F(TutorialsTest, NobodySpeaksAboutCardsToWhoHasTakenOne) {
  LeaveOnly({TutorialKey::WelcomeTutorial});
  Await([] { return static_cast<bool>(SceneWorld::Current().FindFirst<UpgradeButton>()); }, "the first suitcase");
  // Every round that finds a card passes frames in the tap, and the lesson must not appear in any
  // of them. Once the card is gone, the remaining rounds pass no time.
  for (int i = 0; i < 100; ++i) {
    TryTakeCard();
    EXPECT_EQ(Running(), "");
  }
  EXPECT_FALSE(SceneWorld::Current().FindFirst<UpgradeButton>());
}

// Who turns back at once has none that he could bring home.
TEST_F(TutorialsTest, TheFirstDefeatThatLeavesPartsExplainsThem) {
  // Two defeats are compared: the first brings home no parts and must stay silent, the second has
  // three and must be explained.
  LeaveOnly({TutorialKey::DefeatTutorial});
  Get<EventDispatcherService>()->Raise<GameQuit>();
  AwaitContext(EGameContext::DEFEAT);
  test.Seconds(1);
  EXPECT_EQ(Running(), "");
  GoHome();
  AwaitContext(EGameContext::META);
  test.Seconds(1);
  Tap("Depart");
  AwaitContext(EGameContext::GAMEPLAY);
  // Picked up as a reward of the run, not added to the purse, because the lesson is about what the
  // run itself brings home.
  Get<GameplayService>()->GameplayRewardController().PickTrainParts(3, IngameRewardSource::Enemy);
  Get<EventDispatcherService>()->Raise<GameQuit>();
  AwaitTutorial(TutorialKey::DefeatTutorial);
}

// Its saves are free again, and the next lesson isn't kept waiting.
TEST_F(TutorialsTest, ALessonOfTheRunEndsWithItOrItsMomentAndComesAgain) {
  // The whistle is never used here. Its lesson gives way to the suitcase, comes back after it, and
  // is cut off by the defeat, so it must still be open at the end.
  AwaitTutorial(TutorialKey::AbilityTutorial);
  AwaitTutorial(TutorialKey::WelcomeTutorial);
  Tap("Taps");
  AwaitTutorial(TutorialKey::AbilityTutorial);
  Train()->SetParameter(EntityParameters::CURRENT_HEALTH, 0);
  AwaitTutorial(TutorialKey::DefeatTutorial);
  EXPECT_FALSE(Get<TutorialService>()->IsTutorialCompleted(TutorialKey::AbilityTutorial));
}

// At home the parts become a perk of the road and a better locomotive.
TEST_F(TutorialsTest, TheFirstPartsAreSpentOnTheRoadAndInTheWorkshop) {
  LeaveOnly({TutorialKey::TrainRoadTutorial, TutorialKey::UpgradeTutorial});
  Get<CurrencyService>()->Add(CurrencyKeys::trainParts, 55);  // enough for each of them once
  GiveUp();

  AwaitTutorial(TutorialKey::TrainRoadTutorial);
  // The scene is loaded again in the middle of the lesson, which has to find its target among the
  // new objects.
  EXPECT_TRUE(test.Await(Get<LoadingService>()->SwitchScene("MetaScene")));
  AwaitContext(EGameContext::META);
  test.Seconds(3);
  EXPECT_EQ(Running(), TutorialKey::TrainRoadTutorial) << "The station was made anew, and its lesson goes on.";
  // The popup is only queued here, and its answer is awaited after the tap. Waiting for it at once
  // would never end, as nobody would press the button.
  const auto letter = EnqueueTextPopupAsync(
      Get<UIService>(), TextPopupBuilder().Message("A letter.").Button(GameButtonBuilder().Text("Read")));
  test.Seconds(1);
  Tap("Left");
  EXPECT_EQ(test.Await(letter), ETextPopupResult::LeftButton) << "Lessons make room for popups.";
  test.Seconds(2.5);
  TakePicture("tutorial_trainRoadTutorial2");
  TapTarget("train_road_upgrade_button_0");
  EXPECT_TRUE(Get<TutorialService>()->IsTutorialCompleted(TutorialKey::TrainRoadTutorial));
  test.Seconds(3);
  EXPECT_EQ(Running(), "") << "The road has more to offer than the workshop.";

  while (Get<TrainRoadService>()->GetCurrentProgress() < 75) Get<TrainRoadService>()->ApplyNextUpgrade();
  // The loop above has brought the road to 75 at least. Only now does the workshop's lesson begin,
  // which the check before it found silent.
  AwaitTutorial(TutorialKey::UpgradeTutorial);
  Tap("Workshop");
  test.Seconds(1.5);
  TakePicture("tutorial_upgradeTutorial2");
  TapTarget("equipment_slot_locomotive");
  test.Seconds(2.5);
  TakePicture("tutorial_upgradeTutorial3");
  // Noted before the purchase, so that the check at the end proves that the upgrade was paid for.
  const int parts = Get<CurrencyService>()->Get(CurrencyKeys::trainParts);
  Get<BackButtonService>()->Handle();  // the lesson keeps the key from the popup
  test.Seconds(0.5);
  EXPECT_FALSE(Shows("Tap anywhere to close")) << "The lesson keeps such touches away.";
  TapTarget("equipment_upgrade_button");
  test.Seconds(1);
  EXPECT_TRUE(Shows("Tap anywhere to close"));
  EXPECT_LT(Get<CurrencyService>()->Get(CurrencyKeys::trainParts), parts);
  EXPECT_TRUE(Get<TutorialService>()->IsTutorialCompleted(TutorialKey::UpgradeTutorial));
}

// Two steps are bought, and the third is too dear.
TEST_F(TutorialsTest, SpentPartsLeadToTheNextRun) {
  LeaveOnly({TutorialKey::TrainRoadTutorial, TutorialKey::DepartTutorial});
  // The first step costs 20, which leaves 30 of the 50. That pays for the second step, so the
  // lesson about departing has to wait until it is bought too.
  Get<CurrencyService>()->Add(CurrencyKeys::trainParts, 50);
  GiveUp();
  AwaitTutorial(TutorialKey::TrainRoadTutorial);
  Tap("Road");
  test.Seconds(2);
  TapTarget("train_road_upgrade_button_0");
  test.Seconds(3);
  EXPECT_EQ(Running(), "") << "The next step can be paid.";
  Tap("Buy");
  AwaitTutorial(TutorialKey::DepartTutorial);
  Tap("Station");
  EXPECT_TRUE(Get<TutorialService>()->IsTutorialCompleted(TutorialKey::DepartTutorial));
  test.Seconds(1);
  Tap("Depart");
  AwaitContext(EGameContext::GAMEPLAY);
}

// He has been in the workshop before, and is at the station when his parts buy nothing more.
TEST_F(TutorialsTest, WhoHasFoundTheWaysByHimselfIsTaughtNone) {
  LeaveOnly({TutorialKey::UpgradeTutorial, TutorialKey::DepartTutorial});
  while (Get<TrainRoadService>()->GetCurrentProgress() < 75) Get<TrainRoadService>()->ApplyNextUpgrade();
  Get<CurrencyService>()->Add(CurrencyKeys::trainParts, 40);
  // This purchase is what makes the workshop's lesson needless. If it failed, the silence checked
  // below would prove nothing, hence the fatal assertion.
  ASSERT_TRUE(Get<EquipmentService>()->GetSlot("locomotive")->Item()->TryUpgrade());
  GiveUp();
  AwaitContext(EGameContext::META);
  // Looked at after every step, because a lesson that comes and goes again would escape a single
  // check at the end.
  for (int i = 0; i < 200; ++i) {
    test.Frames();
    ASSERT_FALSE(Shows("Off to the station!"));
  }
  EXPECT_EQ(Running(), "");
  Tap("Depart");
  AwaitContext(EGameContext::GAMEPLAY);
}

// Such as for a locomotive that can't get any better.
TEST_F(TutorialsTest, AButtonThatIsMissingInAPopupBlocksNobodyForLong) {
  LeaveOnly({TutorialKey::UpgradeTutorial});
  GiveUp();
  AwaitContext(EGameContext::META);
  test.Seconds(2);
  // Started by hand, so that it runs whatever its requirements say.
  Get<TutorialService>()->StartTutorial(TutorialKey::UpgradeTutorial);
  test.Seconds(0.5);
  TapTarget("navigation_workshop");
  test.Seconds(1.5);
  TapTarget("equipment_slot_locomotive");
  test.Seconds(1);
  // The lesson now points at a button that is hidden. Six seconds later it must have let go by
  // itself.
  PointerStepSharedDataSO::Instance().TryGetTutorialTag("equipment_upgrade_button")->Owner().SetActive(false);
  test.Seconds(6);
  EXPECT_EQ(Running(), "");
}

// Covers both sides of the camera's step: a tap and time spent out of focus must not end it, a
// drag must.
TEST_F(TutorialsTest, ADragTurnsTheCameraAndEndsTheStepThatAsksForIt) {
  LeaveOnly({TutorialKey::AbilityTutorial, TutorialKey::CameraTutorial});
  Get<CurrencyService>()->Add(CurrencyKeys::trainParts, 1);
  AwaitContext(EGameContext::GAMEPLAY);
  test.Seconds(1);
  // Whistling before the lesson has begun completes it, which clears the way for the one about the
  // camera.
  Tap("AbilityButton");
  EXPECT_TRUE(Get<TutorialService>()->IsTutorialCompleted(TutorialKey::AbilityTutorial)) << "He needs no lesson.";
  AwaitTutorial(TutorialKey::CameraTutorial);
  TapAt({540, 900});
  // The 15 seconds pass without focus, and must not count as time in which the player could read.
  test.app.SetFocus(false);
  test.Seconds(15);
  test.app.SetFocus(true);
  EXPECT_EQ(Running(), TutorialKey::CameraTutorial) << "he had no time to read it";
  const auto direction = [] { return Camera::Main()->Transform().EulerAngles().y; };
  const float before = direction();
  Input::Current().PressPointer(0, {300, 900});
  // The finger goes from 300 to 775 in 20 moves of 25, one per frame, and is released at 800. A
  // single jump wouldn't be a drag as a player makes it.
  for (float x = 300; x < 800; x += 25) {
    test.Frames();
    Input::Current().MovePointer(0, {x, 900});
  }
  Input::Current().ReleasePointer(0, {800, 900});
  test.Seconds(0.2);
  EXPECT_EQ(Running(), "");
  EXPECT_GT(std::abs(direction() - before), 5);
}

// With only a start and a station the run is over soon, so a test can win it instead of giving up.
class ShortRunTutorialsTest : public TutorialsTest {
 protected:
  ShortRunTutorialsTest() : TutorialsTest({"tiles/Start", "tiles/Station"}) {}
};

// It comes after the greeting, in the station that opens then, and keeps nobody from the shops. A new day waits for it.
TEST_F(ShortRunTutorialsTest, ANewChapterIsExplained) {
  LeaveOnly({TutorialKey::ChapterCompleteTutorial});
  Get<StagesService>()->SetCurrentChapter(1);
  Get<StagesService>()->SetCurrentStage(1);
  // The train has to reach the station. Otherwise the Home button that GoHome waits for could be
  // that of a defeat.
  Train()->SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
  GoHome();
  AwaitContext(EGameContext::META);
  test.Seconds(3);
  // The greeting is still open, and the lesson must not speak over it.
  EXPECT_EQ(Running(), "");
  Tap("Continue");
  Device::Current().screen.SetSize(1080, 2400);
  AwaitTutorial(TutorialKey::ChapterCompleteTutorial);
  Device::Current().screen.SetSize(1920, 1080);  // windows change while she speaks
  const auto missions = Get<MissionsService>();
  // A completed mission and a clock moved on by 24 * 3600 = 86400 seconds give the game news to
  // tell, yet no popup may open while the lesson lasts. The cast is unchecked, so the app has to
  // run on a SteppedClock.
  missions->ForceComplete(missions->GetActiveMissions().front()->Id());
  static_cast<SteppedClock&>(test.app.Clock()).Advance(24 * 3600);
  test.Seconds(3);
  EXPECT_EQ(Get<UIService>()->GetPopupCount(), 0);
  EXPECT_TRUE(Shows("Coo. New chapter, new wagons. Gear and road stay yours."));
  Tap("Taps");
  EXPECT_TRUE(Get<TutorialService>()->IsTutorialCompleted(TutorialKey::ChapterCompleteTutorial));
}

// Killed at once after a deed, the game begins anew with what the disk has.
struct KilledGame : TutorialsTest {
  using PlayedGame::AwaitElement, PlayedGame::folder;
  // Needed because the base class leaves it abstract. It lets a test create this game as an
  // ordinary object, as often as it likes.
  void TestBody() override {}
  static int Parts() { return Get<CurrencyService>()->Get(CurrencyKeys::trainParts); }
  static int WayOnRoad() { return Get<TrainRoadService>()->GetCurrentProgress(); }
  static bool IsDone() { return Get<TutorialService>()->IsTutorialCompleted(TutorialKey::TrainRoadTutorial); }

  // Answers how many parts there were before the lesson.
  int LearnToSpend(bool toTheEnd) {
    // Called by hand, since the test framework does this only for fixtures it runs itself.
    SetUp();
    LeaveOnly({TutorialKey::TrainRoadTutorial});
    Get<CurrencyService>()->Add(CurrencyKeys::trainParts, 60);
    GiveUp();
    AwaitTutorial(TutorialKey::TrainRoadTutorial);
    Tap("Road");
    test.Seconds(2);
    // Read before the purchase in either case, so the caller can work out what must be left.
    const int parts = Parts();
    if (toTheEnd) TapTarget("train_road_upgrade_button_0");
    return parts;
  }
};

TEST(KilledTutorialsTest, PartsAreSpentOnceAndALessonBeginsAgainAtItsCheckpoint) {
  // Outlives both games of a round, as it carries the files from the first to the second.
  const TestFolder killed;
  for (const bool hasPaid : {false, true}) {
    SCOPED_TRACE(hasPaid);
    int parts = 0;
    {
      KilledGame game;
      parts = game.LearnToSpend(hasPaid);
      // Copied while the game still lives, so nothing that it writes when it ends gets into the
      // copy. The block then destroys it before the next one is made.
      CopyAsKilled(game.folder, killed);
    }
    KilledGame game;
    std::filesystem::copy(killed, game.folder, std::filesystem::copy_options::recursive);
    // The files have to be in place before this. SetUp won't do here, as it waits for the Pause
    // button of a run, and this player begins at home.
    Start();
    game.AwaitElement("Workshop");
    // Unpaid, the parts are all there, the road is at 0 and the lesson comes again. Paid, 20 parts
    // are gone, the road is at 20 and the lesson is done. A mixture would mean that a part of the
    // deed was lost.
    EXPECT_EQ(KilledGame::Parts(), hasPaid ? parts - 20 : parts);
    EXPECT_EQ(KilledGame::WayOnRoad(), hasPaid ? 20 : 0);
    EXPECT_EQ(KilledGame::IsDone(), hasPaid);
    if (!hasPaid) game.AwaitTutorial(TutorialKey::TrainRoadTutorial);
  }
}

}  // namespace
}  // namespace vantor
