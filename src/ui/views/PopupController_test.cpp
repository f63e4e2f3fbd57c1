/*
 * Checks the popup queue from the outside: the tests ask the UI service for popups, let their
 * loads through a gate by name, step frames and seconds, then compare notes, answers, input
 * blocking and the order on the screen. The test popup writes to a list that its config points to
 * when its show or hide has ended, so the entries follow the ends of animations, not their starts.
 * Because a load is held until a test releases or fails it, the overlaps of loading, closing,
 * destroying and resetting can be repeated. The last test exercises the queue tree alone.
 */
#include "ui/views/PopupController.h"

#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "engine/content/Testing.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "ui/components/ButtonView.h"
#include "ui/views/GenericPopupView.h"
#include "ui/views/Testing.h"
#include "ui/views/Views.h"

namespace vantor {

using namespace engine;
using Names = std::vector<std::string>;

// A popup of the name, which notes what happens to it.
class NotedConfig : public AAssetConfig {
 public:
  // The list is borrowed, not owned, so it has to outlive the config and the popups that are shown
  // with it.
  NotedConfig(std::string name, Names* heard, bool isReusable = false)
      : name(std::move(name)), heard(heard), isReusable(isReusable) {}
  // The name doubles as the address, so the same string picks the template, is released at the
  // gate and appears in the notes.
  std::string PrefabAddress() const override { return name; }
  bool IsReusable() const override { return isReusable; }

  std::string name;
  Names* heard;
  bool isReusable;
  // Read at the end of the activation, so a refusal comes only after the preparation and the
  // question are through.
  bool isAccepted = true;
  Task<> preparation = Task<>::From();  // that the activation waits for
  Ptr<NotedConfig> question;            // a popup whose answer it waits for
};

// Takes its behaviour from the config it is shown with: how long the activation is held up,
// whether it asks a question of its own, and whether it accepts. Closing it hands an int to
// whoever waits for the prompt.
class NotedPopup : public ZelTweenAnimatedPopupPromptView<NotedConfig, int> {
 public:
  static void Describe(TypeBuilder& type) { type.Class<NotedPopup>("Test.Popup").Base<IPopup>(); }
  int activations = 0;  // that were not undone

 protected:
  // Counts itself just before it answers, also when the answer is a refusal. A test can so tell an
  // activation that ran and was refused (1) from one that has been undone (0).
  Task<bool> Activate() override {
    co_await APopupView::Activate();
    co_await config->preparation;
    if (config->question) co_await uiService->PromptPopupAsync<NotedPopup>(config->question);
    ++activations;
    co_return config->isAccepted;
  }
  void Deactivate() override { activations = 0; }
  // Noted at the end of the movement. A popup that is closed halfway through its show therefore
  // leaves no "shown" entry.
  void OnShowEnded() override { config->heard->push_back(config->name + " shown"); }
  void OnHideEnded() override { config->heard->push_back(config->name + " hidden"); }
};

namespace {

// Show and hide take 0.1 seconds each, so a hide followed by a show needs about 0.2, well within
// the 0.5 seconds that most tests let pass.
constexpr const char* kPopup = R"({
  "name": "Popup", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]},
  "components": [
    {"type": "Zelkor.UI.ZelTweenAnimationController",
     "ShowSequence": {"tweenDatas": [{"AnimationType": "Fade", "Duration": 0.1}]},
     "HideSequence": {"tweenDatas": [{"AnimationType": "Fade", "StartOffset": false, "To": [0, 0, 0], "Duration": 0.1}]}},
    {"type": "Test.Popup"}]})";

