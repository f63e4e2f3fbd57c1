// Runs that end, and what the player does then. The pictures are saved where tests keep theirs, as endgame_*.png.
#include "app/Testing.h"
#include "configuration/game/GameConfigService.h"
#include "engine/interface/CanvasGroup.h"
#include "entities/simulation/RunEvents.h"
#include "entities/simulation/SimulationService.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/CurrencyService.h"
#include "screens/endgame/EndGamePage.h"
#include "ui/context/GameContextService.h"
#include "ui/sound/MusicPlayer.h"
#include "ui/views/UIService.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

// A player's first run, through a stage that is over soon: the only one of its chapter.
class EndGameTest : public PlayedGame {
 protected:
  // Runs before each test and leaves it in the middle of a run. The stages and the countdown have
  // to be changed before Start(). The game's own ads are kept when the test's ads replace them, so
  // a test can put them back.
  EndGameTest() {
    auto& stages = config->level_design.stages;
    stages[0].stagePools = stages[1].stagePools = {"tiles/Start", "tiles/Station"};
    config->combat.common.respawnCountdownSeconds = 3;
    Start();
    AwaitRun();
    gamesOwn = IRewardedAds::Current();
    IRewardedAds::Use(ads);
  }

  void AwaitText(const char* text) {
    Await([&] { return Shows(text); }, text);
  }
  // Hides the fixture's own Tap and waits until the element is there and has come to rest. Tests
  // that need to tap at once, for instance while something fades, call PlayedGame::Tap instead.
  void Tap(const char* element) {
    AwaitElement(element);
    test.Seconds(0.9);
    PlayedGame::Tap(element);  // at rest, with no loading screen on its way
  }
  void TakePicture(const std::string& name) { PlayedGame::TakePicture("endgame_" + name); }

  // Whoever can pay for a step of the road sees that first.
  void Depart() {
    Tap("Station");
    test.Seconds(1);
    Tap("Depart");
    AwaitRun();
  }
  void AwaitRun() {
    // The button alone isn't enough: the context has to have changed too, or the run hasn't begun.
    Await([] { return HasElement("Pause") && Get<GameContextService>()->GetContext() == EGameContext::GAMEPLAY; },
          "the run");
  }
  // Needs a train on the line, since Train() is null once it has been lost.
  static void LoseTrain() { Train()->SetParameter(P::CURRENT_HEALTH, 0); }
  static void PickParts(float count) {
    Get<GameplayService>()->GameplayRewardController().PickTrainParts(count, IngameRewardSource::Enemy);
  }
  static int Parts() { return Get<CurrencyService>()->Get(CurrencyKeys::trainParts); }
  static std::string Music() { return Get<AudioService>()->Music()->PlayingClipId(); }
  static bool IsPaused() { return Get<SimulationService>()->IsPaused(); }

  const Ptr<TestAds> ads = New<TestAds>();
  Ptr<IRewardedAds> gamesOwn;
};

