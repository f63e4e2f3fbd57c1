/*
 * Drives real buttons from the ui/GameButton template with simulated touches, and compares the
 * events heard and the styles worn. The fixture writes each event as a word into one string, which
 * Tap hands out and empties, so that each expectation covers a single tap. FakeAds stands in for
 * the ads service and lets a test decide when an ad ends and how.
 */
#include "ui/buttons/GameButton.h"

#include <gtest/gtest.h>

#include "engine/content/TemplateReader.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Label.h"
#include "ui/buttons/ARewardedButtonAny.h"
#include "ui/buttons/ExclusiveButtonGroup.h"
#include "ui/buttons/GameButtonBuilder.h"
#include "ui/buttons/Testing.h"
#include "ui/components/ButtonView.h"
#include "ui/styles/StylesList.h"
#include "ui/styles/Stylizer.h"

namespace vantor {

class AdDisplayData : public engine::Shared {};

namespace {

using namespace engine;

class FakeAds : public IRewardedAds {
 public:
  bool IsAdReady(const std::string&) const override { return isReady; }
  Ptr<AdDisplayData> SendRewardedButtonImpression(const std::string&, const AnalyticsContext&) override {
    ++impressions;
    return New<AdDisplayData>();
  }
  Task<AD_STATUS> ShowRewarded(Ptr<AdDisplayData>) override {
    ++shown;
    // This isn't a coroutine, so the exception leaves the call itself, before there is a task to
    // wait for.
    if (fails) throw InvalidOperationError("No ad.");
    // Each ad gets a new completion source. Its task stays open until the test sets a result
    // through the ad member.
    return ad.emplace().GetTask();
  }
  bool isReady = true, fails = false;
  int impressions = 0, shown = 0;
  std::optional<TaskCompletionSource<AD_STATUS>> ad;
};

struct GameButtonTest : testing::Test {
  GameButton& Add(Transform* parent = nullptr) {
    const auto object = Content::Current()
                            .Load<Template>("ui/GameButton")
                            ->Instantiate(parent != nullptr ? parent : &test.canvas->Transform());
    GameButton& button = *object->Get<GameButton>();
    button.OnClick.Add([this] { heard += "click "; });
    button.OnNotAvailableClick.Add([this] { heard += "no "; });
    return button;
  }
  std::string Tap(const GameButton& button) {
    // Taps the place on the screen rather than the component, so whatever keeps touches away
    // counts too.
    test.Tap(test.canvas->ToScreen(button.Transform().Position()));
    return std::exchange(heard, {});
  }
  static std::string LookOf(const GameButton& button) { return button.Stylizer()->ToString(); }

