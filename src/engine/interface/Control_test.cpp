/*
 * Drives controls through simulated touches and keys on a test screen, then checks their values,
 * their looks and what their listeners heard. Add puts a control with an image on the screen, and
 * the tests tap, drag or type at screen positions and let time or frames pass before they look.
 * Several tests go on from the state that their earlier steps left, so the order of the steps
 * matters.
 */
#include "engine/interface/Control.h"

#include <gtest/gtest.h>

#include "engine/interface/Button.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Dropdown.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Slider.h"
#include "engine/interface/Testing.h"
#include "engine/interface/TextField.h"
#include "engine/interface/Toggle.h"

namespace engine {
namespace {

class ControlTest : public testing::Test {
 protected:
  template <class T>
  T& Add(Rect place) {
    T& control = screen.Add<T>("control", place);
    // The image gives the pointer something to hit and is the graphic that TargetGraphic falls
    // back to. Owner() depends on T, hence the word template.
    control.Owner().template Add<Image>();
    return control;
  }
  TestScreen screen;
};

TEST_F(ControlTest, ButtonsShowWhetherTheyReact) {
  Button& button = Add<Button>({0, 0, 100, 100});
  const Ref<Graphic> graphic = button.TargetGraphic();
  int clicks = 0;
  button.onClick.Add([&] { ++clicks; });
  screen.Press({50, 50});
  // Longer than the default fade of 0.08 seconds, so the tint has arrived.
  screen.Seconds(0.2);
  EXPECT_EQ(graphic->Tint(), button.Look().pressedColor);
  screen.Release({50, 50});
  screen.Seconds(0.2);
  EXPECT_EQ(graphic->Tint(), kWhite);
  EXPECT_EQ(clicks, 1);

  auto& group = screen.canvas->Owner().Add<CanvasGroup>();
  group.SetInteractable(false);
  screen.Seconds(0.2);
  EXPECT_EQ(graphic->Tint(), button.Look().disabledColor);
  screen.Tap({50, 50});
  // Click is refused as the tap is, so a call from code doesn't get past the group either.
  button.Click();
  EXPECT_EQ(clicks, 1);
  // The button's own group cuts it off from the one on the canvas, which is still switched off.
  // The button's own switch counts all the same, as the last check shows.
  button.Owner().Add<CanvasGroup>().SetIgnoresParents(true);
  EXPECT_TRUE(button.CanInteract());
  button.SetInteractable(false);
  EXPECT_FALSE(button.CanInteract());
}

TEST_F(ControlTest, TogglesTellOfEachChange) {
  Toggle& toggle = Add<Toggle>({0, 0, 90, 90});
  std::string heard;
  toggle.onValueChanged.Add([&heard](bool on) { heard += on ? "+" : "-"; });
  screen.Tap({50, 50});
  toggle.SetOn(true);  // it is already
  screen.Tap({50, 50});
  toggle.SetInteractable(false);
  // The control's own switch is off, so this third tap adds nothing to what was heard.
  screen.Tap({50, 50});
  EXPECT_EQ(heard, "+-");
}

TEST_F(ControlTest, SlidersFollowTheFinger) {
  Slider& slider = Add<Slider>({100, 0, 200, 50});
  RectTransform& handle = screen.AddRect("handle", {0, 0, 20, 0}, &slider.Transform());
  handle.SetPivot({0.5f, 0.5f});
  slider.SetParts({}, Ref(&handle));
  slider.SetRange(0, 10);
  std::vector<float> heard;
  slider.onValueChanged.Add([&](float value) { heard.push_back(value); });
  // The slider spans x from 100 to 300 for values from 0 to 10, so x = 200 gives (200 - 100) / 200
  // * 10 = 5.
  screen.Press({200, 25});
  EXPECT_EQ(slider.Value(), 5);
  EXPECT_FLOAT_EQ(handle.Position().x, 200);
  screen.Move({230, 25});
  // Far outside, the value stops at 10. The SetValue calls below, with 10 and with 12, which is
  // cut to 10, change nothing and aren't heard.
  screen.Move({900, 900});
  screen.Release({900, 900});
  slider.SetValue(10);
  slider.SetValue(12);
  EXPECT_EQ(heard, (std::vector<float>{5, 6.5f, 10}));

  // Held beside its middle, the handle doesn't jump.
  slider.SetValue(5);
  // The handle is 20 wide with its middle at 200, so it is held 5 to the right. That distance is
  // kept: at 215 the middle is at 210, which is 5.5.
  screen.Press({205, 25});
  screen.Move({215, 25});
  screen.Release({215, 25});
  EXPECT_FLOAT_EQ(slider.Value(), 5.5f);

  heard.clear();
  // The value was 5.5, and 6.2 is taken to 6. The new range then cuts 6 to 3, which is heard as a
  // change too.
  slider.SetTakesWholeNumbers(true);
  slider.SetValue(6.2f);
  slider.SetRange(0, 3);
  EXPECT_EQ(heard, (std::vector<float>{6, 3}));
  slider.SetDirection(SliderDirection::Left);
  // Values now grow from right to left: x = 110 gives (300 - 110) / 200 * 3 = 2.85, rounded to 3,
  // and x = 290 gives 0.15, rounded to 0.
  screen.Tap({110, 25});
  EXPECT_EQ(slider.Value(), 3);
  screen.Tap({290, 25});
  EXPECT_EQ(slider.Value(), 0);
}

TEST_F(ControlTest, DropdownsOpenAListOfTheirOptions) {
  Dropdown& dropdown = Add<Dropdown>({0, 1000, 300, 80});
  Label& caption = screen.Add<Label>("Caption", {0, 0, 300, 80}, &dropdown.Transform());
  caption.SetTakesPointers(false);
  RectTransform& list = screen.AddRect("List", {0, -300, 300, 300}, &dropdown.Transform());
  RectTransform& item = screen.AddRect("Item", {0, 0, 300, 80}, &list);
  item.Owner().Add<Toggle>();
  item.Owner().Add<Image>();
  screen.Add<Label>("Text", {0, 0, 300, 80}, &item).SetTakesPointers(false);
  // The value starts at 0, so the caption shows the first option without a choice being made.
  dropdown.SetOptions(std::vector<std::string>{"one", "two", "three"});
  dropdown.SetParts(Ref(&caption), Ref(&list));
  std::vector<int> heard;
  dropdown.onValueChanged.Add([&](int value) { heard.push_back(value); });
  EXPECT_EQ(caption.Text(), "one");

  screen.Tap({150, 1040});
  ASSERT_TRUE(dropdown.IsOpen());
  // The list covers y from 700 to 1000 and its item 700 to 780. The copies aren't laid out, so
  // they share that place.
  screen.Tap({150, 740});  // all three lie there, the last on top
  EXPECT_FALSE(dropdown.IsOpen());
  EXPECT_EQ(caption.Text(), "three");
  screen.Tap({150, 1040});
  screen.Tap({900, 1500});  // beside it
  EXPECT_FALSE(dropdown.IsOpen());
  // 2 was chosen by the tap and isn't heard again. -1 is allowed and means no option, so the
  // caption becomes empty.
  dropdown.SetValue(2);
  dropdown.SetValue(-1);
  EXPECT_EQ(caption.Text(), "");
  EXPECT_EQ(heard, (std::vector<int>{2, -1}));
  screen.Frames();
  // The caption and the authored list. A copy of the list that outlived its closing would be a
  // third child.
  EXPECT_EQ(dropdown.Transform().ChildCount(), 2u);
  EXPECT_TRUE(screen.log.empty());
}

TEST_F(ControlTest, TextFieldsTakeWhatIsTyped) {
  TextField& field = Add<TextField>({0, 0, 300, 80});
  Label& label = screen.Add<Label>("Text", {0, 0, 300, 80}, &field.Transform());
  Image& placeholder = screen.Add<Image>("Placeholder", {0, 0, 10, 10}, &field.Transform());
  field.SetParts(Ref(&label), Ref<Graphic>(&placeholder));
  std::vector<std::string> heard, ended;
  field.onValueChanged.Add([&](const std::string& text) { heard.push_back(text); });
  field.onEndEdit.Add([&](const std::string& text) { ended.push_back(text); });
  Input& input = Input::Current();
  const auto type = [&](Key key) {
    input.PressKey(key);
    input.ReleaseKey(key);
    screen.Frames(2);
  };

  // The field has no focus yet, so this text goes nowhere and isn't heard below.
  input.TypeText("lost");
  screen.Frames();
  screen.Tap({100, 40});
  input.TypeText("añ<b>");
  screen.Frames();
  EXPECT_FALSE(placeholder.IsEnabled());
  // Five characters, though ñ takes two bytes; the <b> is shown as typed and not taken as a tag.
  EXPECT_EQ(label.Arranged().CharacterCount(), 5);
  type(Key::Backspace);
  type(Key::Home);
  // The caret now stands behind the a, so Delete takes the whole ñ and leaves "a<b".
  type(Key::RightArrow);
  type(Key::Delete);
  EXPECT_EQ(heard, (std::vector<std::string>{"añ<b>", "añ<b", "a<b"}));
  type(Key::Enter);
  EXPECT_FALSE(field.IsFocused());
  screen.Tap({100, 40});
  // A tap elsewhere ends the edit as Enter does, and the end is told even though the text didn't
  // change.
  screen.Tap({900, 900});
  EXPECT_EQ(ended, (std::vector<std::string>{"a<b", "a<b"}));

  const struct {
    TextContent content;
    int limit;
    // Integer keeps a leading minus and the digits, Decimal keeps the first point, the limit of 3
    // counts characters and not bytes, and a password is kept as written but shown as dots.
    const char *written, *expected, *shown;
  } cases[] = {{TextContent::Integer, 0, "-1x2.5-", "-125", "-125"},
               {TextContent::Decimal, 0, "1.5.2", "1.52", "1.52"},
               {TextContent::Any, 3, "äöüß\n", "äöü", "äöü"},
               {TextContent::Password, 0, "ab", "ab", "••"}};
  for (const auto& c : cases) {
    field.SetContent(c.content);
    field.SetCharacterLimit(c.limit);
    field.SetText(c.written);
    EXPECT_EQ(field.Text(), c.expected);
    EXPECT_EQ(label.Text(), c.shown);
  }

  // What can't be written leaves the rest as it is.
  const struct {
    TextContent content;
    const char *text, *typed, *expected;
    // A digit can't go before the minus, and a letter isn't part of a number. In the last case
    // three of four characters are used, so x fits, y and z don't, and the caret moves by one.
    int caret;
  } refused[] = {{TextContent::Integer, "-12", "3", "-12", 0},
                 {TextContent::Integer, "12", "x", "12", 0},
                 {TextContent::Any, "äbc", "xyz", "xäbc", 1}};
  for (const auto& c : refused) {
    field.SetContent(c.content);
    field.SetCharacterLimit(4);
    field.SetText(c.text);
    field.Focus();
    field.SetCaretPosition(0);
    input.TypeText(c.typed);
    screen.Frames();
    EXPECT_EQ(field.Text(), c.expected);
    EXPECT_EQ(field.CaretPosition(), c.caret);
  }
  field.Release();
}

}  // namespace
}  // namespace engine
