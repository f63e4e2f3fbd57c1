/*
 * Plays the game with its developer tools open and checks that they change the game that is
 * running. The fixture begins a run, opens the editor by hand and then launches commands by typing
 * them into the command line, in that order. Some commands act at once, while others open panels
 * whose buttons are then tapped like any other. The effects are read from the game's services and
 * entities, or from what the screen shows and the log says. The settings test also sets up a
 * server, which has to be ready before the run begins.
 */
#include <regex>

#include "app/Testing.h"
#include "backend/clients/ApplicationIdStatic.h"
#include "backend/online/Testing.h"
#include "configuration/remote/RemoteSettingsConfig.h"
#include "devtools/inspector/InGameEditor.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "devtools/liveops/RemoteSettingsCommands.h"
#include "devtools/shortcuts/DebugLoadoutPopup.h"
#include "engine/interface/Button.h"
#include "engine/picture/RenderSettings.h"
#include "engine/system/Files.h"
#include "engine/system/Preferences.h"
#include "loadout/upgrades/UpgradeService.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/CurrencyService.h"
#include "run/train/EntityEnergy.h"
#include "screens/tutorials/TutorialService.h"
#include "world/biomes/BiomeService.h"

namespace vantor {
namespace {

using namespace engine;

class DeveloperTools : public PlayedGame {
 protected:
  void BeginRun() {
    Start();
    AwaitElement("AbilityButton");
  }
  // The editor's interface doesn't exist until OnGameStart() is called here, which the first test
  // checks. Call it before Run().
  void OpenEditor() {
    Preferences::Current().SetInt("displayConsoleByDefault", 0);
    InGameEditor::Instance()->OnGameStart();
  }
  // The command whose group and name begin so.
  void Run(const std::string& command) {
    // Goes through the interface as a developer would and closes it again, so the game can be
    // tapped afterwards. The beginnings of the names are enough, and an argument follows in
    // parentheses, as in bur::wea(0.25). The frame lets the typed text arrive before Launch is
    // tapped.
    Tap("Tab");
    Tap("CommandLine");
    Input::Current().TypeText(command);
    test.Frames();
    Tap("Launch");
    Tap("Close");
  }
};

TEST_F(DeveloperTools, TheBurrsOfARunningFightCanBeWeakened) {
  BeginRun();
  const auto burrs = [] { return Get<EntityService>()->GetControllers(EEntityGroup::ENEMY); };
  Await([&] { return burrs().Count() > 2; }, "a fight");
  // Nobody who touches anything in a test finds the editor by accident.
  EXPECT_FALSE(SceneWorld::Current().FindFirst<InGameEditorUI>(true));

  OpenEditor();
  // Adds up the burrs that are there at the moment of the call, as they come and go during the
  // fight.
  const auto health = [&] {
    float sum = 0;
    for (EntityController& burr : burrs()) sum += burr.GetParameterValue(EntityParameters::CURRENT_HEALTH);
    return sum;
  };
  const float before = health();
  Run("bur::wea(0.25)");
  // A quarter should be left, so 25 of 100. The limit of 30 leaves room for what the fight changes
  // meanwhile, and the check for more than zero tells weakened burrs from burst ones.
  EXPECT_LT(health(), before * 0.3f);
  EXPECT_GT(health(), 0);
  AwaitElement("AbilityButton");

  const Color fog = RenderSettings::Current().fogColor;
  Run("weather::applyconfigb");
  test.Seconds(1.5f);
  EXPECT_NE(RenderSettings::Current().fogColor, fog);
}

TEST_F(DeveloperTools, ShortcutsLeadAnywhereAtOnce) {
  BeginRun();
  OpenEditor();
  Run("pan::sho");
  Tap("ShowShortcuts");
  // One button switches this on and off, so the second tap has to undo the first.
  const auto isIndestructible = [] { return Train()->GetParameterValue(EntityParameters::INDESTRUCTIBLE) != 0; };
  Tap("Can't be lost");
  EXPECT_TRUE(isIndestructible());
  Tap("Can't be lost");
  EXPECT_FALSE(isIndestructible());

  const auto level = [] { return Get<UpgradeService>()->GetEntityLevel("teaCar").current; };
  Tap("Loadout");
  test.Seconds(1);
  // The car is found by the key in its data, and its button is clicked directly. Two clicks have
  // to lead to level 2, and Reset back to 0.
  for (const auto& item : SceneWorld::Current().FindAll<DebugLoadoutResourceViewPlugin>()) {
    if (item->View()->Data()->key.id != "teaCar") continue;
    item->Get<Button>()->Click();
    item->Get<Button>()->Click();
  }
  EXPECT_EQ(level(), 2);
  Tap("Reset");
  EXPECT_EQ(level(), 0);
  Tap("Panel/Close");
  test.Seconds(1);

  // From the fight to another stage.
  Tap("Lost now");
  for (const char* words : {"Off the rails!", "Returned to sender."}) {
    // Both pages have a button called Home. Waiting for the words as well makes sure that the tap
    // goes to the page that is meant: the first declines the offer, the second leaves the defeat.
    Await([&] { return Shows(words) && HasElement("Home"); }, words);
    test.Seconds(1);  // it doesn't answer at once
    Tap("Home");
  }
  AwaitElement("New day");
  test.Seconds(1);
  // The limit of ten seconds below includes the five waits of 0.7 seconds, which take 3.5 of them.
  const double begin = App::Current().Clock().RealTime();
  for (const char* step : {"Next chapter", "Next chapter", "Next chapter", "Next chapter", "Next stage"}) {
    Tap(step);
    test.Seconds(0.7);  // the station shows it
  }
  Tap("Play");
  AwaitElement("AbilityButton");
  EXPECT_LT(App::Current().Clock().RealTime() - begin, 10);
  // Indices begin at 0, so four chapters and one stage further on is the pair (4, 1).
  const StageInfo stage = Get<StagesService>()->GetCurrentStage(EStageVisibility::Actual);
  EXPECT_EQ(std::pair(stage.chapterIndex, stage.index), std::pair(4, 1));
}

TEST_F(DeveloperTools, ShortcutsChangeTheRunThatGoesOn) {
  BeginRun();
  OpenEditor();
  Run("pan::sho");
  Run("pan::per");
  Tap("ShowShortcuts");
  Tap("ShowPerformance");
  Tap("Can't be lost");
  test.Seconds(1);
  TakePicture("developer_panels");
  EXPECT_TRUE(Shows("GameplayScene"));
  Tap("HidePerformance");

  const auto burrs = [] { return Get<EntityService>()->GetControllers(EEntityGroup::ENEMY).Count(); };
  Tap("Burrs on or off");
  // Counted after the tap, which has stopped new burrs from coming. Those already there may still
  // burst, so the number can fall but not rise.
  const int before = burrs();
  test.Seconds(5);
  EXPECT_LE(burrs(), before);
  const EBiome biome = Get<BiomeService>()->GetCurrentBiome();
  Tap("Other biome");
  EXPECT_NE(Get<BiomeService>()->GetCurrentBiome(), biome);
  Tap("Camera");
  EXPECT_TRUE(Get<TutorialService>()->TryGetActiveTutorial());
  Tap("Level up");
  Await([] { return Shows("Lost luggage! Take one."); }, "the choice");
}

TEST_F(DeveloperTools, ButtonsForThemStandOnTheScreensWhenTheyWant) {
  BeginRun();
  OpenEditor();
  const auto energy = [] { return EntityEnergy::Cached().Get()->Amount(); };
  const float before = energy();
  EXPECT_FALSE(HasElement("DebugAddEnergy"));
  // The same command shows the buttons and, when it is run again, takes them away.
  Run("pan::deb");
  Tap("DebugAddEnergy");
  EXPECT_GT(energy(), before);
  Run("pan::deb");
  EXPECT_FALSE(HasElement("DebugAddEnergy"));

  Tap("Pause");
  test.Seconds(1);
  Run("pan::pop");
  // The line break and the tab match an entry indented under another line, not just any mention of
  // the popup.
  EXPECT_TRUE(test.Logged("\n\tPausePopupView"));
}

TEST_F(DeveloperTools, SnapshotsBringBackThePlayersData) {
  BeginRun();
  OpenEditor();
  const auto gems = [] { return Get<CurrencyService>()->Get(CurrencyKeys::gems); };
  const auto before = gems();
  // The snapshot is made and saved before the 500 gems are added, so restoring it has to take them
  // away again.
  Run("datacached::news(\"poor\")");
  Run("datacached::savesn");
  Get<CurrencyService>()->Add(CurrencyKeys::gems, 500);
  EXPECT_EQ(gems(), before + 500);
  Run("datacached::selecteds(\"poor\")");
  Run("datacached::restore");
  // Restoring starts the game anew. Seeing the services go down first proves that this has begun,
  // so the gems are then read from the new start.
  Await([] { return !ServicesManager::Instance().IsInitialized(); }, "a new start");
  AwaitElement("Play");
  EXPECT_EQ(gems(), before);

  test.Seconds(1);
  Run("requirementsc::test");
  EXPECT_TRUE(test.Logged("RequirementId"));
  // Only entries with these words are dropped; whatever else was logged stays in the log.
  std::erase_if(test.log,
                [](const LogEntry& entry) { return entry.text.find("was identified as a long") != std::string::npos; });
}

TEST_F(DeveloperTools, AnotherSettingsDocumentCanBeForced) {
  ScriptedServer server;
  // The server and the base address have to be in place before BeginRun(), as the settings are
  // fetched during the start.
  ConnectTo(server);
  RemoteSettingsConfig::Instance()->baseUrl = server.Address("settings/");
  // The game's own, with a text that tells them apart.
  const auto document = [&](const std::string& name) {
    auto text = ReadText(Content::ProjectFolder() / "ZelkorServices/LiveOps/Settings.settings.json").value();
    // Removes only comments that have a line to themselves, so the slashes of an address inside a
    // value stay. It has to happen before the next step, which looks for the first brace and could
    // find one in a comment.
    text = std::regex_replace(text, std::regex("(^|\\n) *//[^\\n]*"), "");  // servers send no comments
    // Puts the name right behind the opening brace, so the document for low begins with {"debug":
    // {"controlString": "low"}, and goes on as before.
    text.insert(text.find('{') + 1, R"("debug": {"controlString": ")" + name + "\"},");
    server.SetFile("settings/" + name, text);
    // The document is already being served by now. What is returned is just the "url" member, to
    // be set into the description of a baseline or a group.
    return R"("url": ")" + server.Address("settings/" + name) + "\"";
  };
  const std::string everybody = R"("segmentFilter": {"environments": ["prod"], "platforms": ["android"]}, )";
  // Baseline and test apply to the same players, but the test is stopped, so the game has to start
  // with main. Forcing a group must work nevertheless.
  server.SetFile("settings/" + ApplicationIdStatic::EntityId() + "/segmentation-prod.json",
                 R"({"baselines": [{"baselineId": "main", )" + everybody + document("main") +
                     R"(}], "abTests": [{"abTestId": "t", "name": "Prices", "status": "stopped", )" + everybody +
                     R"("groups": [{"groupId": "a", "name": "Low", )" + document("low") +
                     R"(}, {"groupId": "b", "name": "High", )" + document("high") + "}]}]}");
  BeginRun();
  OpenEditor();
  const auto control = [] { return Find<RemoteSettingsCommands>().ControlString(); };
  EXPECT_EQ(control(), "main");
  EXPECT_EQ(Find<RemoteSettingsCommands>().PickedConfigName(), "Android | Prod");

  Run("remotesettings::forcec");
  Tap("Kind");
  Tap("A/B tests");
  Tap("Group");
  Tap("High");
  TakePicture("developer_settings");
  Tap("Submit");
  Await([&] { return control() == "high"; }, "the other document");
  // A forced group is named after its test and itself, and no longer after the platform and
  // environment.
  EXPECT_EQ(Find<RemoteSettingsCommands>().PickedConfigName(), "Prices / High");
}

}  // namespace
}  // namespace vantor