TEST_F(EndGameTest, AVictoryPaysTwiceForAnAdAndLeadsToTheNextChapter) {
  EXPECT_EQ(Music(), "JourneyMusic");
  Train()->SetParameter(P::INDESTRUCTIBLE, 1);
  // Between the arrival and the victory page the context is NONE. Parts picked up in that gap
  // still have to be paid, so the amount is noted first and 17 more must show up in the total.
  Await([] { return Get<GameContextService>()->GetContext() == EGameContext::NONE; }, "the arrival");
  const int paid = Parts();
  PickParts(17);  // as from a boss who was still alive
  AwaitText("All delivered!");
  EXPECT_TRUE(IsPaused());
  EXPECT_EQ(Get<GameContextService>()->GetContext(), EGameContext::VICTORY);
  test.Seconds(1.5);
  EXPECT_EQ(Music(), "Delivered");
  TakePicture("victory");
  Await([] { return Music() == "MenuMusic"; }, "the station's music");
  const int earned = Parts();
  EXPECT_EQ(earned, paid + 17);
  EXPECT_TRUE(Shows(std::to_string(earned)));

  Tap("Double");
  PlayedGame::Tap("Home");  // before the ad covers the screen
  // The tap on Home came after the ad was asked for and must not leave the page. Nothing is paid
  // until the ad reports its result.
  test.Seconds(2);
  EXPECT_EQ(Parts(), earned);
  ads->ad->SetResult(AD_STATUS::SUCCEEDED);
  test.Seconds(1.5);
  EXPECT_EQ(Parts(), 2 * earned);
  EXPECT_TRUE(Shows(std::to_string(2 * earned)));
  EXPECT_FALSE(HasElement("Double"));
  EXPECT_NEAR(ScreenReader::Current().findElement("Home").value().x, 540, 1) << "in the middle, now that it is alone";
  TakePicture("doubled");

  Tap("Home");
  AwaitText("A new chapter");
  test.Seconds(1.5);
  EXPECT_EQ(Music(), "MenuMusic");
  TakePicture("chapter");
  EXPECT_TRUE(Shows("30")) << "The old chapter gives 20 stamps and the new one 10.";
  // Read while the popup is still open, as the 30 stamps are only added after Continue.
  const int stamps = Get<CurrencyService>()->Get(CurrencyKeys::gems);
  Tap("Continue");
  test.Seconds(3);  // the station is made anew
  EXPECT_EQ(Get<CurrencyService>()->Get(CurrencyKeys::gems), stamps + 30);
  Depart();
  EXPECT_EQ(Get<StagesService>()->GetCurrentStage(EStageVisibility::Shown).chapterIndex, 1);

  // The next stage is in the same one.
  Train()->SetParameter(P::INDESTRUCTIBLE, 1);
  AwaitText("Delivered!");
  Tap("Home");
  AwaitElement("Play");
  test.Seconds(2);
  EXPECT_FALSE(Shows("A new chapter"));
}

TEST_F(EndGameTest, EvenATrainUnderFullSteamRollsOutUntilThePageComes) {
  Train()->SetParameter(P::INDESTRUCTIBLE, 1);
  // The maximum is raised first, so that the current speed can stay at 10.4.
  for (const auto& speed : {P::MAX_SPEED, P::CURRENT_SPEED}) Train()->SetParameter(speed, 10.4f);
  float last = 0;
  Await(
      [&] {
        // Keeps the last speed before the simulation is paused. If the train braked on its way to
        // the page, this would fall below 10.
        if (!IsPaused()) last = Train()->GetParameterValue(P::CURRENT_SPEED);
        return Get<GameContextService>()->GetContext() == EGameContext::VICTORY;
      },
      "the page");
  EXPECT_GT(last, 10);
}

// With the shop and the workshop open, where he can spend what he has earned.
TEST_F(EndGameTest, WhoHasDeliveredEverythingIsThankedAndBeginsTheLastChapterAnew) {
  const auto stages = Get<StagesService>();
  // Only the progress is moved to the last chapter; the run itself goes on through the short stage
  // it began with. Its arrival then counts as the end of the last chapter.
  stages->SetCurrentChapter(stages->ChaptersCount() - 1);
  stages->SetCurrentStage(2);
  stages->MarkActualStageAsShown();
  Train()->SetParameter(P::INDESTRUCTIBLE, 1);
  AwaitText("All around the world!");
  TakePicture("finale");
  const int stamps = Get<CurrencyService>()->Get(CurrencyKeys::gems);
  EXPECT_GE(stamps, 250) << "they are his before he unpacks them";
  Tap("Home");
  AwaitText("Every last letter!");
  test.Seconds(1.5);
  EXPECT_FALSE(Shows("A new chapter"));
  TakePicture("thanks");
  Tap("Continue");
  Await(
      [] {
        // Checked each time the condition is asked, so even a short gap between the thanks and the
        // present makes the test fail.
        EXPECT_GT(Get<UIService>()->GetPopupCount(), 0) << "the station is seen between them";
        return Shows("Tap to open");
      },
      "the present");
  while (Get<UIService>()->GetPopupCount() > 0) Touch({540, 900});
  // The stamps were added before the present was shown, so opening it must not pay them a second
  // time.
  EXPECT_EQ(Get<CurrencyService>()->Get(CurrencyKeys::gems), stamps);
  const StageInfo stage = stages->GetCurrentStage(EStageVisibility::Actual);
  // There is no further chapter, so the last one begins again at its first stage, with index 0.
  EXPECT_EQ(stage.chapterIndex, stages->ChaptersCount() - 1);
  EXPECT_EQ(stage.index, 0);
  test.Seconds(1);
  EXPECT_TRUE(HasElement("Workshop"));
  TakePicture("anew");
}

