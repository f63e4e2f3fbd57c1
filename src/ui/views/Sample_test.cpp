// Opens one of everything as a player sees it, touches it, and saves pictures on the way as views_sample_*.png, where
// the tests run.
#include <gtest/gtest.h>

#include "engine/picture/Rendering.h"
#include "engine/sound/AudioDevice.h"
#include "engine/sound/AudioSource.h"
#include "engine/types/Describe.h"
#include "ui/sound/AudioService.h"
#include "ui/views/GenericPageView.h"
#include "ui/views/GenericPopupView.h"
#include "ui/views/Testing.h"

namespace vantor {

using namespace engine;

// The view behind the template below: it adds nothing of its own to its base and exists so that
// the test has a HUD class to ask for by type.
class SampleHud : public ZelTweenAnimatedHUDView<GenericAssetConfig> {
 public:
  // This name has to match the component type "Test.Hud" in kHud, which is how the template gets
  // its view.
  static void Describe(TypeBuilder& type) { type.Class<SampleHud>("Test.Hud").Base<IHUD>(); }
};

namespace {

using Names = std::vector<std::string>;

// The show sequence finds the board through its id, so "#board" and "id": "board" have to change
// together. The board starts at y 200, above the top edge that the HUD is anchored to, and comes
// down to y -110 in 0.3 seconds.
constexpr const char* kHud = R"({
  "name": "Hud", "rect": {"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "sizeDelta": [0, 0]},
  "components": [
    {"type": "Test.Hud"},
    {"type": "Zelkor.UI.ZelTweenAnimationController", "ShowSequence": {"tweenDatas": [
      {"Target": "#board", "AnimationType": "Move", "From": [0, 200, 0], "To": [0, -110, 0], "Duration": 0.3,
       "EaseType": "OutBack"}]}}],
  "children": [{
    "name": "Board", "id": "board", "rect": {"sizeDelta": [520, 148]},
    "components": [{"type": "engine.Image", "sprite": "ui/Plaque"}],
    "children": [{
      "name": "Text", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "anchoredPosition": [0, 5], "sizeDelta": [0, 0]},
      "components": [{
        "type": "engine.Label", "text": "Platform 9", "color": "#FFF3D6", "fontMaterial": "ui/Lettering",
        "style": {"font": "ui/Fredoka", "size": 56, "horizontal": "Center", "vertical": "Middle"}}]}]}]})";

class ViewsSample : public testing::Test {
 protected:
  // SampleHud has to be registered before the test shows the HUD. The handler notes the clip of
  // each sound as it starts, so the order in the list is the order in which the sounds began.
  ViewsSample() {
    TypeRegistry::Current().Add<SampleHud>();
    Serve<AudioService>(test);
    ServicesManager::Instance().SetStatus(ServicesLocatorStatus::INITIALIZED);
    AudioDevice::Current().Started.Add([this](const AudioSource& source) { sounds.push_back(source.Clip()->Id()); });
  }
  void TakePicture(const std::string& name) {
    const Task<Bitmap> picture = Rendering::Current().TakePicture();
    SavePng(testing::TempDir() + "views_sample_" + name + ".png", test.Await(picture));
  }
  // A part of the popup on top, once that has come.
  void Touch(std::string_view part) {
    // Gives the popup on top time to finish coming, or the one above it time to go, so callers
    // needn't wait between two touches.
    test.Seconds(0.7);
    const Transform* found = nullptr;
    // Later children lie higher, so the last shown popup decides. Children without an IPopup, such
    // as the background layer, are passed over. If the top popup lacks the part, found becomes
    // null again even when a lower popup has it.
    for (const Transform* child : test.root->PopupsHolder()->Children()) {
      const auto popup = child->Get<IPopup>();
      if (popup && popup->isShown) found = child->Find(part);
    }
    // A failed ASSERT returns from Touch alone: the test that called it goes on without the tap.
    ASSERT_TRUE(found != nullptr) << part;
    test.Tap(found->Owner());
  }
  // Declared before test and therefore destroyed after it: the sound handler writes here for as
  // long as the application runs.
  Names sounds;
  TestUi test{{{"Hud.template.json", kHud}}};
};

