/*
 * Shows text popups in a test UI and checks how they look, how they close and what they answer.
 * The fixture keeps the running task in answer, so a test can look at it while the popup is up as
 * well as after it has gone. The tests move time on with test.Frames and test.Seconds between a
 * touch and its check. The later ones call for the popup again or close it at awkward moments.
 */
#include "ui/popups/TextPopup.h"

#include <gtest/gtest.h>

#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Label.h"
#include "engine/types/Records.h"
#include "ui/buttons/Testing.h"
#include "ui/popups/BlurredBackground.h"
#include "ui/popups/GamePopupVisual.h"
#include "ui/views/Testing.h"

namespace vantor {
namespace {

using namespace engine;

struct TextPopupTest : testing::Test {
  // The popup on top, as soon as it has come.
  Ref<TextPopupView> Ask(TextPopupBuilder builder) {
    answer = EnqueueTextPopupAsync(test.ui, std::move(builder));
    // Time for the popup to come. The task itself can't be awaited for this, as it ends when the
    // popup has gone.
    test.Seconds(0.8);
    const auto popups = test.root->PopupsHolder()->Owner().GetAllInChildren<TextPopupView>();
    return popups.empty() ? nullptr : popups.back();
  }
  // Names of the parts that players see.
  static std::string PartsOf(const Ref<TextPopupView>& popup) {
    std::string parts;
    // This list sets the order of the names in the result. "Panel/Buttons/Left" adds "Left ", with
    // a space behind the last name too. Each path must exist even when its part is hidden, since
    // Find's result is used unchecked.
    for (const char* part :
         {"Panel/Content/Message", "Panel/Content/Image", "Panel/Buttons/Left", "Panel/Buttons/Right", "Safe/Hint"}) {
      const Transform* found = popup->Transform().Find(part);
      if (found->Owner().IsActive()) parts += std::string(part).substr(std::string(part).rfind('/') + 1) + " ";
    }
    return parts;
  }
  void TapBeside() {
    // Press and release are in different frames, as with a real touch.
    Input::Current().PressPointer(0, {540, 60});
    test.Frames();
    Input::Current().ReleasePointer(0, {540, 60});
    test.Seconds(0.8);
  }
  TestUi test;
  // Declared after test, so it is destroyed first, while the UI still exists.
  Task<ETextPopupResult> answer;
};

GameButtonBuilder Button(const char* text) { return GameButtonBuilder().Text(text); }

TEST_F(TextPopupTest, AnswersHowItWasClosed) {
  auto popup =
      Ask(TextPopupBuilder().Title("Leave?").Message("Now?").LeftButton(Button("Yes")).RightButton(Button("No")));
  EXPECT_EQ(PartsOf(popup), "Message Left Right ");
  // TapToClose wasn't asked for, so this touch changes nothing.
  TapBeside();
  EXPECT_FALSE(answer.IsCompleted());
  test.Tap(popup->Transform().Find("Panel/Buttons/Right")->Owner());
  EXPECT_FALSE(answer.IsCompleted());  // it still goes
  test.Seconds(0.8);
  EXPECT_EQ(answer.Result(), ETextPopupResult::RightButton);
  EXPECT_FALSE(popup);

  popup = Ask(TextPopupBuilder().TapToClose());
  EXPECT_EQ(PartsOf(popup), "Hint ");
  EXPECT_EQ(popup->Transform().Find("Panel/Title/Text")->Get<Label>()->Text(), "Telegram");
  TapBeside();
  EXPECT_EQ(answer.Result(), ETextPopupResult::TapToClose);

  // Button comes last in the chain and takes away the right button set before it, so "Gone" isn't
  // among the parts.
  popup = Ask(TextPopupBuilder().Sprite("ui/Moon").TapToClose("").RightButton(Button("Gone")).Button(Button("Yes")));
  EXPECT_EQ(PartsOf(popup), "Image Left ");
  TapBeside();
  EXPECT_FALSE(answer.IsCompleted());
  popup->Close();
  test.Seconds(0.8);
  EXPECT_EQ(answer.Result(), ETextPopupResult::TapToClose);
  EXPECT_TRUE(test.log.empty()) << test.log.front().text;
}

TEST_F(TextPopupTest, DataMayDescribeAButtonThatIsNotShown) {
  const auto builder = FromJson<TextPopupBuilder>(
      R"({"_hasLeftButton": true, "_leftButton": {"_text": "Go"}, "_hasRightButton": false, "_rightButton": {}})");
  EXPECT_EQ(builder.LeftButton()->Text(), "Go");
  EXPECT_FALSE(builder.RightButton());
}

// Most popups of the game are kept, and come again.
TEST_F(TextPopupTest, LooksTheSameTheSecondTime) {
  // TextPopupConfig itself says that it isn't reusable, so a popup to be shown twice needs this
  // override.
  struct Kept : TextPopupConfig {
    using TextPopupConfig::TextPopupConfig;
    bool IsReusable() const override { return true; }
  };
  Ref<TextPopupView> popup;
  for (int i = 0; i < 2; ++i) {
    const auto next = test.Await(test.ui->EnqueuePopupAsync<TextPopupView>(New<Kept>(TextPopupBuilder().TapToClose())));
    // The config is new in each round, but from the second round on the view has to be the same
    // object.
    EXPECT_TRUE(!popup || popup == next);
    popup = next;
    test.Seconds(1);
    for (const char* part : {"", "Behind/Shade", "Panel", "Safe/Hint"}) {
      // The empty path stands for the popup itself.
      const Transform* found = *part ? popup->Transform().Find(part) : &popup->Transform();
      EXPECT_EQ(found->Get<CanvasGroup>()->Alpha(), 1) << part;
      EXPECT_EQ(found->LocalScale(), kOne) << part;
    }
    EXPECT_EQ(popup->GetInChildren<BlurredBackground>()->Color(), kWhite);
    TapBeside();
    EXPECT_EQ(popup->Get<CanvasGroup>()->Alpha(), 0);
    EXPECT_FALSE(popup->GetInChildren<BlurredBackground>(true)->IsEnabled());
  }
}

// As the pause window is, when its question can't be asked.
TEST_F(TextPopupTest, ComesBackWhileItLeaves) {
  const Ref<TextPopupView> popup = Ask(TextPopupBuilder().LeftButton(Button("Yes")));
  const auto visual = popup->Get<GamePopupVisual>();
  // Show interrupts Hide 0 to 14 frames after its start. Neither is awaited, so the two overlap,
  // and the popup must still end up visible and open to touches.
  for (int frames = 0; frames < 15; ++frames) {
    visual->Hide(popup).Forget();
    test.Frames(frames);
    visual->Show(popup).Forget();
    test.Seconds(1);
    const auto group = popup->Get<CanvasGroup>();
    EXPECT_TRUE(group->Alpha() == 1 && group->IsInteractable() && group->BlocksPointers()) << frames;
  }
}

TEST_F(TextPopupTest, CanBeClosedWhileItComes) {
  answer = EnqueueTextPopupAsync(test.ui, TextPopupBuilder());
  Ref<TextPopupView> popup;
  // Goes frame by frame, so that Close comes as soon as isShown is set, and gives up after 50
  // rounds.
  for (int i = 0; i < 50 && !(popup && popup->isShown); ++i) {
    test.Frames();
    popup = test.root->PopupsHolder()->Owner().GetInChildren<TextPopupView>();
  }
  popup->Close();
  test.Seconds(1);
  EXPECT_TRUE(answer.IsCompletedSuccessfully());
  EXPECT_FALSE(popup);
  EXPECT_FALSE(test.IsInputBlocked());
}

}  // namespace
}  // namespace vantor
