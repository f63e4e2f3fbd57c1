/*
 * Lets three enemies die, each destroyed right after its death is raised, and expects the event
 * bus to tell of all three. The listener keeps just the count it heard last, so the test checks
 * the final number and not how often it was told.
 */
#include "screens/hud/KillCounter.h"

#include <gtest/gtest.h>

#include "entities/model/EntityView.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;

TEST(KillCounterTest, CountsWhoIsGoneBeforeItsTurn) {
  TestEntities test;
  test.Put("Run.template.json", R"({"components": [
      {"type": "vantor.EntityView", "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": "run"}},
      {"type": "Game.Gameplay.UI.KillCounting.KillCounter", "_targetBehaviours": {"_targetBehaviours": [
        {"type": "vantor.EventTargetBehaviourSO", "_eventTypes": ["Global_Killed"]},
        {"type": "vantor.FilterGroupTargetBehaviourSO", "_groups": ["ENEMY"]}]}}]})");
  test.Mount();
  int told = 0;
  test.bus->AddListener<KillCounterChanged>(
      EventDispatcher::Listener<KillCounterChanged>([&](const KillCounterChanged& event) { told = event.count; }));
  Content::Current().Load<Template>("Run")->Instantiate();
  test.Frames(2);
  for (int i = 0; i < 3; ++i) {
    EntityController& burr = test.Spawn<>(TestEntities::Config("Burr", EEntityGroup::ENEMY));
    test.Frames();
    test.bus->Raise(TargetingEvent{ETargetingEventType::Global_Killed, burr});
    DestroyNow(Ref(&burr.View()->Owner()));  // as one that begins another life at once
  }
  // The last death is raised after the loop's last frame, so without these no frame would pass
  // between it and the check.
  test.Frames(2);
  EXPECT_EQ(told, 3);
}

}  // namespace
}  // namespace vantor