class PopupsTest : public testing::Test {
 protected:
  PopupsTest() : ui(*test.ui) {
    // The template names its component "Test.Popup", so the type has to be registered before the
    // first popup is loaded.
    TypeRegistry::Current().Add<NotedPopup>();
    AssetLoader::Current().SetGate(gate);
  }
  Ptr<NotedConfig> Config(std::string name, bool isReusable = false) {
    return New<NotedConfig>(std::move(name), &heard, isReusable);
  }
  // The caller gets a Ref, which turns empty once the popup is destroyed. Tests use that to see
  // whether a view was kept.
  Task<Ref<NotedPopup>> Enqueue(Ptr<NotedConfig> config) { return ui.EnqueuePopupAsync<NotedPopup>(std::move(config)); }
  Task<Ref<NotedPopup>> Enqueue(std::string name) { return Enqueue(Config(std::move(name))); }
  // Loads and shows it.
  Ref<NotedPopup> Show(const Ptr<NotedConfig>& config) {
    // The popup is asked for first and released afterwards. Awaiting it before the release would
    // wait for a load that the gate still holds.
    const auto popup = Enqueue(config);
    Load(config->name);
    return test.Await(popup);
  }
  Ref<NotedPopup> Show(std::string name) { return Show(Config(std::move(name))); }
  // The frames give the request time to arrive at the gate before its name is released.
  void Load(std::string_view name) {
    test.Frames(2);
    gate->Release(name);
  }
  // What was noted since the last call.
  Names Take() { return std::exchange(heard, {}); }
  bool IsDimmed() const { return test.root->BackgroundLayer()->Owner().IsActive(); }
  // Among siblings a higher index lies further in front. The numbers can only be compared within
  // one parent, which here is the holder of the popups and the background layer.
  int PlaceOf(const Component& component) const { return component.Transform().SiblingIndex(); }

  // Has to stay before the reference below, which is bound to a part of it: members are
  // initialized in the order of their declaration.
  TestUi test{{{"A.template.json", kPopup}, {"B.template.json", kPopup}, {"C.template.json", kPopup}}};
  UIService& ui;
  Ptr<HeldLoads> gate = New<HeldLoads>();
  Names heard;
};

TEST_F(PopupsTest, OneThatIsAskedForComesOnTop) {
  const auto loading = Enqueue("A");
  // Outside a batch the input is blocked from the request until the popup is there.
  EXPECT_TRUE(test.IsInputBlocked());
  Load("A");
  const auto a = test.Await(loading);
  EXPECT_FALSE(test.IsInputBlocked());
  EXPECT_TRUE(IsDimmed());
  test.Seconds(0.2);
  EXPECT_NEAR(test.root->BackgroundLayer()->Alpha(), 0.7f, 1e-3f);
  const auto b = Show("B");
  // From back to front the order is A, layer, B. With A at place n, the layer is at n + 1 and B at
  // n + 2.
  EXPECT_EQ(PlaceOf(*b), PlaceOf(*test.root->BackgroundLayer()) + 1);
  EXPECT_EQ(PlaceOf(*test.root->BackgroundLayer()), PlaceOf(*a) + 1);
  EXPECT_EQ(ui.GetPopupCount(), 2);

  b->Close(7);
  test.Await(b->WaitForClose());
  EXPECT_TRUE(IsDimmed()) << "The one below is still there.";
  EXPECT_EQ(PlaceOf(*a), PlaceOf(*test.root->BackgroundLayer()) + 1);
  EXPECT_TRUE(ui.IsPopupInQueue("A"));
  EXPECT_FALSE(ui.IsPopupInQueue("B"));
  a->Close();
  // The second call must change nothing: the lists below hold "A hidden" and "close_popup A" once
  // each.
  a->Close();
  test.Await(a->WaitForClose());
  EXPECT_EQ(Take(), (Names{"A shown", "B shown", "B hidden", "A hidden"}));
  EXPECT_EQ(test.TakeEvents(), (Names{"show_popup A", "show_popup B", "close_popup B", "close_popup A"}));
  EXPECT_EQ(ui.GetPopupCount(), 0);
  test.Frames(5);
  EXPECT_FALSE(a);
  // The one child that remains is the background layer, which shares the holder with the popups.
  EXPECT_EQ(test.root->PopupsHolder()->ChildCount(), 1u);

  test.analytics->SendEvent("later");
  EXPECT_EQ(test.Parameter("popup"), "B");  // the one that came last, though it has gone
  EXPECT_EQ(test.Parameter("menu"), "-");
  EXPECT_TRUE(test.log.empty());
}

