/*
 * Tests that a stylizer dresses the parts of a widget, and that styles of one category can be kept
 * alike. The fixture writes small styles, tags and templates as JSON into a folder, mounts it, and
 * builds a widget with one part to dress. Loads by address wait at a gate until a test releases
 * them, so a test picks the order in which they arrive; Get loads from the content directly and
 * has its style at once. What is worn is then read from ToString or from the colours of the parts.
 */
#include "ui/styles/Stylizer.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/content/Testing.h"
#include "engine/interface/Image.h"
#include "engine/interface/Testing.h"
#include "engine/system/Testing.h"
#include "engine/types/Describe.h"
#include "ui/styles/StyleUtils.h"

namespace vantor {

using namespace engine;

// Stands for one that switches on a part which dresses the widget anew.
class CallStyleProperty : public StyleProperty<CallStyleProperty, Image> {
 public:
  static void Describe(TypeBuilder& type) { type.Class<CallStyleProperty>().Base<AStyleProperty>(); }
  // The callback is taken out before it runs: it dresses the widget anew, which can lead back into
  // this method, and a callback still in place would then run again without end. As Apply is
  // const, the member it empties is mutable.
  void Apply(Component*) const override {
    if (const auto now = std::exchange(call, nullptr)) now();
  }
  mutable std::function<void()> call;
};

namespace {

constexpr const char* kCategory = R"({"type": "Game.Core.Styles.StyleCategory"})";
constexpr const char* kTag = R"({"type": "Game.Core.Styles.StyleTag", "_category": "Kind"})";

// A style with a single entry: one colour property for one tag. The tag should be of the style's
// own category, so one for Mood has to name both.
std::string StyleOf(const std::string& color, const std::string& category = "Kind",
                    const std::string& tag = "Kind_Face") {
  return R"({"type": "Game.Core.Styles.Style", "_category": ")" + category + R"(", "_properties": [{"tag": ")" + tag +
         R"(", "properties": {"properties": [{"type": "Game.Core.Styles.ColorStyleProperty", "_color": ")" + color +
         R"("}]}}]})";
}

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

struct StylizerTest : testing::Test {
  StylizerTest() {
    const std::pair<const char*, std::string> files[] = {
        {"Kind", kCategory},
        {"Kind_Face", kTag},
        {"Kind_Red", StyleOf("#FF0000")},
        {"Kind_Green", StyleOf("#00FF00")},
        {"Kind_Blue", StyleOf("#0000FF")},
        {"Mood", kCategory},
        {"Mood_Hat", R"({"type": "Game.Core.Styles.StyleTag", "_category": "Mood"})"},
        {"Mood_Blue", StyleOf("#0000FF", "Mood", "Mood_Hat")}};
    for (const auto& [name, text] : files) std::ofstream(folder / (std::string(name) + ".asset.json")) << text;
    Content::Current().Mount(folder);
    // The stylizer comes before its part, since AddPart hangs the part below it. The gate comes
    // last, so that nothing loaded up to here waits for a release.
    stylizer = &test.Add<Stylizer>("Widget", {0, 0, 100, 100});
    face = &AddPart("Kind_Face");
    AssetLoader::Current().SetGate(gate);
  }

  // Makes a child of the widget with an image and a tag reference. The template is written and the
  // folder mounted again for each part; a second part with the same tag writes the same file anew
  // and is another instance of it.
  Image& AddPart(const std::string& tag) {
    std::ofstream(folder / (tag + "Part.template.json")) << R"({"rect": {}, "components": [{"type": "engine.Image"},
               {"type": "Game.Core.Styles.StyleTagReference", "_tag": ")" +
                                                                tag + R"("}]})";
    Content::Current().Mount(folder);
    return *Content::Current().Load<Template>(tag + "Part")->Instantiate(&stylizer->Transform())->Get<Image>();
  }
  static Ptr<Style> Get(std::string_view id) { return Content::Current().Load<Style>(id); }
  // Lets one held load go on, and runs two frames so that whoever awaits it has continued before
  // the test looks.
  void Release(std::string_view address) {
    EXPECT_TRUE(gate->Release(address));
    test.Frames(2);
  }

  const TestFolder folder;
  TestScreen test;
  const Ptr<HeldLoads> gate = New<HeldLoads>();
  Ref<Stylizer> stylizer;
  Ref<Image> face;
};

// Green is asked for after Red but arrives first. When Red comes late it is dropped, so Green
// stays. Mood_Blue is of another category and keeps its own place, the first.
TEST_F(StylizerTest, WearsTheNewestStyleOfEachCategory) {
  stylizer->ApplyStyle(Get("Mood_Blue"));
  stylizer->ApplyStyle("Kind_Red");
  stylizer->ApplyStyle("Kind_Green");
  Release("Kind_Green");
  Release("Kind_Red");
  EXPECT_EQ(stylizer->ToString(), "[Blue, Green]");

  // A state of the widget doesn't outdate what still loads.
  stylizer->ApplyStyle("Kind_Blue");
  // Red is worn at once, yet Blue, asked for earlier, still replaces it on arrival. Had this been
  // ApplyStyle, Blue would count as outdated.
  stylizer->ApplyStateStyle(Get("Kind_Red"));
  EXPECT_EQ(stylizer->ToString(), "[Blue, Red]");
  Release("Kind_Blue");
  EXPECT_EQ(stylizer->ToString(), "[Blue, Blue]");
  // Dropping a late style is no error, so nothing was logged for Red.
  EXPECT_TRUE(test.log.empty());

  stylizer->ApplyStyle("Nothing");
  stylizer->ApplyStyle(Ptr<Style>());
  Release("Nothing");
  EXPECT_TRUE(test.Logged("Style not found at addressable path: Nothing"));
  EXPECT_TRUE(test.Logged("Cannot set null style!"));
  EXPECT_EQ(stylizer->ToString(), "[Blue, Blue]");
}

