// The whole editor, as it's authored, touched as developers do.
#include "devtools/inspector/InGameEditor.h"

#include <gtest/gtest.h>

#include "backend/identity/ZelLoginSettings.h"
#include "devtools/console/Testing.h"
#include "engine/interface/Dropdown.h"
#include "engine/interface/Slider.h"
#include "engine/interface/TextField.h"
#include "engine/system/Preferences.h"
#include "engine/types/Describe.h"

namespace vantor {

ENGINE_ENUM(Whistling, Never, Often, Always);

namespace {

using namespace engine;

class Gauge : public Component {
 public:
  int level = 50;
  uint8_t small = 255;
  float heat = 1;
  int64_t seen = 3;
  bool isOpen = false;
  Whistling whistling = Whistling::Never;
  std::string tune;
  Vector3 place{1, 2, 3};
  std::vector<int> list{4, 5};
  int runs = 0;
  std::string lastWords;
  float lastShare = 0;

  std::vector<std::string> Tunes() { return {"Polka", "Waltz"}; }
  void Play(std::string words, float share) {
    ++runs;
    lastWords = words;
    lastShare = share;
  }
  void Wrong(int) {}
  int Pressure() const {
    if (leaks) throw InvalidOperationError("It leaks");
    return 5;
  }
  bool leaks = false;
  static void Describe(TypeBuilder& type) {
    type.Class<Gauge>("Depot.Gauge")
        .Base<Component>()
        .Option("ExposeClass")
        .Field("level", &Gauge::level)
        .Option("ExposeField")
        .Option("Slider")
        .Option("Min", 10)
        .Option("Max", 100)
        .Field("small", &Gauge::small)
        .Option("ExposeField")
        .Option("Shifter")
        .Field("heat", &Gauge::heat)
        .Option("ExposeField")
        .Option("AutoUpdateFrames", 2)
        .Field("seen", &Gauge::seen)
        .Option("ExposeField")
        .Option("ReadOnly")
        .Field("isOpen", &Gauge::isOpen)
        .Option("ExposeField")
        .Field("whistling", &Gauge::whistling)
        .Option("ExposeField")
        .Field("tune", &Gauge::tune)
        .Option("ExposeField")
        .Option("GetDropdownValues", "Tunes")
        .Field("place", &Gauge::place)
        .Option("ExposeField")
        .Field("list", &Gauge::list)
        .Option("ExposeField")
        .Property("Pressure", &Gauge::Pressure)
        .Option("ExposeProperty")
        .Operation("Tunes", &Gauge::Tunes)
        .Operation("Play", &Gauge::Play, {"words", "share"})
        .Option("ExposeMethod")
        .Option("Args", std::vector<std::string>{"la", "0.5"})
        .Operation("Wrong", &Gauge::Wrong, {"number"})
        .Option("ExposeMethod")
        .Option("Args", std::vector<std::string>{});
  }
};

class InGameEditorTest : public EditorTest {
 protected:
  InGameEditorTest() : EditorTest([] { TypeRegistry::Current().Add<Gauge>(); }) {
    Preferences::Current().SetInt("displayConsoleByDefault", 0);
  }
  void OpenGauge() {
    Tap("Tab");
    test.Seconds(0.5);  // the list glides back when it was longer before
    Tap("Gauge/Content");
    Tap("Gauge/Below/Boiler/Content");
  }
  static std::string Row(const std::string& member) { return "Boiler/Below/" + member; }
  static std::string Widget(const std::string& member) { return Row(member) + "/Content/Indented/Value/"; }
  Gauge& gauge = SceneObject::Create("Boiler")->Add<Gauge>();
};

TEST_F(InGameEditorTest, ChangesValuesOfEveryKind) {
  OpenGauge();
  EXPECT_TRUE(TookNotice("Method 'Wrong' has not enough args"));
  EXPECT_EQ(gauge.tune, "Polka");

  Write(Widget("level") + "Number/X", "150");
  EXPECT_EQ(gauge.level, 100);
  EXPECT_EQ(Find<TextField>("level").Text(), "100");
  EXPECT_EQ(Find<Slider>("level").Value(), 100);
  Find<Slider>("level").SetValue(42);
  EXPECT_EQ(gauge.level, 42);
  Write(Widget("level") + "Number/X", "-");
  EXPECT_EQ(gauge.level, 42);
  Write(Widget("level") + "Number/X", "");
  EXPECT_EQ(gauge.level, 10);
  Write(Widget("level") + "Number/X", "many");
  EXPECT_TRUE(TookNotice("Couldn't parse 'many' to int32"));
  EXPECT_EQ(gauge.level, 10);

  Tap(Widget("small") + "Number/More");
  EXPECT_EQ(gauge.small, 0);  // goes round
  Tap(Widget("isOpen") + "Bool");
  EXPECT_TRUE(gauge.isOpen);
  Find<Dropdown>("whistling").SetValue(2);
  EXPECT_EQ(gauge.whistling, Whistling::Always);
  Find<Dropdown>("tune").SetValue(1);
  EXPECT_EQ(gauge.tune, "Waltz");

  gauge.place.x = 9;  // which the field doesn't show yet
  Write(Widget("place") + "Vector3/Y", "0.5");
  EXPECT_EQ(gauge.place, (Vector3{9, 0.5f, 3}));

  EXPECT_FALSE(Find<TextField>("seen").IsInteractable());
  EXPECT_FALSE(Find<TextField>("list").IsInteractable());
  EXPECT_EQ(Find<TextField>("list").Text(), "[4,5]");
  gauge.heat = 7;
  test.Frames(4);
  EXPECT_EQ(Find<TextField>("heat").Text(), "7");
}

TEST_F(InGameEditorTest, CommandsKeepTheirArgumentsUntilTheEnd) {
  OpenGauge();
  Write(Row("Play/Parameters/share/Content/Indented/Value/Number/X"), "0.25");
  Tap(Row("Play/Content/Indented/Run"));
  EXPECT_EQ(gauge.runs, 1);
  EXPECT_EQ(gauge.lastWords, "la");
  EXPECT_EQ(gauge.lastShare, 0.25f);
  EXPECT_TRUE(Shows("Command ran"));
  Tap("Close");
  EXPECT_FALSE(Shows("Command ran"));
  OpenGauge();
  Tap(Row("Play/Content/Indented/Run"));
  EXPECT_EQ(gauge.lastShare, 0.25f);
  TookNotice("Method 'Wrong' has not enough args");
}

TEST_F(InGameEditorTest, FavouritesStayWhenTheEditorIsPutAway) {
  OpenGauge();
  Tap(Row("isOpen/Content/Indented/Star"));
  Tap(Row("Play/Content/Indented/Star"));
  Tap("Close");
  Tap("Favorites/List/Rows/isOpen/Content/Indented/Value/Bool");
  EXPECT_TRUE(gauge.isOpen);
  EXPECT_EQ(InGameEditor::Instance()->EditorCanvas()->Favorites().GetFavoriteCount(), 4);  // and two arguments

  Tap("Tab");
  Tap("Favorites/List/Rows/isOpen/Content/Indented/Star");
  Tap("Favorites/List/Rows/Play/Content/Indented/Star");
  EXPECT_FALSE(Sees("Favorites"));
  TookNotice("Method 'Wrong' has not enough args");
}

TEST_F(InGameEditorTest, LookingAtAValueDoesNotChangeIt) {
  OpenGauge();
  Find<Dropdown>("tune").SetValue(1);
  Tap(Row("level/Content/Indented/Star"));
  Tap(Row("tune/Content/Indented/Star"));
  Tap("Close");
  Tap("Tab");
  EXPECT_EQ(gauge.tune, "Waltz");
  EXPECT_EQ(Find<Dropdown>("Favorites").Value(), 1);
  EXPECT_EQ(gauge.level, 50);
  EXPECT_EQ(Find<Slider>("Favorites").Value(), 50);
  TookNotice("Method 'Wrong' has not enough args");
}

TEST_F(InGameEditorTest, AValueThatCannotBeToldHidesNoOther) {
  gauge.leaks = true;
  OpenGauge();
  EXPECT_TRUE(TookNotice("It leaks"));
  Tap(Widget("isOpen") + "Bool");
  EXPECT_TRUE(gauge.isOpen);
  Tap(Row("Play/Content/Indented/Run"));
  EXPECT_EQ(gauge.runs, 1);
  TookNotice("It leaks");
  TookNotice("Method 'Wrong' has not enough args");
}

TEST_F(InGameEditorTest, ObjectsThatGoLeaveHarmlessRows) {
  OpenGauge();
  TookNotice("Method 'Wrong' has not enough args");
  DestroyNow(Ref(&gauge.Owner()));
  test.Frames(5);
  Tap(Widget("isOpen") + "Bool");
  Tap(Row("Play/Content/Indented/Run"));
  Tap("Close");
  Tap("Tab");
  EXPECT_FALSE(Sees("Gauge"));
}

TEST_F(InGameEditorTest, TheLineFindsCommandsByTheirFirstLetters) {
  Press(Key::Quote);
  Tap("CommandLine");
  Input::Current().TypeText("gau::play");
  test.Frames();
  TookNotice("Method 'Wrong' has not enough args");
  Press(Key::Tab);
  EXPECT_EQ(Find<TextField>("CommandLine").Text(), "Gauge:Boiler:Play(\"\",0)");
  EXPECT_TRUE(Sees("Boiler/Below/Play"));
  Press(Key::Backspace), Press(Key::Backspace);
  Input::Current().TypeText("0.75)");
  test.Frames();
  Press(Key::Quote);  // writes, and closes nothing
  EXPECT_TRUE(InGameEditor::Instance()->IsShown());
  Press(Key::Enter);
  EXPECT_EQ(gauge.lastShare, 0.75f);
  EXPECT_EQ(gauge.lastWords, "");

  Press(Key::UpArrow);
  EXPECT_EQ(Find<TextField>("CommandLine").Text(), "Gauge:Boiler:Play(\"\",0.75)");
  Press(Key::Enter);
  EXPECT_EQ(gauge.runs, 2);
  gauge.lastWords = "la";
  Tap("CommandLine");
  Input::Current().TypeText("gau::play");
  test.Frames();
  Press(Key::Enter);
  EXPECT_EQ(gauge.lastWords, "");
  Press(Key::Quote);
  EXPECT_FALSE(InGameEditor::Instance()->IsShown());
}

TEST_F(InGameEditorTest, SecretsAreNeitherLoggedNorStoredNorShown) {
  const Ptr<ZelLoginSettings> settings = ZelLoginSettings::Instance();
  Press(Key::Quote);
  TookNotice("Method 'Wrong' has not enough args");
  const auto run = [&](const std::string& text) {
    Find<TextField>("CommandLine").SetText(text);
    Tap("CommandLine");
    Press(Key::Enter);
  };
  run("zellogins::_authtok(S3cret)");
  EXPECT_EQ(settings->_authToken, "S3cret");
  run("zellogins::_authtok(x)S3cret(");
  EXPECT_TRUE(TookNotice("The parentheses close before they open"));
  Press(Key::Tab);
  EXPECT_EQ(Find<TextField>("CommandLine").Text(), "ZelLoginSettings:ZelLogin:_authToken");
  Press(Key::Enter);
  EXPECT_EQ(settings->_authToken, "S3cret");
  EXPECT_EQ(Preferences::Current().GetString("ingame_editor_commands_history").find("S3cret"), std::string::npos);
  EXPECT_FALSE(test.Logged("S3cret"));
  Tap("ZelLoginSettings/Content");
  Tap("ZelLoginSettings/Below/ZelLogin/Content");
  EXPECT_TRUE(Sees("ZelLogin/Below/_authToken"));
  EXPECT_FALSE(Shows("S3cret"));
}

TEST_F(InGameEditorTest, ErrorsShowThemselvesForAMoment) {
  LogInfo("Nothing to see");
  test.Frames(2);
  EXPECT_FALSE(Shows("Nothing to see"));
  LogError("The boiler leaks");
  test.Frames(2);
  EXPECT_TRUE(Shows("The boiler leaks"));
  test.Seconds(2.1);
  EXPECT_FALSE(Shows("The boiler leaks"));
  EXPECT_TRUE(TookNotice("The boiler leaks"));

  Press(Key::Quote);
  Tap("Error Notifications/Content");
  Tap("Error Notifications/Below/Notifications/Content");
  Tap("Notifications/Below/errorEnabled/Content/Indented/Value/Bool");
  Tap("Notifications/Below/Save/Content/Indented/Run");
  EXPECT_FALSE(InGameEditor::Instance()->IsShown());
  EXPECT_EQ(Preferences::Current().GetInt("InGameEditor.ErrorNotifications.Error", 1), 0);
  LogError("It leaks again");
  test.Frames(2);
  EXPECT_FALSE(Shows("It leaks again"));
  EXPECT_TRUE(TookNotice("It leaks again"));
  TookNotice("Method 'Wrong' has not enough args");
}

}  // namespace
}  // namespace vantor