// Two batches are opened, one inside the other. The first finish takes the counter from 2 to 1 and
// shows nothing, the second takes it to 0 and brings up A, then B after A has closed.
TEST_F(PopupsTest, ABatchComesOneAfterAnother) {
  ui.StartQueuingPopups();
  ui.StartQueuingPopups();
  const auto a = Enqueue("A"), b = Enqueue("B");
  // Loads inside a batch leave the input free, as their popups only wait.
  EXPECT_FALSE(test.IsInputBlocked());
  Load("A");
  Load("B");
  test.Await(b);
  const Task<> inner = ui.FinishQueuingPopups();
  test.Seconds(0.5);
  EXPECT_EQ(Take(), Names());
  const Task<> outer = ui.FinishQueuingPopups();
  test.Seconds(0.5);
  EXPECT_EQ(Take(), Names{"A shown"});
  a.Result()->Close();
  while (!b.Result()->isShown) test.Frames();
  EXPECT_LT(b.Result()->Get<CanvasGroup>()->Alpha(), 0.5f);  // it isn't seen before its movement begins
  test.Seconds(0.5);
  EXPECT_EQ(Take(), (Names{"A hidden", "B shown"}));
  EXPECT_TRUE(IsDimmed());
  // The inner finish showed nothing itself, yet its task stays open until the popups of the whole
  // batch have closed.
  EXPECT_FALSE(inner.IsCompleted());
  b.Result()->Close();
  test.Await(outer);
  test.Await(inner);
  test.Await(ui.FinishQueuingPopups());  // without a batch
  EXPECT_TRUE(test.log.empty());
}

// C waits beside A from the first batch, while B is asked for when A is on top and so waits behind
// A. When A closes, B goes first and C follows after B.
TEST_F(PopupsTest, WhatWasQueuedFromAPopupComesBeforeWhatWaitsBehindIt) {
  ui.StartQueuingPopups();
  const auto a = Enqueue("A"), c = Enqueue("C");
  Load("A");
  Load("C");
  const Task<> batch = ui.FinishQueuingPopups();
  test.Seconds(0.5);
  ui.StartQueuingPopups();
  const auto b = Enqueue("B");
  const Task<int> answer = a.Result()->WaitForPromptResult();
  a.Result()->Close(5);
  test.Seconds(0.5);
  // A has been closed but stays on the screen, because B, which follows it, is still held at the
  // gate.
  EXPECT_EQ(Take(), Names{"A shown"});
  Load("B");
  test.Seconds(0.5);
  EXPECT_EQ(Take(), (Names{"A hidden", "B shown"}));
  // The answer 5 is held back while B, which was queued from A, is open. It is there once B has
  // closed.
  EXPECT_FALSE(answer.IsCompleted());
  b.Result()->Close();
  float dimming = 1;
  for (int i = 0; i < 30; ++i) {
    test.Frames();
    // Keeps the lowest value of 30 frames. A layer that is switched off counts as 0, so a single
    // frame without it would fail the check below.
    dimming = std::min(dimming, IsDimmed() ? test.root->BackgroundLayer()->Alpha() : 0);
  }
  EXPECT_NEAR(dimming, 0.7f, 1e-3f) << "The screen doesn't flicker between two popups.";
  EXPECT_EQ(Take(), (Names{"B hidden", "C shown"}));
  EXPECT_EQ(answer.Result(), 5);
  c.Result()->Close();
  test.Await(batch);
  EXPECT_TRUE(test.log.empty());
}

// The usual end of a popup that opens the next one.
TEST_F(PopupsTest, APopupClosesWhileTheNextOneLoads) {
  const auto a = Show("A");
  const auto b = Enqueue("B");
  a->Close();
  test.Frames(5);
  EXPECT_TRUE(a->isShown);
  Load("B");
  test.Seconds(0.5);
  // B was asked for outside a batch, so it comes up over A, and A ends its hide only after B has
  // been shown. In a batch the order is the other way round.
  EXPECT_EQ(Take(), (Names{"A shown", "B shown", "A hidden"}));
  EXPECT_TRUE(IsDimmed());
  EXPECT_FALSE(a);
  b.Result()->Close();
  test.Seconds(0.5);
  EXPECT_EQ(ui.GetPopupCount(), 0);
  EXPECT_FALSE(IsDimmed());
  EXPECT_TRUE(test.log.empty());
}

