// The tutorials as a new player meets them. The pictures are saved where tests keep theirs, as tutorial_*.png.
#include "app/Testing.h"
#include "engine/scene/Scene.h"
#include "entities/simulation/SimulationService.h"
#include "screens/tutorials/TutorialService.h"
#include "screens/upgrade/UpgradeButton.h"
#include "ui/context/GameContextService.h"

namespace vantor {
namespace {

using namespace engine;

class TutorialsTest : public PlayedGame {
 protected:
  TutorialsTest() {
    std::swap(config->economy.tutorialRequirements, tutorials);
    Start();
    AwaitElement("Pause");
  }

  static std::string Running() {
    const std::string* running = Get<TutorialService>()->TryGetActiveTutorial();
    return running != nullptr ? *running : "";
  }
  void AwaitContext(EGameContext context) {
    Await([&] { return Get<GameContextService>()->GetContext() == context; }, EnumText(context));
  }
  // Chooses the first card of each suitcase meanwhile.
  void AwaitTutorial(const std::string& id) {
    for (int i = 0; i < 6000 && Running() != id; ++i) {
      test.Frames();
      if (i % 50 == 0 && Running().empty()) TryTakeCard();
    }
    ASSERT_EQ(Running(), id);
    test.Seconds(0.3);
    TakePicture("tutorial_" + id);
    test.Seconds(2);
  }
  void TryTakeCard() {
    const auto card = SceneWorld::Current().FindFirst<UpgradeButton>();
    if (card) TapAt(card->Transform().TransformPoint(card->RectTransform()->Rect().Center()).XY());
  }
  void TapAt(Vector2 point) {
    Input::Current().PressPointer(0, point);
    test.Frames();
    Input::Current().ReleasePointer(0, point);
    test.Frames();
  }
};

TEST_F(TutorialsTest, TheFirstRunExplainsWagonsWhistleSteamAndParts) {
  AwaitContext(EGameContext::GAMEPLAY);
  const float start = Get<SimulationService>()->SimulationTime();
  AwaitTutorial("welcomeTutorial");
  EXPECT_GT(Get<SimulationService>()->SimulationTime() - start, 10) << "The first ten seconds are free of text.";
  Tap("Taps");

  AwaitTutorial("abilitiesTutorial");
  EXPECT_FALSE(HasElement("Pause")) << "Nothing but the whistle can be touched.";
  EXPECT_FALSE(Get<SimulationService>()->IsPaused());
  Tap("AbilityButton");
  AwaitTutorial("energyTutorial");
  Tap("Taps");

  Train()->SetParameter(EntityParameters::CURRENT_HEALTH, 0);
  AwaitTutorial("defeatTutorial");
  Tap("Taps");
  test.Seconds(2);
  TakePicture("tutorial_defeatTutorial2");
  Tap("Home");
  AwaitContext(EGameContext::META);
  for (const char* id : {"welcomeTutorial", "abilitiesTutorial", "energyTutorial", "defeatTutorial"}) {
    EXPECT_TRUE(Get<TutorialService>()->IsTutorialCompleted(id)) << id;
  }
}

// Its saves are free again, and the next lesson isn't kept waiting.
TEST_F(TutorialsTest, ALessonOfTheRunEndsWithIt) {
  AwaitTutorial("welcomeTutorial");
  Tap("Taps");
  AwaitTutorial("abilitiesTutorial");
  Train()->SetParameter(EntityParameters::CURRENT_HEALTH, 0);
  AwaitTutorial("defeatTutorial");
  EXPECT_FALSE(Get<TutorialService>()->IsTutorialCompleted("abilitiesTutorial"));
}

}  // namespace
}  // namespace vantor
