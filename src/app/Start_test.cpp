/*
 * Plays the start of the game on the project's own content: the straight way, hanging and failing
 * services, restarts at awkward moments, consent and damaged data. The fixture mounts the content
 * and registers one more service, Guard, which can hang, counts its starts and records analytics
 * events. Tests prepare the settings, call Start() and then advance frames with SecondsUntil(),
 * which looks at the screen or the scenes and also measures how long something took. Guard::hangs
 * is shared by all instances and is read when the service starts, so it has to be set before the
 * start it is meant for.
 */
#include "app/Start.h"

#include <gtest/gtest.h>

#include "analytics/consent/GdprPopupBehaviour.h"
#include "analytics/consent/GdprRemoteConfig.h"
#include "app/road/GameLoadingConfig.h"
#include "core/services/GetService.h"
#include "devtools/snapshots/PlayerSnapshotLoader.h"
#include "engine/base/Testing.h"
#include "engine/base/TimeScaleHold.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/input/Input.h"
#include "engine/input/ScreenReader.h"
#include "engine/system/Application.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/scenes/ScenesCommands.h"
#include "framework/scenes/ScenesService.h"
#include "framework/startup/ServicesInitializer.h"
#include "framework/startup/ServicesInitializerSettings.h"
#include "framework/storage/FileStorage.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "ui/loading/ALoadingScreenView.h"
#include "ui/views/UIRoot.h"

namespace vantor {
namespace {

using namespace engine;
using Names = std::vector<std::string>;

// Starts as the test wants, and hears what the others tell analytics.
class Guard : public Shared, public IService {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Guard>("Test.Guard").Base<IService>(); }
  static Ref<Guard> Instance() { return ServicesManager::Instance().GetService<Guard>(true); }
  // Listening begins in the constructor and not in AsyncInit(), so a start that hangs doesn't keep
  // events from being recorded.
  Guard() {
    ServicesManager::Instance().GetService<AnalyticsService>(true)->OnEvent.Add(
        [this](const Ptr<UserEvent>& event) { events.push_back(event->Key()); });
  }
  Task<ServiceInitializationResponse> AsyncInit() override {
    // Counted before the wait, so a start that hangs counts as well.
    ++starts;
    // The flag is looked at once per start. Clearing it later doesn't wake a start that already
    // waits here; completing end does.
    if (hangs) co_await end.GetTask();
    co_return ServiceInitializationResponse::Success;
  }
  void ResetService() override {}

  static inline bool hangs;
  TaskCompletionSource<> end;
  int starts = 0;
  Names events;
};

// The game as players get it, with one service more.
class StartTest : public testing::Test {
 protected:
  StartTest() {
    // The flag is static and outlives a test, so one that left it true would make the next start
    // hang.
    Guard::hangs = false;
    RemoteSettingsHandler::SetConfig({.consentTestFlow = 1});
    TypeRegistry::Current().Add<Guard>();
    Content::Current().Mount(Content::ProjectFolder());
    SceneWorld::Current().SetSource(New<ContentScenes>());
    settings = ServicesInitializerSettings::Instance();
    settings->registeredServices.push_back("Test.Guard");
  }
  static void ChooseScenesController(int type) {
    const auto scenes = Content::Current().Load<ScenesServiceSettings>("ZelkorServices/Core/ScenesService");
    // Changes the loaded settings object itself, so a later attempt to start finds the new type
    // without anything being mounted again.
    RecordFromJson(TypeInfoOf<ScenesServiceSettings>(), scenes.Get(),
                   "{\"_scenesControllerType\": " + std::to_string(type) + "}");
  }

  static bool Shows(std::string_view text) { return ScreenReader::Current().showsText(text); }
  static bool HasElement(std::string_view name) { return ScreenReader::Current().findElement(name).has_value(); }
  void Tap(std::string_view element) {
    const Vector2 point = ScreenReader::Current().findElement(element).value();
    // A frame passes between pressing and releasing, so that the game sees the finger down before
    // it goes up.
    Input::Current().PressPointer(0, point);
    test.Frames();
    Input::Current().ReleasePointer(0, point);
    test.Frames();
  }
  // Answers after how many seconds it was so.
  double SecondsUntil(const std::function<bool()>& condition) {
    // Goes by the clock's real time, so it also ends while the game's time is paused. After 60
    // seconds it gives up without failing, which is why tests check the condition again where it
    // matters. A condition that already holds gives 0.
    const double begin = test.app.Clock().RealTime();
    while (!condition() && test.app.Clock().RealTime() < begin + 60) test.Frames();
    return test.app.Clock().RealTime() - begin;
  }
  static bool IsInFirstScene() {
    const SceneWorld& world = SceneWorld::Current();
    const std::string& scene = world.Active()->Name();  // the first time players are in a run at once
    return (scene == "GameplayScene" || scene == "MetaScene") && !world.FindFirst<ALoadingScreenView>(true);
  }
  Names Errors() const {
    Names errors;
    for (const LogEntry& entry : test.log) {
      // Warnings count as errors here too, since everything but a plain entry is collected.
      if (entry.kind != LogKind::Log) errors.push_back(entry.text);
    }
    return errors;
  }