// Such as a question that the player brings up before the next popup has come.
TEST_F(PopupsTest, OneThatIsAskedForWhileAnotherLeavesStaysOnTop) {
  const auto a = Enqueue("A"), b = Enqueue("B");
  Load("A");
  Load("B");
  test.Seconds(0.5);
  a.Result()->Close();
  const auto c = Show("C");
  test.Seconds(0.5);
  EXPECT_EQ(Take(), (Names{"A shown", "A hidden", "C shown", "B shown"}));
  // Expected from back to front: B, the layer, C.
  EXPECT_EQ(PlaceOf(*c), PlaceOf(*test.root->BackgroundLayer()) + 1);
  EXPECT_EQ(PlaceOf(*test.root->BackgroundLayer()), PlaceOf(*b.Result()) + 1);
  EXPECT_TRUE(test.log.empty());
}

TEST_F(PopupsTest, ARefusedOneIsNeverSeenAndKeepsNobodyWaiting) {
  const auto refused = Config("A");
  refused->isAccepted = false;
  const Task<int> answer = ui.PromptPopupAsync<NotedPopup>(refused);
  Load("A");
  // The prompt of a refused popup still ends, with the default value 0, so that the caller doesn't
  // wait for good.
  EXPECT_EQ(test.Await(answer), 0);
  EXPECT_FALSE(test.IsInputBlocked());
  EXPECT_EQ(test.TakeEvents(), Names{"close_popup A"});

  ui.StartQueuingPopups();
  const auto a = Enqueue(refused), b = Enqueue("B");
  // Only B is released. The await of A below relies on A, which was released once already, not
  // being held again.
  Load("B");
  // Locked to keep the view alive, as its counter is read again after the batch has dropped it.
  const Ptr<NotedPopup> first = test.Await(a).Lock();
  // Popups in a batch are activated as soon as they are loaded, not when their turn comes. The
  // refused one has therefore run once and is undone by the time B is shown.
  EXPECT_EQ(first->activations, 1);
  const Task<> batch = ui.FinishQueuingPopups();
  test.Seconds(0.5);
  EXPECT_EQ(first->activations, 0);
  EXPECT_EQ(Take(), Names{"B shown"});
  b.Result()->Close();
  test.Await(batch);
  EXPECT_TRUE(test.log.empty());
}

// The batch is finished while its three loads are still held. Two of them fail, and the third must
// come up all the same and let the batch end.
TEST_F(PopupsTest, AFailedLoadIsLeftOut) {
  ui.StartQueuingPopups();
  const auto a = Enqueue("A"), b = Enqueue("B"), none = Enqueue("Nowhere");
  const Task<> batch = ui.FinishQueuingPopups();
  test.Frames(2);
  gate->Fail("A");
  gate->Fail("Nowhere");
  gate->Release("B");
  test.Seconds(0.5);
  EXPECT_TRUE(a.IsFaulted());
  EXPECT_TRUE(none.IsFaulted());
  EXPECT_EQ(Take(), Names{"B shown"});
  b.Result()->Close();
  test.Await(batch);

  // The same failure outside a batch, where the request had blocked the input: the block has to be
  // lifted on this path too.
  const auto again = Enqueue("A");
  test.Frames(2);
  gate->Fail("A");
  test.Frames();
  EXPECT_EQ(MessageOf(again.Error()), "Could not instantiate and cast view A to Zelkor.UI.AUIView");
  EXPECT_FALSE(test.IsInputBlocked());
  Show("C")->Close();
  test.Seconds(0.5);
  EXPECT_EQ(ui.GetPopupCount(), 0);
}

TEST_F(PopupsTest, AViewThatIsNoPopupIsNotShown) {
  const auto none = ui.EnqueuePopupAsync(New<GenericAssetConfig>("GenericPageView"));
  Load("GenericPageView");
  // Unlike a failed load, a view of the wrong kind doesn't throw. The task ends normally with an
  // empty pointer, and the reason goes to the log.
  EXPECT_FALSE(test.Await(none));
  EXPECT_TRUE(test.Logged("[PopupsFlow][Enqueuing] Failed to instantiate popup: GenericPageView. It will not be shown.",
                          LogKind::Error));
  EXPECT_FALSE(test.IsInputBlocked());
  Show("A");
  EXPECT_EQ(Take(), Names{"A shown"});
}