  TestButtons test;
  std::string heard;
};

TEST_F(GameButtonTest, CanBeUnavailableInTwoWays) {
  GameButton& button = Add();
  EXPECT_EQ(Tap(button), "click ");
  button.SetAvailable(false);
  // No frame is needed here, since CanBePressed alone is enough for the disabled style. The way
  // back also needs _interactable, which arrives through OnInteractableStateChanged, so the checks
  // after it wait for a frame.
  EXPECT_EQ(LookOf(button), "[Innactive, NoSparks]");
  // NonPressable is the default, so the tap raises neither event.
  EXPECT_EQ(Tap(button), "");
  button.SetNotAvailableBehaviour(GameButtonNotAvailableBehaviour::Pressable);
  test.Frames();
  EXPECT_EQ(LookOf(button), "[Common, NoSparks]");
  EXPECT_EQ(Tap(button), "no ");
  button.SetNotAvailableBehaviour(GameButtonNotAvailableBehaviour::NonPressable);

  // It comes back in what it was given meanwhile.
  button.Stylizer()->ApplyStyle(StylesList::ButtonActions::special);
  test.Frames(2);
  EXPECT_EQ(LookOf(button), "[Innactive, NoSparks]");
  button.SetAvailable(true);
  test.Frames();
  EXPECT_EQ(LookOf(button), "[Special, NoSparks]");
  EXPECT_EQ(Tap(button), "click ");
  button.Owner().SetActive(false);
  // The click goes straight to the view, past all touch handling. It isn't heard because OnDisable
  // has taken the handler away.
  button.ButtonView()->Click();
  EXPECT_EQ(heard, "");
}

TEST_F(GameButtonTest, LooksDisabledWhereAGroupKeepsPlayersAway) {
  auto& group = test.Add<CanvasGroup>("Group", {0, 0, 900, 900});
  GameButton& button = Add(&group.Transform());
  // The button itself stays available; only the group above it changes, so the look has to follow
  // _interactable.
  group.SetInteractable(false);
  test.Frames();
  EXPECT_EQ(LookOf(button), "[Innactive, NoSparks]");
  group.SetInteractable(true);
  test.Frames();
  EXPECT_EQ(LookOf(button), "[Common, NoSparks]");
}

TEST_F(GameButtonTest, WearsWhatItsBuilderSays) {
  const auto load = [](const char* address) { return Content::Current().Load<Style>(address); };
  GameButtonBuilder builder;
  builder.Text("Leave").IsAd(true).Style(load("ButtonActions_Action")).Style(load("ButtonActions_Debug"));
  builder.Style("ButtonSparks_HasSparks").Style("ButtonSparks_HasSparks").Style("");
  // Both styles are of one category, so Debug has replaced Action.
  EXPECT_EQ(builder.Styles().size(), 1u);
  // The repeated address is kept once and the empty one is dropped.
  EXPECT_EQ(builder.AddressableStyles().size(), 1u);
  GameButton& button = Add();
  button.ApplyBuilder(builder);
  test.Frames(2);
  EXPECT_EQ(button.Text(), "Leave");
  EXPECT_TRUE(button.IsAdButton());
  EXPECT_EQ(LookOf(button), "[Debug, HasSparks]");
  button.ApplyBuilder(GameButtonBuilder().NoText());
  EXPECT_FALSE(button.TextReference()->Owner().IsActive());
  // The second builder has no styles, so those of the first stay on, while its empty text hides
  // the label.
  EXPECT_EQ(LookOf(button), "[Debug, HasSparks]");

  EXPECT_TRUE(GameButton::WaitClick({}).IsCompleted());
  // The task is made before the tap, because it ends with the next click and not with an earlier
  // one.
  const Task<> click = GameButton::WaitClick(&button);
  EXPECT_FALSE(click.IsCompleted());
  Tap(button);
  EXPECT_TRUE(click.IsCompleted());
}

// By the screen that it belongs to.
TEST_F(GameButtonTest, CanBeDressedBeforeItWakes) {
  // The page is asleep, so the button gets its text, style and rewarded component before its own
  // OnEnable has run.
  const Ref<SceneObject> page = SceneObject::CreateAsleep("Page", true);
  GameButton& button = Add(&page->Transform());
  button.ApplyBuilder(GameButtonBuilder().Text("Go").Style(Content::Current().Load<Style>("ButtonActions_Special")));
  const auto ads = New<FakeAds>();
  ads->isReady = false;
  IRewardedAds::Use(ads);
  button.Owner().Add<RewardedGameButton>().SetVisibility(false);
  // Moving the page under the canvas wakes it, and the style from the builder has to outlast that.
  page->Transform().SetParent(&test.canvas->Transform(), false);
  test.Frames();
  EXPECT_EQ(LookOf(button), "[Special, NoSparks]");
  // No ad is ready, so the button isn't available, yet the tap is answered: its behaviour must be
  // Pressable by now.
  EXPECT_EQ(Tap(button), "no ");
  EXPECT_TRUE(test.log.empty()) << test.log.front().text;
}

TEST_F(GameButtonTest, CanBeSavedDisabled) {
  // The saved state is that of a button that already wears its disabled style. The saved flag
  // tells TryUpdateDisabledState that the button put this style on itself; without it, Innactive
  // would be remembered as the style to return to, and Debug would be lost.
  const JsonDocument saved(R"({"template": "ui/GameButton", "components": [
    {"type": "Game.Core.Styles.Stylizer", "_styles": ["ui/styles/ButtonActions_Innactive"]},
    {"type": "Game.Core.Components.GameButton", "_available": false, "_isDisabledStyleApplied": true,
     "_previousActiveStyle": "ui/styles/ButtonActions_Debug"}]})");
  const Ref<SceneObject> object(TemplateReader("test").Read(saved.Root()));
  object->Transform().SetParent(&test.canvas->Transform(), false);
  GameButton& button = *object->Get<GameButton>();
  test.Frames();
  EXPECT_EQ(LookOf(button), "[Innactive]");
  button.SetAvailable(true);
  test.Frames();
  EXPECT_EQ(LookOf(button), "[Debug]");
}

