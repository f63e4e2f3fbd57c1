/*
 * Tests the simulation service in a test app with a real event bus: pause tokens, focus, the
 * clock, and the components that stop animators, particles and sounds. The fixture writes down
 * each pause event, so a test can check order and number in one comparison. Most effects are
 * checked right after a token is requested or disposed, because they follow at once; frames run
 * only where time has to pass.
 */
#include "entities/simulation/SimulationService.h"

#include <gtest/gtest.h>

#include "core/services/Testing.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/motion/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/picture/ShaderValues.h"
#include "engine/sound/AudioSource.h"
#include "entities/simulation/SimulationPausable.h"

namespace vantor {
namespace {

using namespace engine;

class SimulationTest : public testing::Test {
 protected:
  SimulationTest() {
    // Adds a p for each pause and an r for each return, so a superfluous event shows as an extra
    // letter.
    bus->AddListener<SimulationPaused>(
        [this](const SimulationPaused& event) { changes += event.isPaused ? "p" : "r"; });
  }
  // Each test also fails if anything was logged. The first entry is read only when the check
  // fails, so an empty log is no problem.
  ~SimulationTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }

  // Stands first, because the services below are created in it and must go before it does.
  TestApp test{0.1};
  Ref<EventDispatcherService> bus = Serve<EventDispatcherService>(test);
  Ref<SimulationService> simulation = Serve<SimulationService>(test);
  std::string changes;
};

TEST_F(SimulationTest, StandsStillWhileATokenLives) {
  const auto first = simulation->Pause(), second = simulation->Pause();
  EXPECT_TRUE(simulation->IsPaused());
  EXPECT_FALSE(CollisionWorld::Current().IsStepping());
  first->Dispose();
  // Disposing again must not count again, or the second token would lose its hold.
  first->Dispose();
  EXPECT_TRUE(simulation->IsPaused());
  second->Dispose();
  EXPECT_TRUE(CollisionWorld::Current().IsStepping());
  // Never disposed, so that ResetService has a token to clear.
  const auto forgotten = simulation->Pause();
  simulation->ResetService();
  EXPECT_FALSE(simulation->IsPaused());
  // Two overlapping tokens give one p and one r; the forgotten token and its clearing give the
  // other pair.
  EXPECT_EQ(changes, "prpr");

  EXPECT_FALSE(CollisionWorld::Current().IsStepping()) << "what is hit would call services that are gone";
  test.Await(simulation->AsyncInit());
  EXPECT_TRUE(CollisionWorld::Current().IsStepping());
}

TEST_F(SimulationTest, WaitsForPlayersWhoAreAway) {
  test.app.SetFocus(false);
  EXPECT_TRUE(simulation->IsPaused());
  test.app.SetFocus(true);
  EXPECT_FALSE(simulation->IsPaused());
}

TEST_F(SimulationTest, CountsTimeForShadersToo) {
  // Both steps and their sum are exact in binary, so the comparison needs no tolerance.
  simulation->AddToSimulationTime(0.5f);
  simulation->AddToSimulationTime(0.25f);
  EXPECT_EQ(simulation->SimulationTime(), 0.75f);
  EXPECT_EQ(simulation->SimulationFrame(), 2);
  EXPECT_EQ(ShaderGlobals::Current().Float("_LocalTime"), 0.75f);
  simulation->ResetSimulationTime();
  EXPECT_EQ(simulation->SimulationFrame(), 0);
  EXPECT_EQ(ShaderGlobals::Current().Float("_LocalTime"), 0);
  test.Frames();
  EXPECT_FLOAT_EQ(Time().delta, 1.0f / 15);  // however long the frame was
}

TEST_F(SimulationTest, StopsAnimatorsByTwoSwitches) {
  const auto object = SceneObject::Create("Monster");
  auto& animator = SceneObject::Create("Body", &object->Transform())->Add<Animator>();
  const auto pause = simulation->Pause();
  // Added during the pause, it has missed the event and must stop the animator on being enabled.
  // The animator sits on a child, which the search has to reach.
  auto& pausable = object->Add<SimulationPausableAnimator>();
  EXPECT_EQ(animator.speed, 0);
  const auto own = pausable.ManualPause();
  // The simulation goes on, but the component's own token still holds the animator.
  pause->Dispose();
  EXPECT_EQ(animator.speed, 0);
  own->Dispose();
  EXPECT_EQ(animator.speed, 1);
}

TEST_F(SimulationTest, LetsGoOnOnlyTheParticlesThatItStopped) {
  auto& smoke = SceneObject::Create("Smoke")->Add<ParticleSystem>();
  auto& burst = SceneObject::Create("Burst", &smoke.Transform())->Add<ParticleSystem>();
  auto& pausable = smoke.Owner().Add<SimulationPausableParticleSystem>();
  smoke.rate = 100;
  smoke.Play();
  // Stopped before the pause, the system below must still be stopped after it.
  burst.Stop();
  test.Frames();
  const auto pause = simulation->Pause(), own = pausable.ManualPause();
  // An unchanged count after a frame shows that no particle was born or died in the pause.
  const size_t count = smoke.Count();
  test.Frames();
  EXPECT_EQ(smoke.Count(), count);
  pause->Dispose();
  EXPECT_TRUE(smoke.IsPaused());
  own->Dispose();
  test.Frames();
  EXPECT_GT(smoke.Count(), count);
  EXPECT_FALSE(burst.IsPlaying());
}

TEST_F(SimulationTest, HoldsOnlySoundsThatPlay) {
  auto& source = SceneObject::Create("Hammer")->Add<AudioSource>();
  source.SetClip(AudioClip::FromRecipe({.length = 1, .tracks = {SoundTrack()}}));
  source.SetLoop(true);
  source.Owner().Add<SimulationPausableAudioSource>();
  // A pause over a silent source: its end must not start the sound.
  simulation->Pause()->Dispose();
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  test.Frames(3);
  const float time = source.Time();
  {
    // Holds the token to the end of the block, where the sound must go on.
    const TokenHold pause(simulation->Pause());
    test.Frames(3);
    EXPECT_FALSE(source.IsPlaying());
  }
  EXPECT_TRUE(source.IsPlaying());
  // The same time shows that it goes on from where it was and does not begin anew.
  EXPECT_EQ(source.Time(), time);
}

}  // namespace
}  // namespace vantor