TEST_F(EndGameTest, ALostTrainComesBackOnceForAnAd) {
  test.Seconds(2);
  PickParts(30);
  LoseTrain();
  AwaitText("Off the rails!");
  EXPECT_TRUE(IsPaused());
  test.Seconds(0.8);
  TakePicture("revive");
  Tap("SpareTrain");
  PlayedGame::Tap("Home");  // before the ad covers the screen
  // Longer than the countdown of 3 seconds, which would have ended in defeat had it gone on behind
  // the ad.
  test.Seconds(5);          // the countdown has stopped
  ads->ad->SetResult(AD_STATUS::SUCCEEDED);
  while (HasElement("SpareTrain")) PlayedGame::Tap("Home");  // the offer fades, and can't be declined any more
  Await([] { return HasElement("Pause") && !IsPaused(); }, "the run");
  ASSERT_NE(Train(), nullptr);

  test.Seconds(1);
  EXPECT_FALSE(Shows("Full Whistle")) << "Its trick is no news.";
  LoseTrain();
  // A second loss leads straight to the defeat, as the spare train is offered once in a run.
  AwaitText("Returned to sender.");
  test.Seconds(1.5);
  EXPECT_EQ(Music(), "Returned");
  TakePicture("defeat");
  EXPECT_EQ(Get<GameContextService>()->GetContext(), EGameContext::DEFEAT);
  EXPECT_NEAR(Parts(), 30, 2);  // the spare train's whistle may burst somebody who drops one
  EXPECT_TRUE(Shows(std::to_string(Parts())));
  Tap("Home");
  Depart();
}

TEST_F(EndGameTest, AnAdOfTheGameSavesATrainAndAnotherOneDoublesItsPay) {
  // Brings back the game's own ads, so they have to be watched with SeeAd() and no result can be
  // set by hand.
  IRewardedAds::Use(gamesOwn);
  LoseTrain();
  AwaitText("Off the rails!");
  Tap("SpareTrain");
  test.Seconds(1);
  TakePicture("ad");
  SeeAd();
  Await([] { return Train() != nullptr && !IsPaused(); }, "the run");
  // Gives the pay a sum whose doubling can be seen.
  PickParts(30);
  Train()->SetParameter(P::INDESTRUCTIBLE, 1);
  AwaitText("All delivered!");
  test.Seconds(1.5);
  const int earned = Parts();
  Tap("Double");
  SeeAd();
  test.Seconds(1.5);
  EXPECT_EQ(Parts(), 2 * earned);
  EXPECT_FALSE(HasElement("Double"));
}

TEST_F(EndGameTest, WhoGivesUpWhenTheTrainIsLostCanStillGoOn) {
  LoseTrain();
  // The train is gone but the offer isn't there yet. A quit that comes in this gap must not take
  // the offer away.
  Await([] { return Train() == nullptr; }, "the end");
  Get<EventDispatcherService>()->Raise<GameQuit>();
  AwaitText("Off the rails!");
  Tap("SpareTrain");
  ads->ad->SetResult(AD_STATUS::SUCCEEDED);
  Await([] { return Train() != nullptr && !IsPaused(); }, "the run");
}

TEST_F(EndGameTest, TheOfferWaitsWhileNobodySeesIt) {
  LoseTrain();
  // Each wait of 8 seconds is longer than the countdown, once behind the pause popup and once
  // without focus. The offer is in view for only about 0.5 + 0.5 + 1 = 2 seconds, so it must still
  // be there. PlayedGame::Tap is used because the other one would wait longer.
  test.Seconds(0.5);
  PlayedGame::Tap("Pause");
  test.Seconds(8);
  PlayedGame::Tap("Resume");
  test.Seconds(0.5);
  test.app.SetFocus(false);
  test.Seconds(8);
  test.app.SetFocus(true);
  test.Seconds(1);
  EXPECT_TRUE(Shows("Off the rails!"));
}

