// Buttons and bars on a phone with a notch, to look at: saved as components_sample.png where the tests run.
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/interface/Image.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/RoundedImage.h"
#include "engine/interface/Testing.h"
#include "engine/picture/Rendering.h"
#include "ui/components/ButtonView.h"
#include "ui/components/ProgressBarView.h"
#include "ui/components/SafeAreaContainer.h"

namespace vantor {
namespace {

using namespace engine;

// Shifts bind tighter than the mask, so each byte is taken out before it is scaled: 0xFFB02E gives
// 255, 176 and 46, or about 1, 0.69 and 0.18.
constexpr Color Hex(uint32_t rgb) {
  return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
          static_cast<float>(rgb & 255) / 255, 1};
}

TEST(ComponentsSample, KeepsToTheSafeArea) {
  TestScreen test;
  Content& content = Content::Current();
  content.Mount(Content::ProjectFolder());
  Screen& screen = Device::Current().screen;
  screen.SetSize(1080, 2340);
  // Leaves 70 pixels free below and 130 above, as 70 + 2140 = 2210 of 2340. The notch drawn from
  // 2260 up and the swipe bar that ends at 38 both lie outside it.
  screen.safeArea = {0, 70, 1080, 2140};
  test.Frames();

  // Stretches a rectangle over its parent. The size delta is taken off the whole width and height,
  // so with the centred pivot a margin of 60 leaves 30 on each side.
  const auto fill = [](RectTransform& rect, float margin = 0) {
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetPivot({0.5f, 0.5f});
    rect.SetAnchoredPosition({});
    rect.SetSizeDelta({-margin, -margin});
  };
  auto& back = test.Add<Image>("Back", {});
  back.SetColor(Hex(0x232E66));
  fill(*back.RectTransform());
  auto& notch = test.Add<RoundedImage>("Notch", {340, 2260, 400, 120});
  notch.SetColor(kBlack);
  notch.SetRadius(50);
  auto& swipe = test.Add<RoundedImage>("Swipe", {360, 24, 360, 14});
  swipe.SetRadius(7);

  auto& safe = test.Add<SimpleSafeAreaContainer>("Safe area", {});
  fill(*safe.RectTransform());
  // The edge is drawn on the container's own object, so the picture shows where the safe area
  // ends.
  auto& edge = safe.Owner().Add<RoundedImage>();
  edge.SetColor(Hex(0xE98A55));
  edge.SetEdgeWidth(5);
  edge.SetRadius(30);
  // As a child of the safe area, the column keeps the buttons and bars inside it without knowing
  // about the notch.
  auto& column = test.AddRect("Column", {}, &safe.Transform());
  fill(column, 60);
  auto& layout = column.Owner().Add<VerticalLayout>();
  layout.SetSpacing(64);
  layout.SetAlignment(Alignment::MiddleCenter);

  std::vector<Ref<ButtonView>> buttons;
  // The first entry spells out the pair, which gives the list its type; the others can then be
  // plain braces.
  for (const auto& [text, color] :
       {std::pair("Play", 0x58C95F), {"Shop", 0xFFB02E}, {"Pressed", 0x4C8DF0}, {"Disabled", 0xF2604F}}) {
    const auto button = content.Load<Template>("ui/TextButton")->Instantiate(&column)->Get<ButtonView>();
    button->SetText(text);
    button->SetColor(Hex(static_cast<uint32_t>(color)));
    buttons.push_back(button);
  }
  buttons[3]->SetEnabled(false);
  for (const float progress : {0.0f, 0.03f, 0.42f, 1.0f}) {
    const auto bar = content.Load<Template>("ui/ProgressBar")->Instantiate(&column);
    // The bars take half a second, and the picture is taken after a whole one, so it shows them at
    // their goals.
    bar->Get<ProgressBarView>()->SetProgress(progress, 0.5f);
  }
  // The layout has to place the buttons before their corners are read. Corners 0 and 2 lie
  // opposite each other, so half their sum is the middle of the button.
  test.Frames();
  Vector3 corners[4];
  buttons[2]->RectTransform()->WorldCorners(corners);
  // Never released, so that the button is still held down, and smaller than its full size, in the
  // picture and in the check below.
  test.Press(test.canvas->ToScreen((corners[0] + corners[2]) / 2));
  test.Seconds(1);
  SavePng(testing::TempDir() + "components_sample.png", test.Await(Rendering::Current().TakePicture()));
  EXPECT_LT(buttons[2]->Transform().LocalScale().x, 1);
  // The message is put together only when the check fails, so front() is not called on an empty
  // log.
  EXPECT_TRUE(test.log.empty()) << test.log.front().text;
}

}  // namespace
}  // namespace vantor
