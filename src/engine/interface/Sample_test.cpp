// A screen with one of everything, to look at: it is saved for two phones as interface_sample_*.png, where the tests
// run.
#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Dropdown.h"
#include "engine/interface/InterfaceTweens.h"
#include "engine/interface/Label.h"
#include "engine/interface/LayoutElement.h"
#include "engine/interface/LayoutGroup.h"
#include "engine/interface/Mask.h"
#include "engine/interface/MeshEffects.h"
#include "engine/interface/RoundedImage.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/Slider.h"
#include "engine/interface/TextField.h"
#include "engine/interface/Toggle.h"
#include "engine/picture/Rendering.h"
#include "engine/system/Device.h"

namespace engine {
namespace {

// Takes 0xRRGGBB and brings each byte to 0 to 1: 0xffc44d gives 1, 196 / 255 = 0.77 and 77 / 255 =
// 0.30. The shift binds tighter than the mask, so no parentheses are needed.
constexpr Color Hex(uint32_t rgb, float alpha = 1) {
  return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
          static_cast<float>(rgb & 255) / 255, alpha};
}

// Makes a child of `parent` that has a rectangle. Between spread anchors `size` is a difference
// from the parent's size, so negative values leave a margin; where both anchors are the same point
// it is the size itself.
RectTransform& MakeRect(std::string name, Transform& parent, Vector2 anchorMin, Vector2 anchorMax, Vector2 size) {
  RectTransform& rect = *SceneObject::CreateRect(std::move(name), &parent)->RectTransform();
  rect.SetAnchors(anchorMin, anchorMax);
  rect.SetSizeDelta(size);
  return rect;
}

// Hands back the image, so that callers can go on to set its fill amount or edge width.
RoundedImage& Panel(RectTransform& rect, Color color, float radius) {
  auto& image = rect.Owner().Add<RoundedImage>();
  image.SetColor(color);
  image.SetRadius(radius);
  return image;
}

Label& Text(RectTransform& rect, std::string text, float size, Color color = kWhite,
            HorizontalAlignment horizontal = HorizontalAlignment::Center) {
  auto& label = rect.Owner().Add<Label>();
  TextStyle style;
  style.size = size;
  style.horizontal = horizontal;
  style.vertical = VerticalAlignment::Middle;
  label.SetStyle(style);
  label.SetText(std::move(text));
  label.SetColor(color);
  // Labels lie on buttons and fields here. A touch has to pass through them to the control
  // beneath.
  label.SetTakesPointers(false);
  return label;
}

// A flexible height of 0 keeps the element out of the sharing of spare height, which is left to
// the list further down.
LayoutElement& Height(RectTransform& rect, float height) {
  auto& element = rect.Owner().Add<LayoutElement>();
  element.SetHeight({.preferred = height, .flexible = 0});
  return element;
}

// Builds the whole screen in code, lets it settle, then takes a picture at each of two sizes. The
// pictures are for the eye; what the test itself checks is that nothing was logged on the way.
TEST(Sample, ShowsOneOfEverything) {
  TestApp test;
  const Ref<SceneObject> root = SceneObject::CreateRect("Canvas");
  root->Add<Canvas>();
  Transform& screen = root->Transform();

  auto& back = MakeRect("Back", screen, {0, 0}, {1, 1}, {0, 0}).Owner().Add<Image>();
  auto& sky = back.Owner().Add<GradientEffect>();
  sky.SetColors(Hex(0x2b3a67), Hex(0x141a2e));

  RectTransform& column = MakeRect("Column", screen, {0, 0}, {1, 1}, {-96, -160});
  auto& layout = column.Owner().Add<VerticalLayout>();
  layout.SetSpacing(36);
  layout.SetControlsSize(true, true);
  // Entries fill the column's width but aren't stretched in height. Each therefore needs a height
  // of its own, from its text or from a LayoutElement.
  layout.SetExpands(true, false);

  RectTransform& title = MakeRect("Title", column, {0, 0}, {1, 1}, {});
  Label& titleText = Text(title, "Sample <color=#FFC44D>Menu</color>", 92);
  // One material with outline and shadow, used for the title, the button texts and the percentage.
  auto letters = New<FontMaterial>();
  letters->outlineColor = Hex(0x0d1122);
  letters->outlineWidth = 0.06f;
  letters->shadowColor = {0, 0, 0, 0.5f};
  titleText.SetFontMaterial(letters);

  RectTransform& card = MakeRect("Card", column, {0, 0}, {1, 1}, {});
  Panel(card, Hex(0x232c4d), 40);
  card.Owner().Add<Shadow>().SetOffset({0, -10});
  Height(card, 300);
  Text(MakeRect("Text", card, {0, 0}, {1, 1}, {-80, -60}),
       "<b>Three scripts</b> in one label:\nこんにちは 你好 안녕하세요\n<i>italic</i>, <u>underlined</u>, "
       "<size=60>large</size> and <color=#7BE495>green</color>.",
       44, Hex(0xdfe6ff), HorizontalAlignment::Left);

  RectTransform& buttons = MakeRect("Buttons", column, {0, 0}, {1, 1}, {});
  auto& row = buttons.Owner().Add<HorizontalLayout>();
  row.SetSpacing(32);
  row.SetControlsSize(true, true);
  row.SetExpands(true, true);
  Height(buttons, 150);
  // The colors are deduced as int, hence the cast before Hex.
  for (const auto& [name, color] :
       {std::pair("Play", 0x3ecf7a), std::pair("Open", 0xffb02e), std::pair("Off", 0x5b8def)}) {
    RectTransform& button = MakeRect(name, buttons, {0, 0}, {1, 1}, {});
    Panel(button, Hex(static_cast<uint32_t>(color)), 46);
    button.Owner().Add<GradientEffect>().SetColors(kWhite, {0.8f, 0.8f, 0.8f, 1});
    button.Owner().Add<Shadow>().SetColor({0, 0, 0, 0.35f});
    // The name is a plain character pointer here. Without the string_view, != would compare
    // addresses instead of letters. "Off" is the one button that shows the disabled look.
    button.Owner().Add<Button>().SetInteractable(std::string_view(name) != "Off");
    Text(MakeRect("Text", button, {0, 0}, {1, 1}, {0, 0}), name, 56).SetFontMaterial(letters);
  }

  RectTransform& sliderArea = MakeRect("Slider", column, {0, 0}, {1, 1}, {});
  Height(sliderArea, 64);
  // Spans the width at half the height of its area, less 64 units, and is 28 high. A radius of 14
  // makes its ends half circles.
  RectTransform& way = MakeRect("Way", sliderArea, {0, 0.5f}, {1, 0.5f}, {-64, 28});
  Panel(way, Hex(0x0d1122), 14);
  RectTransform& fill = MakeRect("Fill", way, {0, 0}, {1, 1}, {0, 0});
  Panel(fill, Hex(0xffc44d), 14);
  // The way's 28 units and these 36 make the handle 64 high, which fits the radius of 32.
  RectTransform& handle = MakeRect("Handle", way, {0, 0}, {1, 1}, {64, 36});
  Panel(handle, kWhite, 32);
  auto& slider = sliderArea.Owner().Add<Slider>();
  slider.SetParts(Ref(&fill), Ref(&handle));
  // The range comes before the value, so that 6.5 is meant within 0 to 10, which is 0.65 of the
  // way.
  slider.SetRange(0, 10);
  slider.SetValue(6.5f);

  RectTransform& progress = MakeRect("Progress", column, {0, 0}, {1, 1}, {});
  Height(progress, 60);
  Panel(progress, Hex(0x0d1122), 30);
  // 12 units less than its frame in both directions: 60 - 12 = 48 high, so the radius is 24 where
  // the frame has 30.
  RoundedImage& bar = Panel(MakeRect("Bar", progress, {0, 0}, {1, 1}, {-12, -12}), Hex(0x7be495), 24);
  bar.SetFillAmount(0.42f);
  Text(MakeRect("Text", progress, {0, 0}, {1, 1}, {0, 0}), "42%", 36).SetFontMaterial(letters);

  RectTransform& field = MakeRect("Field", column, {0, 0}, {1, 1}, {});
  Height(field, 110);
  Panel(field, Hex(0x0d1122), 24);
  // A second image of the same size and radius over the field draws the edge alone, 4 units wide,
  // and leaves the field's fill visible.
  Panel(MakeRect("Edge", field, {0, 0}, {1, 1}, {0, 0}), Hex(0x5b8def), 24).SetEdgeWidth(4);
  RectTransform& line = MakeRect("Line", field, {0, 0}, {1, 1}, {-64, 0});
  // Cuts off text that is longer than the line.
  line.Owner().Add<RectMask>();
  Label& written = Text(MakeRect("Text", line, {0, 0}, {1, 1}, {0, 0}), "", 48, kWhite, HorizontalAlignment::Left);
  auto& textField = field.Owner().Add<TextField>();
  textField.SetParts(Ref(&written), {});
  textField.SetText("Player 7");
  textField.Focus();

  RectTransform& list = MakeRect("List", column, {0, 0}, {1, 1}, {});
  // The one entry of the column with a flexible height: it takes what the others leave, but at
  // least 300 units.
  list.Owner().Add<LayoutElement>().SetHeight({.minimum = 300, .flexible = 1});
  Panel(list, Hex(0x1b2240), 40);
  list.Owner().Add<RectMask>();
  RectTransform& content = MakeRect("Content", list, {0, 1}, {1, 1}, {0, 0});
  // Hung up by its upper edge, the content grows downward when the fitter sets its height: 12 rows
  // of 110, 11 gaps of 16 and twice 24 of padding make 1544 units.
  content.SetPivot({0.5f, 1});
  auto& rows = content.Owner().Add<VerticalLayout>();
  rows.SetPadding({24, 24, 24, 24});
  rows.SetSpacing(16);
  rows.SetControlsSize(true, true);
  rows.SetExpands(true, false);
  content.Owner().Add<ContentFitter>().SetFit(Fit::Free, Fit::Preferred);
  for (int i = 1; i <= 12; ++i) {
    RectTransform& item = MakeRect("Item " + std::to_string(i), content, {0, 0}, {1, 1}, {});
    Panel(item, Hex(i % 2 != 0 ? 0x2b3560 : 0x313d6e), 20);
    Height(item, 110);
    Text(MakeRect("Text", item, {0, 0}, {1, 1}, {-64, 0}), "Row " + std::to_string(i), 44, Hex(0xdfe6ff),
         HorizontalAlignment::Left);
    // A radius of half the size makes a circle. It is anchored to the row's right edge and then
    // moved 60 units inward.
    RoundedImage& badge = Panel(MakeRect("Badge", item, {1, 0.5f}, {1, 0.5f}, {70, 70}), Hex(0xff6b6b), 35);
    badge.RectTransform()->SetAnchoredPosition({-60, 0});
  }
  auto& scroll = list.Owner().Add<ScrollView>();
  scroll.SetContent(Ref(&content));
  scroll.SetHorizontal(false);
  // The layouts need frames to give the content its height. Before that nothing is hidden, and
  // setting the scroll position would have no effect.
  test.Frames(3);
  // 1 is the upper end, so at 0.8 a fifth of the hidden height lies above the view.
  scroll.SetVerticalNormalizedPosition(0.8f);
  test.Frames(30);

  TweenFillAmount(bar, 0.75f, 0.2f);
  for (const auto& [width, height] : {std::pair(1080, 1920), std::pair(540, 1170)}) {
    Device::Current().screen.SetSize(width, height);
    // Gives the layouts time to arrange everything for the new size. In the first round the bar's
    // tween runs during these frames too.
    test.Frames(25);
    auto picture = Rendering::Current().TakePicture();
    // The picture arrives later, so Await has to come before saving. The width alone tells the
    // file names apart: two sizes of the same width would overwrite each other.
    SavePng(testing::TempDir() + "interface_sample_" + std::to_string(width) + ".png", test.Await(picture));
  }
  // The message is evaluated only when the check fails, and then the log has a first entry to
  // read.
  EXPECT_EQ(test.log.size(), 0u) << test.log[0].text;
}

}  // namespace
}  // namespace engine