TEST_F(StylizerTest, FindsItsPartsWhenItIsSwitchedOn) {
  // An inactive part has to be found and coloured as well.
  face->Owner().SetActive(false);
  stylizer->ApplyStyle(Get("Kind_Red"));
  stylizer->SetEnabled(false);
  stylizer->SetEnabled(true);
  EXPECT_EQ(face->Color(), kRed);

  // Both parts come after the stylizer was switched on, so the new styles reach the known face and
  // leave this one white.
  Image& late = AddPart("Kind_Face");
  Image& hat = AddPart("Mood_Hat");
  stylizer->ApplyStyles({Get("Kind_Green"), Get("Mood_Blue")});
  EXPECT_EQ(face->Color(), kGreen);
  EXPECT_EQ(late.Color(), kWhite);
  // Only one part asks, but the stylizer then looks for its parts anew, which brings in the hat
  // too.
  late.Get<StyleTagReference>()->TryApplyStyle();
  EXPECT_EQ(late.Color(), kGreen);
  EXPECT_EQ(hat.Color(), kBlue);
}

// A property that dresses the widget while a style is being applied must not leave the older style
// on top: the styles set from inside win, on the list and on the face.
TEST_F(StylizerTest, MayBeDressedAnewByWhatAStyleSwitchesOn) {
  AddPart("Kind_Face");
  const auto property = New<CallStyleProperty>();
  property->call = [&] {
    stylizer->ApplyStyleForNewTag();
    stylizer->ApplyStyles({Get("Kind_Green"), Get("Mood_Blue")});
  };
  // This changes the loaded style itself. It takes effect because the next Get hands out the same
  // object.
  Get("Kind_Red")->Properties()[0].properties.properties.push_back(property);
  stylizer->ApplyStyle(Get("Kind_Red"));
  stylizer->SetEnabled(false);
  stylizer->SetEnabled(true);
  EXPECT_EQ(stylizer->ToString(), "[Green, Blue]");
  EXPECT_EQ(face->Color(), kGreen);
}

TEST_F(StylizerTest, AnEditedStyleShowsAtOnceAndKeepsToItsCategory) {
  const Ptr<Style> red = Get("Kind_Red"), green = Get("Kind_Green");
  const Ptr<StyleCategory> kind = red->Category(), mood = Get("Mood_Blue")->Category();
  stylizer->ApplyStyle(red);
  stylizer->SetEnabled(false);
  stylizer->SetEnabled(true);
  // Red now holds the green colour, and the edit event alone has to bring it onto the face, with
  // no new ApplyStyle.
  std::swap(red->Properties(), green->Properties());
  red->OnEdited();
  EXPECT_EQ(face->Color(), kGreen);

  // A category knows the styles that have been loaded: Kind_Blue hasn't been, so it's absent.
  EXPECT_EQ(kind->RegisteredStyles(), (std::vector{red, green}));
  red->SetCategory(mood);
  EXPECT_EQ(kind->RegisteredStyles(), std::vector{green});
  EXPECT_EQ(mood->RegisteredStyles().back(), red);
  // The tag belongs to the category that the style has left, so the entry loses it.
  EXPECT_EQ(red->Properties()[0].tag, nullptr);
}

TEST_F(StylizerTest, StylesOfACategoryAreMadeAlike) {
  // Three styles are loaded so that the category knows them and can compare them.
  const Ptr<Style> red = Get("Kind_Red"), green = Get("Kind_Green"), blue = Get("Kind_Blue");
  EXPECT_TRUE(StyleUtils::CheckTemplatesEquality(red).AreEqual());

  TaggedStyleProperties again = green->Properties()[0];
  again.properties.properties.push_back(
      As<AStyleProperty>(TypeRegistry::Current().Find("Game.Core.Styles.AlphaStyleProperty")->Create()));
  // Each of the two gets a second entry for the same tag, with a colour and an alpha. Merging
  // leaves one entry with two properties, as the colour that occurs twice is kept once.
  for (const Ptr<Style>& style : {red, green}) style->Properties().push_back(again);
  EXPECT_TRUE(StyleUtils::CheckTagDuplications(*red));
  for (const Ptr<Style>& style : {red, green}) StyleUtils::FixTagDuplications(*style);
  EXPECT_FALSE(StyleUtils::CheckTagDuplications(*red));
  ASSERT_EQ(red->Properties().size(), 1u);
  EXPECT_EQ(red->Properties()[0].properties.properties.size(), 2u);

  // Red and green agree again, so the one thing missing is the alpha of blue, and the fix adds it
  // there.
  const auto differences = StyleUtils::CheckTemplatesEquality(red);
  EXPECT_TRUE(differences.addedParts.empty());
  ASSERT_EQ(differences.missingParts.size(), 1u);
  EXPECT_EQ(differences.missingParts.begin()->style, blue);
  StyleUtils::FixTemplateEquality(differences.partsToAddWhileFixing);
  EXPECT_TRUE(StyleUtils::CheckTemplatesEquality(red).AreEqual());
}

}  // namespace
}  // namespace vantor