TEST_F(PopupsTest, AReusableOneServesOneRequestAtATime) {
  const auto config = Config("A", true);
  const Task<int> first = ui.PromptPopupAsync<NotedPopup>(config);
  Load("A");
  test.Seconds(0.5);
  const Ref<IPopup> a = ui.Popups().CurrentPopup();
  // The kept view is busy with the first request, so the same config gets a second view, and each
  // answer has to reach its own request.
  const Task<int> second = ui.PromptPopupAsync<NotedPopup>(config);
  test.Seconds(0.5);
  const Ref<IPopup> other = ui.Popups().CurrentPopup();
  EXPECT_NE(other, a);
  EXPECT_EQ(ui.GetPopupCount(), 2);
  As<NotedPopup>(other)->Close(2);
  test.Seconds(0.5);
  EXPECT_EQ(second.Result(), 2);
  EXPECT_FALSE(first.IsCompleted());
  As<NotedPopup>(a)->Close(1);
  test.Seconds(0.5);
  EXPECT_EQ(first.Result(), 1);
  EXPECT_FALSE(a);  // one is enough to keep
  // The second view closed first and was kept, so the next request gets that one, while the first
  // view was destroyed on closing.
  EXPECT_EQ(test.Await(Enqueue(config)), other);
  EXPECT_TRUE(test.log.empty());
}

// What a refused one answers belongs to its own request, though the view has gone on to the next.
TEST_F(PopupsTest, ARefusedReusableOneIsAskedForWhileTheNextOneLoads) {
  // Two configs with the same name and both reusable, so that one view can serve the refused
  // request and then the accepted one.
  const auto refused = Config("A", true), accepted = Config("A", true);
  refused->isAccepted = false;
  const Task<int> first = ui.PromptPopupAsync<NotedPopup>(refused);
  const Task<int> b = ui.PromptPopupAsync<NotedPopup>(Config("B"));
  Load("A");
  const Task<int> second = ui.PromptPopupAsync<NotedPopup>(accepted);
  test.Frames(3);
  gate->Release("B");
  test.Seconds(0.5);
  // Must still be 0, although the view that refused may already have been prepared for the second
  // request.
  EXPECT_EQ(first.Result(), 0);
  EXPECT_FALSE(test.IsInputBlocked());
  for (int answer : {2, 3}) {
    // The children run from back to front, so the last shown popup that the loop meets is the one
    // on top.
    Ref<NotedPopup> top;
    for (const Transform* child : test.root->PopupsHolder()->Children()) {
      if (const auto popup = child->Get<NotedPopup>(); popup && popup->isShown) top = popup;
    }
    top->Close(answer);
    test.Seconds(0.5);
  }
  // Which of the two lies on top is left open. The sum is 2 + 3 = 5 either way, provided each
  // request got one of the answers.
  EXPECT_EQ(second.Result() + b.Result(), 5);
  EXPECT_EQ(ui.GetPopupCount(), 0);
  EXPECT_FALSE(IsDimmed());
}

// A asks B from within its own activation and waits for the answer. B is never closed here, so the
// error has to reach A's request without one.
TEST_F(PopupsTest, OneThatAsksPlayersBeforeItCameFails) {
  const auto config = Config("A");
  config->question = Config("B");
  const auto a = Enqueue(config);
  Load("A");
  Load("B");
  test.Seconds(0.5);
  EXPECT_THROW(a.Result(), InvalidOperationError);
  EXPECT_FALSE(test.IsInputBlocked());
  EXPECT_EQ(Take(), Names{"B shown"});
}

TEST_F(PopupsTest, OneThatIsClosedBeforeItCameNeverComes) {
  const auto config = Config("A", true);
  // The first round leaves a kept view, so the test holds a reference to it and can close it
  // during the next request, before that comes up.
  const auto a = Show(config);
  a->Close();
  test.Seconds(0.5);
  // Left open on purpose: the activation stops at this task until the result is set further down.
  const TaskCompletionSource<> preparation;
  config->preparation = preparation.GetTask();
  const Task<int> answer = ui.PromptPopupAsync<NotedPopup>(config);
  test.Frames(3);
  a->Close(9);
  const auto b = Enqueue("B");
  Load("B");
  preparation.SetResult();
  test.Seconds(0.5);
  // The close that came before the popup did still counts as the answer. The activation that
  // resumes afterwards is undone, and "A shown" stays in the list only once.
  EXPECT_EQ(answer.Result(), 9);
  EXPECT_EQ(a->activations, 0);
  EXPECT_FALSE(test.IsInputBlocked());
  EXPECT_EQ(Take(), (Names{"A shown", "A hidden", "B shown"}));
  EXPECT_TRUE(test.log.empty());
}

