/*
 * Checks that views with two looks reach the state asked for last, however changes are
 * interrupted, and that no task is left waiting. Most cases use a view whose x position is its
 * look, so that progress can be read as a number. One case mixes random calls on single and
 * combined views, another follows a press on a button, and the last runs the same checks on
 * variants loaded from templates.
 */
#include "ui/images/ADualStateView.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/content/TemplateReader.h"
#include "engine/interface/Testing.h"
#include "engine/system/Testing.h"
#include "engine/types/Records.h"
#include "ui/images/DualStateViews.h"

namespace vantor {
namespace {

using namespace engine;

struct DualStateViewTest : testing::Test {
  // Its x tells the look.
  template <class T>
  T& Add(const std::string& json) {
    // The object is created asleep so that the JSON is in place before the view wakes; OnWake
    // applies the authored state and needs the fields for it. Putting it under the canvas wakes
    // it.
    const auto object = SceneObject::CreateAsleep("View", true);
    auto& view = object->Add<T>();
    FromJsonOver(json, view);
    object->Transform().SetParent(&test.canvas->Transform(), false);
    return view;
  }
  // Turned on it goes to x 100, turned off to -10, in 0.5 s each. Without StartOffset a change
  // sets out from wherever the last one stopped.
  ADualStateView& AddMoving() {
    return Add<DualStateViewZelTween>(
        R"({"_turnOn": {"tweenDatas": [{"StartOffset": false, "To": [100, 0, 0], "Duration": 0.5}]},
            "_turnOff": {"tweenDatas": [{"StartOffset": false, "To": [-10, 0, 0], "Duration": 0.5}]}})");
  }
  static float LookOf(const ADualStateView& view) { return view.Transform().LocalPosition().x; }
  TestScreen test;
};

TEST_F(DualStateViewTest, ALaterChangeTakesThePlaceOfTheEarlierOne) {
  ADualStateView& view = AddMoving();
  // The object starts at 0, so -10 shows that waking applied the off state at once.
  EXPECT_EQ(LookOf(view), -10);  // the first state always applies
  // It is off already and its look is complete, so there is nothing to wait for.
  EXPECT_TRUE(view.TurnOffAsync().IsCompleted());

  const Task<> on = view.TurnOnAsync();
  test.Seconds(0.2);
  EXPECT_TRUE(view.IsTurnedOn());
  EXPECT_FALSE(on.IsCompleted());
  const Task<> off = view.TurnOffAsync();
  // The earlier task ends within the call that replaces it, and as a success, not as an error.
  EXPECT_TRUE(on.IsCompletedSuccessfully());
  // The way back takes its full 0.5 s, wherever it starts.
  test.Seconds(0.55);
  EXPECT_TRUE(off.IsCompletedSuccessfully());
  EXPECT_EQ(LookOf(view), -10);
  // The argument means instant, not on.
  view.Toggle(true);
  EXPECT_EQ(LookOf(view), 100);
}

TEST_F(DualStateViewTest, NobodyWaitsForAViewThatIsSwitchedOffOrGoes) {
  ADualStateView& view = AddMoving();
  const Task<> on = view.TurnOnAsync();
  test.Frames(5);
  view.Owner().SetActive(false);
  // Disabling ends the task although the movement was cut short. Enabling then sets the look
  // straight to 100.
  EXPECT_TRUE(on.IsCompletedSuccessfully());
  view.Owner().SetActive(true);
  EXPECT_EQ(LookOf(view), 100);

  const Task<> off = view.TurnOffAsync();
  test.Frames(5);
  DestroyNow(&view.Owner());
  EXPECT_TRUE(off.IsCompletedSuccessfully());
}

TEST_F(DualStateViewTest, SeveralChangeTogether) {
  auto& all = test.Add<DualStateViewCombined>("All", {});
  ADualStateView &first = AddMoving(), &second = AddMoving();
  first.SetInstant(true);
  all.AddViews({&first, &second});
  // The combination is off, and a view that joins it takes on its state: this one was at 100.
  EXPECT_EQ(LookOf(first), -10);
  // The second view is on beforehand, so the combined change has only the first to wait for. That
  // takes 0.5 s: not done after 0.4, done after 0.55.
  second.SetInstant(true);
  const Task<> on = all.TurnOnAsync();
  test.Seconds(0.4);
  EXPECT_FALSE(on.IsCompleted());
  test.Seconds(0.15);
  EXPECT_TRUE(on.IsCompletedSuccessfully());
  EXPECT_EQ(LookOf(first), 100);
}

TEST_F(DualStateViewTest, AChangeThatWasCutShortIsMadeGood) {
  auto& all = test.Add<DualStateViewCombined>("All", {});
  ADualStateView& view = AddMoving();
  all.AddView(&view);
  all.TurnOn();
  test.Frames(5);
  // The view hangs under the canvas and not under the combination, so it stays active itself.
  // Stopping it and later putting it right must come from the combination.
  all.Owner().SetActive(false);
  EXPECT_LT(LookOf(view), 90);
  all.Owner().SetActive(true);
  EXPECT_EQ(LookOf(view), 100);
}

// Whoever waits for a change may ask for the next one, also when it ends early.
Task<> Blink(Ref<ADualStateView> view, int times) {
  while (view && times-- > 0) co_await view->ToggleAsync();
}

TEST_F(DualStateViewTest, AlwaysGetsToTheStateThatWasAskedForLast) {
  auto& all = test.Add<DualStateViewCombined>("All", {});
  // The third view combines the first two, so they are changed both directly and through it.
  const std::vector<Ref<ADualStateView>> views{&AddMoving(), &AddMoving(), &all};
  all.AddViews({views[0], views[1]});
  // The fixed seed makes each run repeat the same calls.
  Random random(7);
  std::vector<Task<>> tasks;
  for (int round = 0; round < 300; ++round) {
    ADualStateView& view = *views[random.Range(0, 3)];
    // The upper bound is left out, so this gives 0 to 5: three values for the special cases and
    // three for a plain SetAsync.
    switch (random.Range(0, 6)) {
      case 0:
        // One to three toggles in a row, each asked for as soon as the one before has ended, also
        // when it ended by interruption.
        tasks.push_back(Blink(Ref(&view), random.Range(1, 4)));
        break;
      case 1:
        view.Toggle(true);
        break;
      case 2:
        view.Owner().SetActive(!view.Owner().IsActiveSelf());
        break;
      default:
        tasks.push_back(view.SetAsync(random.Range(0, 2) == 0));
    }
    test.Frames(random.Range(0, 12));
    // The state is checked in every tenth round only, so that changes pile up on one another in
    // between.
    if (round % 10 != 9) continue;
    // Inactive views would hold back their look. Once all are active, 3 s are ample even for three
    // toggles of 0.5 s each.
    for (const auto& each : views) each->Owner().SetActive(true);
    test.Seconds(3);
    for (const auto& task : tasks) EXPECT_TRUE(task.IsCompletedSuccessfully()) << round;
    // The combination has no place of its own to compare; its effect shows in the other two.
    for (const auto& each : {views[0], views[1]}) EXPECT_EQ(LookOf(*each), each->IsTurnedOn() ? 100 : -10) << round;
    tasks.clear();
  }
  // The text after the check is read only when it fails, so front isn't called on an empty log.
  EXPECT_TRUE(test.log.empty()) << test.log.front().text;
}

TEST_F(DualStateViewTest, ShowsAPress) {
  // The glow is the object that shows while the view is on. The feedback refers to the view on its
  // own object with "#", and the view to the child by its id.
  const JsonDocument json(
      R"({"name": "Button", "rect": {"anchorMin": [0, 0], "anchorMax": [0, 0], "sizeDelta": [200, 200]},
    "components": [{"type": "engine.Image"}, {"type": "Game.Core.Components.DualStateViewSimple", "_turnedOnObjects": ["#glow"]},
                   {"type": "Game.Core.Components.PressReleaseDualStateFeedback", "_dualStateView": "#"}],
    "children": [{"name": "Glow", "id": "glow", "rect": {}}]})");
  const Ref<SceneObject> button(TemplateReader("test").Read(json.Root()));
  button->Transform().SetParent(&test.canvas->Transform(), false);
  const SceneObject& glow = button->Transform().Child(0).Owner();
  test.Frames();
  // The view wakes turned off and hides the glow, which was not authored as hidden.
  EXPECT_FALSE(glow.IsActiveSelf());
  test.Press({50, 50});
  EXPECT_TRUE(glow.IsActiveSelf());
  test.Release({50, 50});
  EXPECT_FALSE(glow.IsActiveSelf());
  test.Press({50, 50});
  // Going inactive during a press has to count as a release, or the button would still glow when
  // it comes back.
  button->SetActive(false);  // it won't hear of the release
  EXPECT_FALSE(glow.IsActiveSelf());
}

