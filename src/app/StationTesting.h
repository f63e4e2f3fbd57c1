#pragma once

#include "app/Testing.h"
#include "entities/simulation/RunEvents.h"
#include "framework/events/EventDispatcherService.h"
#include "ui/context/GameContextService.h"

namespace vantor {

// The game with runs that are hardly longer than a station, in the first of them.
class StationTest : public PlayedGame {
 protected:
  StationTest() {
    auto& stages = config->level_design.stages;
    for (StageConfigDTO& stage : stages) stage.stagePools = {"tiles/Start", "tiles/Station"};
    stages[1].chapterId = stages[0].chapterId;  // a victory in the first one leads along the way
    Start();
    AwaitElement("Pause");
    AwaitRun();
  }
  void AwaitContext(EGameContext context) {
    Await(
        [&] {
          const auto service = TryGetService<GameContextService>();  // the game may begin anew
          return service && service->GetContext() == context;
        },
        engine::EnumText(context));
  }
  void AwaitRun() { AwaitContext(EGameContext::GAMEPLAY); }
  // A run that is given up leads to the first stage of the chapter, a victory to the next one.
  void GiveUp() {
    Get<EventDispatcherService>()->Raise<GameQuit>();
    GoHome();
  }
  void Win() {
    Train()->SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
    GoHome();
  }
  void GoHome() {
    AwaitElement("Home");
    test.Seconds(1);  // it doesn't answer at once
    Tap("Home");
    AwaitContext(EGameContext::META);
    test.Seconds(0.5);
  }
};

}  // namespace vantor