TEST_F(PopupsTest, PopupsOutliveTheirScene) {
  SceneWorld& world = SceneWorld::Current();
  // Makes "Level" the active scene while A is created, then unloads it. The popup must not go with
  // it.
  world.SetActive(world.Make("Level"));
  const auto a = Show("A");
  world.Unload("Level").Forget();
  test.Seconds(0.5);
  ASSERT_TRUE(a);
  EXPECT_TRUE(a->isShown);

  // One whose object is destroyed gives its place up.
  ui.StartQueuingPopups();
  const auto b = Enqueue("B");
  Load("B");
  const Task<int> answer = a->WaitForPromptResult();
  DestroyNow(&a->Owner());
  test.Seconds(0.5);
  // Nobody closed A, so its prompt is cancelled instead of being answered with a default.
  EXPECT_TRUE(answer.IsCancelled());
  EXPECT_EQ(ui.GetPopupCount(), 1);
  EXPECT_EQ(Take(), (Names{"A shown", "B shown"}));
  EXPECT_TRUE(test.log.empty());
}

// A is closed with 4 and destroyed while it still waits for B to load. The answer given before the
// destruction stands, but "A hidden" is never noted, as the hide didn't end.
TEST_F(PopupsTest, OneThatIsDestroyedWhileItHandsOnKeepsNobodyWaiting) {
  const auto a = Show("A");
  const Task<int> answer = a->WaitForPromptResult();
  const auto b = Enqueue("B");
  a->Close(4);
  DestroyNow(&a->Owner());
  Load("B");
  test.Seconds(0.5);
  EXPECT_EQ(answer.Result(), 4);
  EXPECT_EQ(ui.GetPopupCount(), 1);
  EXPECT_EQ(Take(), (Names{"A shown", "B shown"}));
  EXPECT_TRUE(test.log.empty());
}

TEST_F(PopupsTest, TheStandingGameKeepsNoPopupFromComing) {
  // Scaled time stands still from here on, so show and hide can only end if they run on unscaled
  // time.
  Time().timeScale = 0;
  const auto a = Show("A");
  a->Close();
  test.Await(a->WaitForClose(), 50);
}

TEST_F(PopupsTest, OneThatClosesWhileItComesIsNotTakenForShown) {
  const auto a = Enqueue("A");
  Load("A");
  // The popup counts as shown from the start of its movement. The loop stops there, and the empty
  // list below proves that the movement hasn't ended yet.
  for (int i = 0; i < 60 && !(ui.Popups().CurrentPopup() && ui.Popups().CurrentPopup()->isShown); ++i) test.Frames();
  test.Frames();
  ASSERT_EQ(Take(), Names());
  As<NotedPopup>(ui.Popups().CurrentPopup())->Close();
  test.Seconds(0.5);
  EXPECT_EQ(Take(), Names{"A hidden"});
}