TEST_F(ViewsSample, ScreensComeAndGoByTouch) {
  using Message = GenericPopupView::Config;
  UIService& ui = *test.ui;
  test.Await(ui.SetPageAsync<GenericPageView>(New<GenericPageView::Config>()));
  const Ref<SampleHud> hud = test.Await(ui.ShowHUDAsync<SampleHud>(New<GenericAssetConfig>("Hud")));
  // The await above ends when the HUD is there, not when it has come to rest. Half a second covers
  // its tween of 0.3 seconds.
  test.Seconds(0.5);
  TakePicture("page");

  Names heard;
  // The callbacks refer to heard and keep just the pointer to the text, so they need string
  // literals and must not run after the test body has ended.
  const auto note = [&](const char* what) { return [&heard, what] { heard.push_back(what); }; };
  const Task<bool> answer = ui.PromptPopupAsync<GenericPopupView>(New<Message>(
      "Next station",
      "The train to the <color=#D8731A>Amber Valley</color> leaves in three minutes. Are all wagons ready?",
      "All aboard!", true, note("accepted"), note("cancelled")));
  // Five frames are meant to catch the popup in the middle of its animation; the next picture
  // shows it at rest.
  test.Frames(5);
  TakePicture("coming");
  test.Seconds(0.6);
  TakePicture("popup");
  ui.EnqueuePopup(New<Message>("Wait!", "The stoker is still asleep.", "Wake him", false, note("awake")));
  test.Seconds(0.6);
  TakePicture("stacked");
  // The popup that came second lies on top, so Ok answers "Wait!" and Close then reaches the
  // question below it. That gives "awake" before "cancelled", and false as the answer to the
  // prompt.
  Touch("Panel/Ok");
  Touch("Panel/Close");
  test.Seconds(0.7);
  EXPECT_FALSE(answer.Result());
  EXPECT_EQ(heard, (Names{"awake", "cancelled"}));
  // One sound for the page and a whoosh for each of the two popups, then two sounds for each
  // closing: a click for Ok or a back sound for Close, followed by the popup going away.
  EXPECT_EQ(sounds, (Names{"sounds/Page", "sounds/Whoosh", "sounds/Whoosh", "sounds/Click", "sounds/Away",
                           "sounds/Back", "sounds/Away"}));
  const std::string shown = "show_popup GenericPopupStackView", closed = "close_popup GenericPopupStackView";
  // The HUD leaves no event, and the page has none for closing because it is still open. Taking
  // the events also empties the list.
  EXPECT_EQ(test.TakeEvents(), (Names{"open_menu GenericPageView", shown, shown, closed, closed}));

  // Both popups are asked for before the batch is finished, so they come one after the other and
  // not stacked: the first Ok closes "First class", and the second one needs "Second class" to
  // have come up by then.
  ui.StartQueuingPopups();
  ui.EnqueuePopup(New<Message>("First class", "A ticket for the dining car.", "Take it", false, note("first")));
  ui.EnqueuePopup(New<Message>("Second class", "And one for your dog.", "Woof", false, note("second")));
  const Task<> batch = ui.FinishQueuingPopups();
  Touch("Panel/Ok");
  test.Frames(12);
  TakePicture("batch");
  Touch("Panel/Ok");
  test.Await(batch);
  EXPECT_EQ(heard.back(), "second");
  // The four are "awake", "cancelled", "first" and "second", so no callback ran twice.
  EXPECT_EQ(heard.size(), 4u);

  test.Await(ui.HideHUDAsync(hud));
  test.Seconds(0.5);
  TakePicture("end");
  // EnqueuePopup hands back no task, so a failure in it would show up here, in the log.
  EXPECT_TRUE(test.log.empty());
}

}  // namespace
}  // namespace vantor