// Each of them moves from 0 to 100 in 0.4 s, and back.
TEST_F(DualStateViewTest, EveryVariantReachesItsLook) {
  // The curve rises evenly to 100 in 0.4 s, so x is about 50 after 0.2 s.
  constexpr const char* kClip = R"({"tracks": [{"property": "position.x", "curve": [[0, 0], [0.4, 100]]}]})";
  // Three ways to the same movement: a clip, a feedback and a state graph. In the graph "on" alone
  // leads through Going, which plays the clip, while "force" together with "on" goes straight to
  // On. That transition stands first, so it is the one tried first.
  const std::string variants[] = {
      R"({"type": "engine.ClipPlayer"}, {"type": "Game.Core.Components.DualStateViewAnimation", "_turnOnOff": )" +
          std::string(kClip) + "}",
      R"({"type": "engine.FeedbackPlayer", "feedbacks": [{"type": "engine.PropertyFeedback", "property": "position",
            "amount": [100], "curve": "Linear", "duration": 0.4, "lasting": true}]},
         {"type": "Game.Core.Components.DualStateViewMMFPlayer", "_turnOnOff": "#"})",
      R"({"type": "engine.Animator", "graph": {
            "parameters": [{"name": "on", "kind": "Bool"}, {"name": "force"}],
            "layers": [{"states": [
              {"name": "Off", "clip": {"tracks": [{"property": "position.x", "curve": 0}]},
               "transitions": [{"to": "On", "when": ["force", "on"]}, {"to": "Going", "when": ["on"]}]},
              {"name": "Going", "clip": )" +
          std::string(kClip) + R"(, "transitions": [{"to": "On", "exitTime": 1}]},
              {"name": "On", "clip": {"tracks": [{"property": "position.x", "curve": 100}]},
               "transitions": [{"to": "Off", "when": ["!on"]}]}]}]}},
         {"type": "Game.Core.Components.DualStateViewAnimator", "_isTurnedOnBoolKey": "on", "_forceTurnTriggerKey": "force",
          "_turnedOnStateName": "On", "_turnedOffStateName": "Off"})"};
  const TestFolder folder;
  for (size_t i = 0; i < std::size(variants); ++i) {
    // The stream is a temporary that closes at the end of the statement, so each file is complete
    // before the folder is mounted.
    std::ofstream(folder / (std::to_string(i) + ".template.json"))
        << R"({"rect": {}, "components": [)" << variants[i] << "]}";
  }
  Content::Current().Mount(folder);
  for (size_t i = 0; i < std::size(variants); ++i) {
    const auto view = Content::Current()
                          .Load<Template>(std::to_string(i))
                          ->Instantiate(&test.canvas->Transform())
                          ->Get<ADualStateView>();
    test.Frames(2);
    EXPECT_EQ(LookOf(*view), 0) << variants[i];
    const Task<> on = view->TurnOnAsync();
    test.Seconds(0.2);
    // Wide bounds around 50: they prove that the view is on its way, not that it moves at an exact
    // pace.
    EXPECT_GT(LookOf(*view), 20) << variants[i];
    EXPECT_LT(LookOf(*view), 80) << variants[i];
    EXPECT_FALSE(on.IsCompleted()) << variants[i];
    // This makes 0.5 s in all, more than the 0.4 s of the movement.
    test.Seconds(0.3);
    EXPECT_TRUE(on.IsCompletedSuccessfully()) << variants[i];
    EXPECT_NEAR(LookOf(*view), 100, 0.01f) << variants[i];
    view->TurnOff(true);
    test.Frames(2);
    EXPECT_NEAR(LookOf(*view), 0, 0.01f) << variants[i];

    // Screens set their views before these wake.
    const auto page = SceneObject::CreateAsleep("Page", true);
    const auto early =
        Content::Current().Load<Template>(std::to_string(i))->Instantiate(&page->Transform())->Get<ADualStateView>();
    // The page is asleep, so the view is not active yet: the state is stored and the look marked
    // stale. It is applied again once the page comes under the canvas, and must not fall back to
    // the authored off state.
    early->TurnOn(true);
    page->Transform().SetParent(&test.canvas->Transform(), false);
    test.Frames(2);
    EXPECT_NEAR(LookOf(*early), 100, 0.01f) << variants[i];
  }
  EXPECT_TRUE(test.log.empty()) << test.log.front().text;
}

}  // namespace
}  // namespace vantor