// Scenes that can't be had for a while, as on a device that is full.
class FailingScenes : public SceneSource {
 public:
  // Wraps the source the game already has and passes everything on to it, except for loading while
  // fails is set.
  explicit FailingScenes(Ptr<SceneSource> own) : _own(std::move(own)) {}
  std::vector<std::string> Names() override { return _own->Names(); }
  Task<std::vector<Ref<SceneObject>>> Load(std::string name) override {
    // This is no coroutine, so the exception leaves the call itself and there is no task to wait
    // for.
    if (fails) throw FileError("The scene can't be read.");
    return _own->Load(std::move(name));
  }
  bool fails = true;

 private:
  Ptr<SceneSource> _own;
};
TEST_F(EndGameTest, AWayThatFailsCanBeTriedAgain) {
  LoseTrain();
  AwaitText("Off the rails!");
  Tap("Home");
  AwaitText("Returned to sender.");
  const auto scenes = New<FailingScenes>(SceneWorld::Current().Source());
  SceneWorld::Current().SetSource(scenes);
  // Each button is tried once while the scenes fail and once when they are back. A button that
  // stayed locked after the failure would leave the second tap without effect.
  for (const char* button : {"Home", "Depart"}) {
    scenes->fails = true;
    Tap(button);
    test.Seconds(3);
    EXPECT_TRUE(test.Logged("The scene can't be read."));
    // Without this the second button would find the message of the first one and pass without
    // having failed itself.
    test.log.clear();
    scenes->fails = false;
    Tap(button);
    test.Seconds(3);
  }
  AwaitRun();
}

TEST_F(EndGameTest, WhoWaitsOrDeclinesIsDefeated) {
  enum class Way { Wait, Decline, FailedAd, Quit };
  // All four ways go through one game. Each ends on the defeat page, and Depart() brings the train
  // back for the next.
  for (const Way way : {Way::Wait, Way::Decline, Way::FailedAd, Way::Quit}) {
    SCOPED_TRACE(static_cast<int>(way));
    if (way == Way::Quit) {
      Tap("Pause");
      Tap("Quit");
      Tap("Left");
    } else {
      LoseTrain();
      AwaitText("Off the rails!");
      if (way == Way::Decline) Tap("Home");
      if (way == Way::FailedAd) {
        Tap("SpareTrain");
        ads->ad->SetResult(AD_STATUS::FAILED);
      }
    }
    // Measured from the moment the offer is seen or the last tap has been made. Only waiting takes
    // the whole countdown; the other ways have to show the defeat within a second.
    const double start = test.app.Clock().RealTime();
    AwaitText("Returned to sender.");
    const double seconds = test.app.Clock().RealTime() - start;
    if (way == Way::Wait) {
      EXPECT_NEAR(seconds, 4, 0.5);  // 3, 2, 1, 0
    } else {
      EXPECT_LT(seconds, 1);
    }
    Tap("Home");
    Depart();
  }
}

TEST_F(EndGameTest, TheScreenStaysDarkBetweenTheOfferAndTheDefeat) {
  LoseTrain();
  AwaitText("Off the rails!");
  test.Seconds(0.5);
  // The counter stays at 0 until the defeat is shown and then grows by one with each frame that
  // shows it. So every frame is checked from the offer on, and 30 more once the defeat is there.
  for (int after = 0; after < 30; after += Shows("Returned to sender.")) {
    float darkest = 0;
    // Takes the most opaque of the pages, since one may fade only while another covers the screen
    // completely. With no page at all this stays 0, and the test fails.
    for (const auto& page : SceneWorld::Current().FindAll<EndGamePage>()) {
      darkest = std::max(darkest, page->Owner().Get<CanvasGroup>()->Alpha());
    }
    ASSERT_EQ(darkest, 1);
    test.Frames();
  }
}

}  // namespace
}  // namespace vantor
