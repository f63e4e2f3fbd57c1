#include "app/Testing.h"
#include "devtools/inspector/InGameEditor.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "engine/interface/TextField.h"
#include "engine/system/Preferences.h"

namespace vantor {
namespace {

using namespace engine;

TEST_F(PlayedGame, DevelopersWeakenTheBurrsOfARunningFight) {
  Start();
  AwaitElement("AbilityButton");
  const auto burrs = [] { return Get<EntityService>()->GetControllers(EEntityGroup::ENEMY); };
  Await([&] { return burrs().Count() > 2; }, "a fight");
  // Nobody who touches anything in a test finds the editor by accident.
  EXPECT_FALSE(SceneWorld::Current().FindFirst<InGameEditorUI>(true));

  Preferences::Current().SetInt("displayConsoleByDefault", 0);
  InGameEditor::Instance()->OnGameStart();
  Tap("Tab");
  Tap("CommandLine");
  const auto health = [&] {
    float sum = 0;
    for (EntityController& burr : burrs()) sum += burr.GetParameterValue(EntityParameters::CURRENT_HEALTH);
    return sum;
  };
  Input::Current().TypeText("bur");
  test.Frames();
  Tap("Complete");
  Tap("CommandLine");
  Input::Current().TypeText("wea(0.25)");
  test.Frames();
  const float before = health();
  Tap("Launch");
  EXPECT_LT(health(), before * 0.3f);
  EXPECT_GT(health(), 0);
  Tap("Close");
  AwaitElement("AbilityButton");
}

}  // namespace
}  // namespace vantor
