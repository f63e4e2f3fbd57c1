/*
 * Drives page and HUD switches through the UI service frame by frame, with asset loads held back
 * by a gate until a test releases or fails them. That lets a test look at the state between the
 * steps: before a load, while the old page leaves, after a reset. The last test runs a HUD through
 * an animator graph instead.
 */
#include "ui/views/PageController.h"

#include <gtest/gtest.h>

#include "engine/content/Testing.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/motion/Animator.h"
#include "engine/types/Describe.h"
#include "ui/views/GenericPageView.h"
#include "ui/views/HUDController.h"
#include "ui/views/Testing.h"

namespace vantor {

using namespace engine;

class AnimatorHud : public EngineAnimatedHUDView<GenericAssetConfig> {
 public:
  static void Describe(TypeBuilder& type) { type.Class<AnimatorHud>("Test.AnimatorHud").Base<IHUD>(); }
};

namespace {

using Names = std::vector<std::string>;

// Lets a test choose the address and whether the view is kept, so one page template serves under
// several addresses.
class NamedPageConfig : public GenericPageConfig {
 public:
  NamedPageConfig(std::string address, bool isReusable) : _address(std::move(address)), _isReusable(isReusable) {}
  std::string PrefabAddress() const override { return _address; }
  bool IsReusable() const override { return _isReusable; }

 private:
  std::string _address;
  bool _isReusable;
};

constexpr const char* kPage = R"({"template": "ui/GenericPageView"})";

// Pages and HUDs are empty pages here.
class ViewsTest : public testing::Test {
 protected:
  ViewsTest() : ui(*test.ui) {
    // From here on a load waits until its address is released or failed.
    AssetLoader::Current().SetGate(gate);
    ui.OnPageChanged.Add([this](const Ref<IPage>& page) { changes.push_back(page->baseConfig->Key()); });
  }
  static Ptr<NamedPageConfig> Config(std::string id, bool isReusable = false) {
    return New<NamedPageConfig>(std::move(id), isReusable);
  }
  // Two frames pass first, because InternalLoad waits for an update before it asks for the asset.
  void Load(const std::string& address) {
    test.Frames(2);
    EXPECT_TRUE(gate->Release(address));
  }
  Ref<AUIView> Set(const Ptr<NamedPageConfig>& config) {
    const auto page = ui.SetPageAsync(config);
    Load(config->PrefabAddress());
    return test.Await(page);
  }