// Whatever comes and goes in whatever order. POPUPS=1000 makes it thorough.
TEST_F(PopupsTest, TheDarkStaysBehindThePopupOnTop) {
  const auto shown = [&] {
    std::vector<Ref<NotedPopup>> popups;  // from the lowest to the highest
    for (const Transform* child : test.root->PopupsHolder()->Children()) {
      if (const auto popup = child->Get<NotedPopup>(); popup && popup->isShown) popups.push_back(popup);
    }
    return popups;
  };
  const auto expectDark = [&] {
    const Image& dark = *test.root->BackgroundLayer();
    const auto popups = shown();
    // The layer is only checked when the shown popups make up the whole count, since its place may
    // still change while others load.
    if (ui.GetPopupCount() != std::ssize(popups)) return;  // others are still to come
    ASSERT_EQ(IsDimmed(), !popups.empty());
    if (popups.empty()) return;
    EXPECT_NEAR(dark.Alpha(), 0.7f, 1e-3f);
    EXPECT_LT(PlaceOf(dark), PlaceOf(*popups.back()));
    // With two popups and the layer at places 0, 2 and 1, the layer is below the top one and above
    // the next.
    if (popups.size() > 1) EXPECT_GT(PlaceOf(dark), PlaceOf(*popups[popups.size() - 2]));
  };
  for (int round = 0; round < Asked("POPUPS", 50); ++round) {
    SCOPED_TRACE(round);
    // The round is the seed, so a round that fails, named by the trace above, plays out the same
    // way again.
    Random random(static_cast<uint64_t>(round));
    std::vector<Task<Ref<NotedPopup>>> asked;
    for (int deed = 0; deed < 12; ++deed) {
      const auto popups = shown();
      // The upper bound is exclusive, as it serves as an index here. The list must not be empty,
      // which is why the callers check it first.
      const auto any = [&](const auto& list) { return list[static_cast<size_t>(random.Range(0, std::ssize(list)))]; };
      // Draws 0 to 7: three in eight ask for a popup, and one in eight, the 7, closes one, which
      // may also lie below others.
      switch (random.Range(0, 8)) {
        case 0:
        case 1:
        case 2: {
          const auto config = Config(any(Names{"A", "B", "C"}), random.Range(0, 3) == 0);
          // One in six is refused, and the line above makes one in three reusable.
          config->isAccepted = random.Range(0, 6) > 0;
          asked.push_back(Enqueue(config));
          break;
        }
        case 3:
          if (!gate->Waiting().empty()) gate->Fail(any(gate->Waiting()));
          break;
        case 4:
          ui.StartQueuingPopups();
          break;
        case 5:
          // May come without an open batch, which has to do no harm.
          ui.FinishQueuingPopups().Forget();
          break;
        case 6:
          // Only one in four of these draws destroys a popup, so most rounds still have popups
          // left to close.
          if (!popups.empty() && random.Range(0, 4) == 0) DestroyNow(&any(popups)->Owner());
          break;
        default:
          if (!popups.empty()) any(popups)->Close();
      }
      if (random.Range(0, 3) > 0) test.Frames(random.Range(0, 12));
      while (!gate->Waiting().empty() && random.Range(0, 4) > 0) gate->Release(any(gate->Waiting()));
      if (random.Range(0, 3) > 0) continue;
      // Long enough for movements and the fade to settle, because the check expects the final
      // alpha.
      test.Seconds(1);
      expectDark();
    }
    // Clears up what the deeds left: each pass releases the loads, ends one batch and closes the
    // top popup. Twelve deeds can leave at most twelve open batches and requests together, so 40
    // passes leave room to spare.
    for (int i = 0; i < 40; ++i) {
      while (!gate->Waiting().empty()) gate->Release(gate->Waiting().front());
      ui.FinishQueuingPopups().Forget();
      test.Seconds(0.5);
      expectDark();
      if (const auto popups = shown(); !popups.empty()) popups.back()->Close();
    }
    EXPECT_EQ(ui.GetPopupCount(), 0);
    EXPECT_FALSE(test.IsInputBlocked());
    // An assertion that fails inside a lambda only leaves that lambda, so the remaining rounds are
    // stopped here.
    if (HasFailure()) return;
  }
}

TEST_F(PopupsTest, TheFirstAnswerOfAMessageCounts) {
  std::string answers;
  const auto shown = ui.EnqueuePopupAsync<GenericPopupView>(New<GenericPopupConfig>(
      "Spend?", "50 gems", "Yes", true, [&] { answers += "accepted "; }, [&] { answers += "cancelled "; }));
  Load("GenericPopupStackView");
  const Ref<GenericPopupView> popup = test.Await(shown);
  test.Seconds(0.5);
  const SceneObject& ok = popup->Transform().Find("Panel/Ok")->Owner();
  const SceneObject& close = popup->Transform().Find("Panel/Close")->Owner();
  test.Tap(ok);
  // Comes while the popup is already closing after the first tap, and must not add "cancelled" to
  // the answers.
  test.Tap(close);
  test.Seconds(1);
  EXPECT_EQ(answers, "accepted ");
}

