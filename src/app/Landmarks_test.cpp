/*
 * Drives an indestructible train once through a stage made of the special tiles of five biomes and
 * measures what they do to it, to the energy and to the Burrs. The stage is put into the
 * configuration before the game starts. During the run a listener counts hits, while a loop adds
 * up in each frame how long an effect lasts. The sums are compared only when the context has left
 * GAMEPLAY.
 */
#include "app/Testing.h"
#include "entities/model/TargetingEvent.h"
#include "framework/events/EventDispatcherService.h"
#include "ui/context/GameContextService.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;
using LandmarksTest = PlayedGame;

// One stage with all that only one biome has, measured while the train drives past.
TEST_F(LandmarksTest, DoWhatTheyPromise) {
  config->level_design.stages[0].stagePools = {
      "tiles/Start", "tiles/forest/Landmark",  "tiles/Light", "tiles/desert/Landmark",
      "tiles/Light", "tiles/swamp/Landmark",   "tiles/Light", "tiles/ice/Landmark",
      "tiles/Light", "tiles/volcano/Landmark", "tiles/Light", "tiles/Station"};
  Start();
  const auto context = [] { return Get<GameContextService>()->GetContext(); };
  Await([&] { return HasElement("Pause") && context() == EGameContext::GAMEPLAY; }, "the run");
  Train()->SetParameter(P::INDESTRUCTIBLE, 1);
  int stings = 0;
  Get<EventDispatcherService>()->AddListener<TargetingEvent>(
      EventDispatcher::Listener<TargetingEvent>([&](const TargetingEvent& event) {
        // Adds 1 only for melee hits whose target is an enemy, so blows against the train don't
        // count.
        stings += event.Type == ETargetingEventType::Global_Attacked && event.AttackType == EAttackType::Melee &&
                  event.target.Model().Group() == EEntityGroup::ENEMY;
      }));

  EntityController& energy = *Get<EntityService>()->GetController(EEntityGroup::ENERGY);
  // The usual rate, read before the train has come far, because the loop looks for exactly three
  // times this value.
  const float steam = energy.GetParameterValue(P::AMOUNT_PER_SECOND);
  float slowest = 10, fastest = 0;                  // on the dune
  float standing = 0, steaming = 0, scorching = 0;  // seconds
  int scorched = 0, spared = 0;                     // of the Burrs, meanwhile
  while (context() == EGameContext::GAMEPLAY) {
    test.Frames();
    const float delta = Time().delta, speed = Train()->GetParameterValue(P::CURRENT_SPEED);
    // Tiles are 50 long, so this is z from 150 to just under 200. Index 3 in the list above is the
    // desert's landmark; moving it there means changing the number here.
    if (static_cast<int>(Train()->TargetPosition().z / 50) == 3) {
      slowest = std::min(slowest, speed);
      fastest = std::max(fastest, speed);
    }
    standing += speed == 0 ? delta : 0;
    steaming += energy.GetParameterValue(P::AMOUNT_PER_SECOND) == 3 * steam ? delta : 0;
    int hot = 0, all = 0;
    for (EntityController& burr : Get<EntityService>()->GetControllers(EEntityGroup::ENEMY)) {
      hot += burr.GetParameterValue(P::DAMAGE_MULTIPLIER) == 2;
      ++all;
    }
    // Frames in which no Burr is affected are left out, so spared counts only those missed while
    // the effect was on.
    if (hot == 0) continue;
    scorching += delta;
    scorched += hot;
    spared += all - hot;
  }
  EXPECT_GT(stings, 50);
  // 4.225 at the slowest and 13.65 at the fastest.
  EXPECT_NEAR(slowest, 6.5f * 0.65f, 0.1f);
  EXPECT_NEAR(fastest, 6.5f * 2.1f, 0.1f);
  EXPECT_NEAR(standing, 10, 0.2f);
  EXPECT_NEAR(steaming, 8, 0.1f);
  EXPECT_NEAR(scorching, 6, 0.1f);
  // Both are summed over frames, not over single Burrs. One in fifty is tolerated.
  EXPECT_LT(spared, scorched / 50) << "also those who come later";
}

}  // namespace
}  // namespace vantor