  TestUi test{{{"A.template.json", kPage}, {"B.template.json", kPage}, {"C.template.json", kPage}}};
  UIService& ui;
  Ptr<HeldLoads> gate = New<HeldLoads>();
  Names changes;
};

TEST_F(ViewsTest, APageTakesThePlaceOfTheLastOne) {
  const auto first = Config("A");
  // The locked pointer lets the test read the page's fields after its object is destroyed.
  const Ptr<AUIView> a = Set(first).Lock();
  EXPECT_EQ(a->Transform().Parent(), test.root->PagesHolder());
  EXPECT_EQ(test.TakeEvents(), Names{"open_menu A"});
  bool wasShown = false;
  // When A starts to hide, it is no longer current and B hasn't been announced yet, so one change
  // is counted.
  first->OnHideStarted.Add([&] { wasShown = ui.GetCurrentPage() == nullptr && changes.size() == 1; });
  test.Seconds(3);

  const auto b = ui.SetPageAsync(Config("B"));
  EXPECT_TRUE(test.IsInputBlocked());
  // B is held at the gate, so A has to stay up.
  test.Frames(3);
  EXPECT_TRUE(a->isShown);
  gate->Release("B");
  test.Await(b);
  EXPECT_TRUE(wasShown);
  EXPECT_FALSE(test.IsInputBlocked());
  EXPECT_EQ(ui.GetCurrentPage(), b.Result());
  EXPECT_EQ(test.Parameter("menu"), "B");
  EXPECT_EQ(test.TakeEvents(), (Names{"close_menu A", "open_menu B"}));
  EXPECT_FALSE(a.IsAlive());
  EXPECT_GE(a->showPlaytimeDuration, 3);

  test.Await(ui.HidePageAsync());
  // B is hidden right after its show, so its time starts anew and isn't A's three seconds.
  EXPECT_LE(std::stoi(test.Parameter("time")), 1);
  // With no page left, this ends without a second close event.
  test.Await(ui.HidePageAsync());
  EXPECT_EQ(test.TakeEvents(), Names{"close_menu B"});
  EXPECT_EQ(changes, (Names{"A", "B"}));
  EXPECT_TRUE(test.log.empty());
}

TEST_F(ViewsTest, SwitchesComeOneAfterAnother) {
  // Four requests are made at once; the semaphore lets them through in this order.
  const auto a = ui.SetPageAsync(Config("A")), b = ui.SetPageAsync(Config("B"));
  const Task<> hidden = ui.HidePageAsync();
  const auto c = ui.SetPageAsync(Config("C"));
  for (const char* address : {"A", "B", "C"}) {
    EXPECT_TRUE(test.IsInputBlocked());
    Load(address);
    // Nothing else waits at the gate: the next switch doesn't begin to load before its turn.
    EXPECT_EQ(gate->Waiting(), Names());
    test.Seconds(2);
  }
  EXPECT_EQ(test.TakeEvents(), (Names{"open_menu A", "close_menu A", "open_menu B", "close_menu B", "open_menu C"}));
  EXPECT_EQ(ui.GetCurrentPage(), c.Result());
  EXPECT_EQ(test.root->PagesHolder()->ChildCount(), 1u);
  EXPECT_FALSE(test.IsInputBlocked());
}

TEST_F(ViewsTest, AResetEndsASwitchThatIsUnderWay) {
  const Ref<AUIView> a = Set(Config("A"));
  const auto b = ui.SetPageAsync(Config("B"));
  Load("B");
  while (ui.GetCurrentPage()) test.Frames();  // A is on its way out
  // The current page is emptied before the hide ends, so A still exists here.
  EXPECT_TRUE(a);
  ui.ResetService();
  test.Seconds(2);
  EXPECT_TRUE(b.IsCancelled());
  EXPECT_EQ(changes, Names{"A"});
}

TEST_F(ViewsTest, AResetLeavesNoPageWithoutAPlace) {
  const auto page = ui.SetPageAsync(Config("A"));
  // The reset comes before the update that would start the load, so the gate sees no request.
  ui.ResetService();
  test.Frames(3);
  EXPECT_EQ(gate->Waiting(), Names());
  EXPECT_TRUE(page.IsCancelled());
  EXPECT_FALSE(SceneWorld::Current().FindFirst<AUIView>(true));
}

TEST_F(ViewsTest, AFailedPageLeavesThePresentOne) {
  const Ref<AUIView> a = Set(Config("A"));
  const auto missing = ui.SetPageAsync(Config("B"));
  // Loads as a page but fails the test for IPopup, so it is unloaded again.
  const auto wrong = ui.SetPageAsync<IPopup>(Config("C"));
  test.Frames(2);
  gate->Fail("B");
  test.Frames(2);
  gate->Release("C");
  test.Frames(5);
  EXPECT_EQ(MessageOf(missing.Error()), "Could not instantiate and cast view B to Zelkor.UI.AUIView");
  EXPECT_EQ(MessageOf(wrong.Error()), "Could not cast page C to AUIView");
  EXPECT_EQ(ui.GetCurrentPage(), a);
  EXPECT_TRUE(a->isShown);
  EXPECT_FALSE(test.IsInputBlocked());
  EXPECT_EQ(test.root->PagesHolder()->ChildCount(), 1u);
}

TEST_F(ViewsTest, PreloadedAndReusableOnesAreUsedAgain) {
  const auto preloading = ui.PreloadPageAsync(Config("A"));
  Load("A");
  const Ref<AUIView> a = test.Await(preloading);
  EXPECT_EQ(test.TakeEvents(), Names());
  // No load is released here: the preloaded view comes from the map.
  EXPECT_EQ(test.Await(ui.SetPageAsync(Config("A"))), a);

  const Ref<AUIView> b = Set(Config("B", true));
  test.Frames(5);
  EXPECT_FALSE(a);  // a preloaded one that isn't reusable goes after its first use
  test.TakeEvents();
  const auto again = Config("B", true);
  // The same key finds the page that is up, which takes the new configuration but isn't shown
  // again.
  EXPECT_EQ(test.Await(ui.SetPageAsync(again)), b);
  EXPECT_EQ(b->baseConfig, again);
  EXPECT_EQ(test.TakeEvents(), Names());
  Set(Config("C"));
  // A kept page has its object left on; switching it off belongs to Release.
  EXPECT_TRUE(b->IsActiveAndEnabled());
  EXPECT_EQ(test.Await(ui.SetPageAsync(again)), b);
  EXPECT_TRUE(test.log.empty());
}

TEST_F(ViewsTest, HudsHaveTheirLayers) {
  const auto low = ui.ShowHUDAsync(Config("A")), high = ui.ShowHUDAsync(Config("B"), true);
  EXPECT_FALSE(test.IsInputBlocked());
  Load("A");
  gate->Release("B");
  EXPECT_EQ(low.Result()->Transform().Parent(), test.root->PageHudsHolder());
  EXPECT_EQ(high.Result()->Transform().Parent(), test.root->PopupHudsHolder());
  const Ref<AUIView> hud = low.Result();
  test.Await(ui.HideHUDAsync(hud));
  test.Await(ui.HideHUDAsync({}));
  // Release switches the HUD off with one update and destroys it a frame later, hence two single
  // steps.
  test.Frames();
  EXPECT_TRUE(hud);
  EXPECT_FALSE(hud->Owner().IsActive());
  test.Frames();
  EXPECT_FALSE(hud);
  EXPECT_EQ(test.TakeEvents(), Names());
  EXPECT_TRUE(test.log.empty());
}

TEST_F(ViewsTest, WhatLoadsForADestroyedOwnerEnds) {
  const auto page = ui.SetPageAsync(Config("A"));
  const auto hud = ui.ShowHUDAsync(Config("B"));
  test.Frames(2);
  // The parent goes while both loads are held, so there's nowhere to put what arrives.
  DestroyNow(&test.root->Owner());
  gate->Release("A");
  gate->Release("B");
  test.Frames(2);
  EXPECT_TRUE(page.IsFaulted());
  EXPECT_TRUE(hud.IsFaulted());
  EXPECT_EQ(AssetLoader::Current().UseCount("A"), 0);
}

// Opening and Closing end by themselves at their exit times, 0.3 and 0.2, and carry the behaviours
// that report it; Hidden and Shown wait for a trigger.
constexpr const char* kStates = R"({"parameters": [{"name": "Open"}, {"name": "Close"}], "layers": [{"states": [
  {"name": "Hidden", "transitions": [{"to": "Opening", "when": ["Open"]}]},
  {"name": "Opening", "transitions": [{"to": "Shown", "exitTime": 0.3}],
   "behaviours": [{"type": "Zelkor.UI.EngineAnimatedStateMachineBehaviorOpen"}]},
  {"name": "Shown", "transitions": [{"to": "Closing", "when": ["Close"]}]},
  {"name": "Closing", "transitions": [{"to": "Hidden", "exitTime": 0.2}],
   "behaviours": [{"type": "Zelkor.UI.EngineAnimatedStateMachineBehaviorClose"}]}]}]})";