TEST_F(GameButtonTest, OneOfAGroupIsClickedOnce) {
  auto& group = test.Add<ExclusiveButtonGroup>("Group", {});
  GameButton &first = Add(), &second = Add(), &free = Add();
  first.RectTransform()->SetAnchoredPosition({0, 400});
  second.RectTransform()->SetAnchoredPosition({0, -400});
  group.AddButtons({first.ButtonView(), second.ButtonView(), free.ButtonView()});
  group.RemoveButton(free.ButtonView());
  // Free has left the group, so its click doesn't end the others, and the two taps could come in
  // either order.
  EXPECT_EQ(Tap(free) + Tap(first), "click click ");
  // The one click on first has switched off both members, itself included.
  EXPECT_EQ(Tap(first) + Tap(second), "");
  EXPECT_EQ(Tap(free), "click ");
  // Only the view component is off; availability and canvas groups haven't changed, so the style
  // hasn't either.
  EXPECT_EQ(LookOf(first), "[Common, NoSparks]");
}

// --- ads ---

TEST_F(GameButtonTest, AnAdRunsOnceAndAlwaysEnds) {
  const auto ads = New<FakeAds>();
  IRewardedAds::Use(ads);
  GameButton& button = Add();
  auto& rewarded = button.Owner().Add<RewardedGameButton>();
  std::string ends;
  rewarded.AdEnded.Add([&](AD_STATUS status) { ends += status == AD_STATUS::SUCCEEDED ? "reward " : "nothing "; });
  rewarded.StateChanged.Add([&](bool isReady) { ends += isReady ? "ready " : "busy "; });
  GameButton& other = Add();
  other.RectTransform()->SetAnchoredPosition({0, 400});
  EXPECT_EQ(ads->impressions, 1);
  const auto placeOf = [&](const GameButton& each) { return test.canvas->ToScreen(each.Transform().Position()); };
  // Finger 0 holds the rewarded button, fingers 1 and 2 the other one. The first two are lifted
  // with no frame between them and the third a frame later, so both a click at the same moment and
  // a late one are tried while the ad begins.
  for (int finger = 0; finger < 3; ++finger) test.Press(placeOf(finger == 0 ? button : other), finger);
  for (int finger = 0; finger < 2; ++finger)
    Input::Current().ReleasePointer(finger, placeOf(finger == 0 ? button : other));
  test.Frames();
  test.Release(placeOf(other), 2);
  EXPECT_EQ(std::exchange(heard, {}), "click ") << "the other fingers come too late";
  EXPECT_EQ(Tap(button) + Tap(other), "") << "while the ad comes";
  EXPECT_EQ(ads->shown, 1);
  ads->ad->SetResult(AD_STATUS::SUCCEEDED);
  test.Frames();
  // The end of the ad is reported once, and no change of state with it, as another ad is ready.
  EXPECT_EQ(ends, "reward ");
  EXPECT_EQ(Tap(other), "click ");
  ads->fails = true;
  Tap(button);
  // An ad that fails to start still ends for the listeners, as one without a reward, and the error
  // goes to the log.
  EXPECT_EQ(ends, "reward nothing ");
  EXPECT_EQ(ads->impressions, 2);
  EXPECT_TRUE(test.Logged("No ad."));

  ads->isReady = false;
  ads->OnAdClosed.Raise();
  // The change isn't reported from within the event; it takes some frames to come.
  EXPECT_EQ(ends, "reward nothing ");
  test.Frames(2);
  EXPECT_EQ(ends, "reward nothing busy ");
  EXPECT_EQ(Tap(button), "no ") << "it shakes its head";
  EXPECT_EQ(ads->shown, 2);
  rewarded.SetEnabled(false);
  ads->isReady = true;
  ads->OnAdLoaded.Raise();
  EXPECT_EQ(ends, "reward nothing busy ");
}

}  // namespace
}  // namespace vantor
