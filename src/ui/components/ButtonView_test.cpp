/*
 * Tests the button as players meet it: loaded from a template, touched on a test screen, with
 * sounds and haptics recorded. The fixture puts it below a canvas group, counts its clicks and
 * notes the id of each clip that starts. The services are not started until a test calls
 * StartServices, because the click sound depends on their status.
 */
#include "ui/components/ButtonView.h"

#include <gtest/gtest.h>

#include "core/services/Testing.h"
#include "engine/content/Content.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/interface/Testing.h"
#include "engine/picture/Sprite.h"
#include "engine/sound/AudioDevice.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Testing.h"
#include "engine/types/Json.h"
#include "ui/sound/AudioService.h"

namespace vantor {
namespace {

using namespace engine;

constexpr Vector2 kButton{540, 960};  // in the middle of the screen

// A button of the game's own content, below a group, with the game's sounds.
class ButtonViewTest : public testing::Test {
 protected:
  ButtonViewTest() {
    Content::Current().Mount(Content::ProjectFolder());
    AudioDevice::Current().Started.Add([this](const AudioSource& source) { heard.push_back(source.Clip()->Id()); });
    group = &test.Add<CanvasGroup>("Group", {0, 0, 1080, 1920});
    button = Content::Current().Load<Template>("ui/TextButton")->Instantiate(&group->Transform())->Get<ButtonView>();
    button->OnClick.Add([this] { ++clicks; });
  }
  void StartServices() {
    // The sound needs both: a status of at least INITIALIZED and a service that can be found.
    Serve<AudioService>(test);
    ServicesManager::Instance().SetStatus(ServicesLocatorStatus::INITIALIZED);
  }
  // The movement for a press shrinks the button, so a value below 1 means that it is down.
  float Scale() const { return button->Transform().LocalScale().x; }