TEST(EngineAnimationControllerTest, ViewsFollowTheirAnimator) {
  TestUi test{{{"States.animator.json", kStates},
               {"A.template.json", R"({"rect": {}, "components": [{"type": "engine.Animator", "graph": "States"},
                   {"type": "Zelkor.UI.EngineAnimationController"}, {"type": "Test.AnimatorHud"}]})"}}};
  TypeRegistry::Current().Add<AnimatorHud>();
  // The graph has to run although scaled time stands still.
  Time().timeScale = 0;
  const Ref<AUIView> hud = test.Await(test.ui->ShowHUDAsync(New<GenericAssetConfig>("A", true)));
  const auto group = hud->Get<CanvasGroup>();
  // Seen from the start of the opening, as the base Show runs before the trigger.
  EXPECT_EQ(group->Alpha(), 1);
  const Task<> shown = hud->Show();
  test.Seconds(0.4);
  EXPECT_EQ(hud->Get<Animator>()->State().name, "Shown");
  const Task<> hidden = test.ui->HideHUDAsync(hud);
  // Half of the 0.2 for Closing, so the base Hide hasn't run yet.
  test.Seconds(0.1);
  EXPECT_TRUE(group->IsInteractable());
  while (hud->Get<Animator>()->State().name != "Hidden") test.Frames();
  EXPECT_EQ(group->Alpha(), 1);  // its last pose is seen
  test.Frames();
  EXPECT_EQ(group->Alpha(), 0);
  EXPECT_TRUE(hidden.IsCompletedSuccessfully());
  EXPECT_TRUE(test.log.empty());
}

}  // namespace
}  // namespace vantor