TEST_F(PopupsTest, AResetEndsEverything) {
  const auto a = Show("A");
  const Task<int> answer = a->WaitForPromptResult();
  const auto loading = Enqueue("B"), loaded = Enqueue("C");
  test.Frames(2);
  // Reached with one popup on the screen and two requests still at the gate, whose loads are
  // released only after the reset.
  ui.ResetService();
  gate->Release("C");
  test.Frames();
  gate->Release("B");
  test.Frames(2);
  EXPECT_TRUE(answer.IsCancelled());
  EXPECT_TRUE(loading.IsFaulted());
  EXPECT_TRUE(loaded.IsCancelled());
  // Until the service is initialized again, a new request is cancelled at once instead of waiting.
  EXPECT_TRUE(Enqueue("D").IsCancelled());
  // A scene may bring a root of its own.
  const auto other = Content::Current().Load<Template>("ui/UIRoot_Template")->Instantiate();
  EXPECT_EQ(ui.AsyncInit().Result().status, ServiceStatus::SUCCESS);
  EXPECT_EQ(ui.GetPopupCount(), 0);
  // After the new start, popups hang under the root that was instantiated last, not under the one
  // from before the reset.
  EXPECT_EQ(&Show("C")->Transform().Root(), &other->Transform());
  // There is no "A hidden": the reset takes the popup away without letting its hide end.
  EXPECT_EQ(Take(), (Names{"A shown", "C shown"}));
}

TEST_F(PopupsTest, AResetEndsABatchThatLoads) {
  ui.StartQueuingPopups();
  const auto a = Enqueue("A");
  // Waits for a load that the gate still holds. The reset comes in between, and the batch has to
  // end all the same once the load arrives.
  const Task<> batch = ui.FinishQueuingPopups();
  test.Frames(2);
  ui.ResetService();
  test.Frames();
  gate->Release("A");
  test.Await(batch);
  EXPECT_TRUE(a.IsCompleted());
}

TEST_F(PopupsTest, AMessageHasOneAnswerEachTimeItIsShown) {
  // Makes a callback that adds the given word to the list, so the order of the words shows which
  // button answered in which pass.
  const auto note = [this](const char* what) { return [this, what] { heard.push_back(what); }; };
  // One config is shown twice. The answer "yes" from the first pass must not use it up, or the
  // second pass would bring no "no".
  const auto message = New<GenericPopupConfig>("Title", "Text", "Yes", true, note("yes"), note("no"));
  for (const char* button : {"Panel/Ok", "Panel/Close"}) {
    const auto popup = ui.EnqueuePopupAsync(message);
    Load("GenericPopupStackView");
    test.Await(popup)->Transform().Find(button)->Get<ButtonView>()->Click();
    test.Seconds(0.5);
  }
  EXPECT_EQ(Take(), (Names{"yes", "no"}));
}

struct Word : Shared {
  explicit Word(std::string text) : text(std::move(text)) {}
  const std::string& ToString() const { return text; }
  std::string text;
};

TEST(QueueTreeTest, EntriesWaitBehindEachOther) {
  const auto root = New<QueueTree<Word>>();
  // The argument is the depth of the first line, written as tabs after a line break.
  EXPECT_EQ(root->GetStateDescription(1), "\n\tRoot");
  EXPECT_THROW(root->Dequeue(), InvalidOperationError);
  root->Enqueue(New<Word>("A"));
  root->Enqueue(New<Word>("B"));
  // Only looks at the first entry. It stays in the queue, and the later dequeue returns the same
  // node.
  const auto a = root->Peek();
  a->Enqueue(New<Word>("C"));
  EXPECT_EQ(root->GetStateDescription(0), "\nRoot\n\tA\n\t\tC\n\tB");
  // Counts A, B and C, so entries of entries are included but the node itself isn't. With the root
  // it makes 4.
  EXPECT_EQ(root->Count(), 3);
  EXPECT_EQ(root->GetSelfAndChildrenCount(), 4);
  EXPECT_EQ(root->Dequeue(), a);
  const auto c = a->Dequeue();
  EXPECT_EQ(c->GetTotalCount(), 2);  // with A, from which C came

  std::string order;
  // Never reports a match, so the search goes all the way and the string records its order: C
  // itself, then A, from which it came, then B, which still waits at the root.
  const auto note = [&](const Word& word) {
    order += word.text;
    return false;
  };
  EXPECT_FALSE(c->IsInQueue(note));
  EXPECT_EQ(order, "CAB");
  root->Clear();
}

}  // namespace
}  // namespace vantor