  TestScreen test;
  HapticRecorder& motor = HapticRecorder::Install();
  Ref<CanvasGroup> group;
  Ref<ButtonView> button;
  int clicks = 0;
  std::vector<std::string> heard;
};

TEST_F(ButtonViewTest, IsPressedSeenHeardAndFelt) {
  // This tap counts and is felt, but not heard. That is why the end of the test expects two haptic
  // patterns and one sound.
  test.Tap(kButton);
  EXPECT_EQ(clicks, 1);
  EXPECT_TRUE(heard.empty());  // the services have not started
  StartServices();
  test.Press(kButton);
  test.Seconds(0.2);
  EXPECT_LT(Scale(), 0.95f);
  // A click comes with the release, so holding the button adds none.
  EXPECT_EQ(clicks, 1);
  test.Release(kButton);
  EXPECT_EQ(clicks, 2);
  test.Seconds(0.5);
  EXPECT_EQ(Scale(), 1);
  EXPECT_EQ(heard, std::vector<std::string>{"sounds/Click"});
  EXPECT_EQ(motor.patterns, std::vector(2, HapticPattern::LightImpact));
  EXPECT_TRUE(test.log.empty()) << test.log.front().text;
}

TEST_F(ButtonViewTest, StaysSilentWhenItCantBeTouched) {
  StartServices();
  struct Case {
    bool enabled, interactable;
    float alpha;
    int clicks;
  };
  // A case that allows touches gives two clicks, one from the release and one from Click. Alpha
  // 0.001 is still above 0 and belongs to them.
  for (const Case& c :
       {Case{false, true, 1, 0}, Case{true, false, 1, 0}, Case{true, true, 0, 0}, Case{true, true, 0.001f, 2}}) {
    // All three conditions are set in each round, so nothing is left over from the case before.
    button->SetEnabled(c.enabled);
    group->SetInteractable(c.interactable);
    group->SetAlpha(c.alpha);
    clicks = 0;
    heard.clear();
    motor.patterns.clear();
    test.Press(kButton);
    test.Seconds(0.2);
    EXPECT_EQ(Scale() < 1, c.clicks > 0);
    test.Release(kButton);
    button->Click();
    // Leaves the movement up time to end, so the next case starts from the full size.
    test.Seconds(0.5);
    EXPECT_EQ(button->CanBeTouched(), c.clicks > 0);
    EXPECT_EQ(clicks, c.clicks);
    EXPECT_EQ(heard.size(), static_cast<size_t>(c.clicks));
    EXPECT_EQ(motor.patterns.size(), static_cast<size_t>(c.clicks));
  }
}

TEST_F(ButtonViewTest, IsJudgedOnceInAFrame) {
  button->Click();
  group->SetInteractable(false);
  // The first click has already asked the groups in this frame, so this one still passes on the
  // kept answer. After Frames they are asked again, and the third click is refused.
  button->Click();
  EXPECT_EQ(clicks, 2);
  test.Frames();
  button->Click();
  EXPECT_EQ(clicks, 2);
}

TEST_F(ButtonViewTest, MayBeDestroyedByItsClick) {
  // Destroys the button in the middle of OnClicked, which only works while Click itself holds on
  // to it. The fixture's Ref is empty afterwards.
  button->OnClick.Add([this] { DestroyNow(&button->Owner()); });
  button->Click();
  EXPECT_FALSE(button);
}

TEST_F(ButtonViewTest, ComesUpAgainWhenItIsSwitchedOffWhilePressed) {
  test.Press(kButton);
  test.Seconds(0.2);
  // The press is still remembered, so the release plays the movement up, while OnClicked refuses
  // the click.
  button->SetEnabled(false);
  test.Release(kButton);
  test.Seconds(0.5);
  EXPECT_EQ(Scale(), 1);
  EXPECT_EQ(clicks, 0);
}

// As in a popup that is kept for its next use.
TEST_F(ButtonViewTest, DoesNotComeBackPressed) {
  // The short hold catches the movement down much nearer to its start than the long one.
  for (const float held : {0.02f, 0.2f}) {
    test.Press(kButton);
    test.Seconds(held);
    button->Owner().SetActive(false);
    // The object is inactive by now, so it is OnDisable that has to bring the button up.
    test.Release(kButton);
    test.Seconds(0.5);
    button->Owner().SetActive(true);
    EXPECT_EQ(Scale(), 1) << held;
  }
}

TEST_F(ButtonViewTest, ShowsThatItIsDisabled) {
  const Color usual{1, 0.5f, 0, 1}, grey{0.5f, 0.5f, 0.5f, 1};
  button->SetColor(usual);
  // Nothing has been saved yet, so enabling must not change the colour.
  button->SetEnabled(true);
  EXPECT_EQ(button->Color(), usual);
  button->SetEnabled(false);
  EXPECT_EQ(button->Color(), grey);
  // The second call finds a grey image and must not take grey for the usual colour.
  button->SetEnabled(false);
  button->SetEnabled(true);
  EXPECT_EQ(button->Color(), usual);

  button->SetText("Go");
  EXPECT_EQ(button->Text(), "Go");
}

TEST_F(ButtonViewTest, CanHaveAPictureForBeingDisabled) {
  // Loads the asset that a JSON reference names. This way the test can set a private field through
  // the type description, as content does.
  struct Assets : ReadContext {
    Ptr<Shared> Resolve(const JsonValue& reference, const TypeInfo&) override {
      return Content::Current().LoadAsset(*reference.Text());
    }
  } assets;
  const JsonDocument plaque(R"({"_disabledSprite": "ui/Plaque"})");
  ReadFields(TypeInfoOf<ButtonView>(), button.Get(), plaque.Root(), assets);
  const auto usual = button->Sprite();
  const Color color = button->Color();
  button->SetEnabled(false);
  EXPECT_EQ(button->Sprite()->Id(), "ui/Plaque");
  // With a picture for the disabled state, SetEnabled returns before it comes to the colour.
  EXPECT_EQ(button->Color(), color);
  button->SetEnabled(true);
  EXPECT_EQ(button->Sprite(), usual);
}

}  // namespace
}  // namespace vantor