  TestApp test;
  Ptr<ServicesInitializerSettings> settings;
};

TEST_F(StartTest, GoesFromTheLoadingScreenToTheFirstScene) {
  Start();
  // The measurement below starts when this text appears and not with Start(), so what comes before
  // doesn't count towards the 1.3 seconds.
  SecondsUntil([] { return Shows("Loading services..."); });
  // It's seen long enough, however fast the start is.
  EXPECT_NEAR(SecondsUntil(IsInFirstScene), 1.3, 0.1);
  EXPECT_EQ(SceneWorld::Current().Scenes().size(), 2u);
  const Names road = {"services_initialized", "after_services_initialized", "scene_loaded", "loading_complete"};
  Names events = Guard::Instance()->events;
  // Drops the events of others from the copy and keeps order and repetitions, so a step that is
  // missing, doubled or out of turn fails the comparison.
  std::erase_if(events, [&](const std::string& event) { return std::ranges::find(road, event) == road.end(); });
  EXPECT_EQ(events, road);
  EXPECT_EQ(Errors(), Names());
}

TEST_F(StartTest, OffersTheSupportWhenAServiceHangs) {
  Guard::hangs = true;
  // Puts the timeout far behind the 7 seconds after which support is offered, so the service is
  // still pending then and has not failed.
  settings->serviceInitTimeout = 60;
  Start();
  SecondsUntil([] { return Shows("Loading services..."); });
  EXPECT_NEAR(SecondsUntil([] { return HasElement("SlowSupport"); }), 7, 0.05);
  Tap("SlowSupport");
  const Names& links = Application::Current().OpenedLinks();
  ASSERT_EQ(links.size(), 1u);
  EXPECT_EQ(links[0].find("mailto:"), 0u);
  // Decoded, this reads "Pending services : ", a line break and Test.Guard: the mail names the
  // service that hangs.
  EXPECT_NE(links[0].find("Pending%20services%20%3A%20%0ATest.Guard%0A"), std::string::npos) << links[0];

  // Lets the waiting AsyncInit() go on, after which the start has to finish as usual and take the
  // button away.
  Guard::Instance()->end.SetResult();
  SecondsUntil([] { return Shows("Loading complete!"); });
  EXPECT_FALSE(HasElement("SlowSupport"));
  SecondsUntil(IsInFirstScene);
  EXPECT_EQ(Errors(), Names());
}

// Whether the services fail as a whole, or one of them is missing on the road.
class FailedStartTest : public StartTest, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(, FailedStartTest, testing::Bool());

TEST_P(FailedStartTest, CanBeTriedAgain) {
  settings->failIfOneServiceFails = GetParam();
  ChooseScenesController(7);  // which there isn't
  Start();
  // The first retry still finds type 7 and fails again. Before the second one the type becomes 0,
  // so that attempt reaches the first scene, which makes two retries in all.
  for (const bool isLast : {false, true}) {
    SecondsUntil([] { return HasElement("Retry"); });
    EXPECT_TRUE(Shows("Failed loading services !"));
    if (isLast) ChooseScenesController(0);
    Tap("Retry");
    EXPECT_FALSE(HasElement("Retry"));
    // The button goes at once, and the outcome may not appear sooner than about half a second
    // later, so that players notice that something was tried.
    EXPECT_GE(SecondsUntil([] { return HasElement("Retry") || IsInFirstScene(); }), 0.45);
  }
  EXPECT_TRUE(IsInFirstScene());
  EXPECT_EQ(ServicesInitializer::Instance()->Stats().RetryCount(), 2);
  EXPECT_EQ(Guard::Instance()->starts, 1);  // it had succeeded
  EXPECT_FALSE(test.Logged("absent reference"));
}

TEST_F(StartTest, DoesNotBeginAGameThatCanNotGoOn) {
  std::erase(settings->registeredServices, "Game.Core.Loading.LoadingService");
  Start();
  SecondsUntil([] { return HasElement("Retry"); });
  // Checked again because SecondsUntil() also returns when its time is up.
  EXPECT_TRUE(HasElement("Retry"));
  EXPECT_TRUE(test.Logged("The game can't begin without Game.Core.Loading.LoadingService"));
  EXPECT_FALSE(test.Logged("absent reference"));
}

TEST_F(StartTest, BeginsAnewAsOftenAsWanted) {
  Start();
  SecondsUntil(IsInFirstScene);
  EXPECT_EQ(SceneWorld::Current().Active()->Name(), "GameplayScene");
  // Counts from 2 because the first start is done. Guard's own counter has to agree, as the same
  // count goes on through restarts.
  for (int starts = 2; starts <= 3; ++starts) {
    const auto inventory = GetService<PlayerInventoryService>();
    EXPECT_EQ(inventory->GetQuantity(ResourceKeys::firstTimeOpening), 1);
    // The quantity is 1 after the first start, so the second one leads to MetaScene. Set to 0
    // before the third, it sends the player into GameplayScene again.
    if (starts == 3) inventory->SetQuantity(ResourceKeys::firstTimeOpening, 0);  // another player's data
    ScenesCommands::RestartGame();
    SecondsUntil([] { return Shows("Loading services..."); });
    SecondsUntil(IsInFirstScene);
    EXPECT_EQ(SceneWorld::Current().Active()->Name(), starts == 3 ? "GameplayScene" : "MetaScene");
    EXPECT_EQ(Guard::Instance()->starts, starts);
    // Nothing of the earlier start may be left beside the new one, neither a scene nor a second
    // root or initializer.
    EXPECT_EQ(SceneWorld::Current().Scenes().size(), 2u);
    EXPECT_EQ(SceneWorld::Current().FindAll<UIRoot>().size(), 1u);
    EXPECT_EQ(SceneWorld::Current().FindAll<ServicesInitializer>().size(), 1u);
  }
  EXPECT_EQ(Errors(), Names());
}

TEST_F(StartTest, BeginsAnewWithAnotherPlayersData) {
  Start();
  SecondsUntil(IsInFirstScene);
  // Answers the new amount, so a change of 0 just reads it.
  const auto coal = [](int change) { return GetService<PlayerInventoryService>()->AddQuantity("coal", change); };
  coal(7);
  const auto loader = New<PlayerSnapshotLoader>();
  const std::string snapshot = loader->PrintPlayerSnapshot();
  // The snapshot holds 7 and the player now has 5, so the 7 at the end can only come from the
  // snapshot.
  coal(-2);
  // The restart has to get through although the game's time stands still.
  const TimeScaleHold pause(0);
  loader->LoadPlayerSnapshot(snapshot);
  SecondsUntil([] { return Shows("Loading services..."); });
  SecondsUntil(IsInFirstScene);
  EXPECT_EQ(coal(0), 7);
}

TEST_F(StartTest, BeginsAnewWhileItIsUnderWay) {
  Guard::hangs = true;
  Start();
  SecondsUntil([] { return HasElement("SlowSupport"); });
  // Cleared before the restart, so the new start gets through while the old one is still waiting
  // for end, which is never completed here.
  Guard::hangs = false;
  ScenesCommands::RestartGame();
  SecondsUntil(IsInFirstScene);
  EXPECT_TRUE(IsInFirstScene());
  EXPECT_EQ(SceneWorld::Current().Scenes().size(), 2u);
  EXPECT_EQ(Errors(), Names());
}

TEST_F(StartTest, BeginsAnewAtAnyMomentOfAStart) {
  Start();
  SecondsUntil(IsInFirstScene);
  // Every restart meets the one before it a frame later, after 1, 2 and so on up to 23 frames. The
  // last one gets 24 frames and then runs to its end.
  for (int frames = 1; frames < 25; ++frames) {
    ScenesCommands::RestartGame();
    test.Frames(frames);
  }
  SecondsUntil(IsInFirstScene);
  EXPECT_EQ(SceneWorld::Current().Scenes().size(), 2u);
  Names errors = Errors();
  std::erase_if(errors, [](const std::string& error) {  // a start that has just begun has neither
    return error.find("during services reset") != error.npos || error.find("non loaded category") != error.npos;
  });
  EXPECT_EQ(errors, Names());
}

TEST_F(StartTest, AsksForConsentUntilItIsAnswered) {
  // Replaces the fixture's setting, with which no question is asked.
  RemoteSettingsHandler::SetConfig({});
  Start();
  const auto questions = [] { return SceneWorld::Current().FindAll<GdprPopupBehaviour>().size(); };
  for (int starts = 1; starts <= 3; ++starts) {
    SecondsUntil([&] { return questions() > 0; });
    // Gives a second popup time to appear, since a restart with the question still open must not
    // leave two of them.
    test.Seconds(1);
    ASSERT_EQ(questions(), 1u) << starts;
    // The third round doesn't restart, so its popup is still there to be answered.
    if (starts < 3) ScenesCommands::RestartGame();
  }
  SceneWorld::Current().FindFirst<FirstPage>(true)->AcceptAll();
  for (const bool isLast : {false, true}) {
    SecondsUntil(IsInFirstScene);
    EXPECT_TRUE(IsInFirstScene());
    EXPECT_EQ(questions(), 0u);
    if (!isLast) ScenesCommands::RestartGame();
    // Right after the request the old scene may still be the active one. These frames let the
    // restart begin, or the next wait could end at once.
    test.Frames(3);
  }
}

TEST_F(StartTest, OutlivesDamagedEventsOfTheLastRun) {
  // Not one of the three entries is a proper event: a number, a null and an object whose key is a
  // number. They are stored before Start(), which has to report the damage and go on.
  FileStorage::SetStringStatic("AnalyticsCenter.PendingUserEvents", R"({"value": [17, null, {"key": 3}]})");
  Start();
  SecondsUntil(IsInFirstScene);
  EXPECT_TRUE(IsInFirstScene());
  EXPECT_TRUE(test.Logged("PendingUserEvents is damaged"));
}

}  // namespace
}  // namespace vantor
