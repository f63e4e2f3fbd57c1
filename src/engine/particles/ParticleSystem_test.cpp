/*
 * Lets particle systems run in an application that goes on in fixed steps of a tenth of a second,
 * and checks how many particles there are after so many frames. Since the steps are fixed, the
 * expected counts can be worked out by hand: rate times seconds, and one more for the particle at
 * the very start. Other checks listen for the end of a system, read pixels or count allocations.
 * googletest makes a new fixture for each test, and with it a new application.
 */
#include "engine/particles/ParticleSystem.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/particles/ParticleFeedback.h"
#include "engine/particles/Particles.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Rendering.h"
#include "engine/scene/SceneObject.h"
#include "engine/system/Device.h"

namespace engine {
namespace {

class ParticleSystemTest : public testing::Test {
 protected:
  // The text after << is built only when the check fails, so log[0] isn't touched while the log is
  // empty.
  ~ParticleSystemTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }

  // 10 particles at once that live so long.
  ParticleSystem& AddBurst(float life, Transform* parent = nullptr) {
    auto& system = SceneObject::Create("Burst", parent)->Add<ParticleSystem>();
    system.bursts = {{.count = 10}};
    system.life = life;
    system.Play();
    return system;
  }

  TestApp test{0.1};
};

TEST_F(ParticleSystemTest, EndsWhenTheLastBelowHasEnded) {
  ParticleSystem& root = AddBurst(0.3f);
  ParticleSystem& child = AddBurst(1, &root.Transform());
  int ends = 0;
  root.stopped.Add([&] { ++ends; });
  // After 0.6 s the root's own particles (0.3 s) are gone, but the child's (1 s) hold back the
  // event. After 1.6 s both are over.
  test.Frames(6);
  EXPECT_EQ(root.Count(), 0u);
  EXPECT_EQ(child.Count(), 10u);
  EXPECT_TRUE(root.IsAlive());
  EXPECT_EQ(ends, 0);
  test.Frames(10);
  EXPECT_FALSE(root.IsAlive());
  EXPECT_EQ(ends, 1);

  root.Play();
  EXPECT_TRUE(child.IsPlaying());
  test.Frames(20);
  EXPECT_EQ(ends, 2);
}

TEST_F(ParticleSystemTest, MayBeDestroyedOrPlayedAgainByThoseWhoHearItsEnd) {
  // A Ref turns false once its object is destroyed, where a plain reference would dangle.
  Ref<ParticleSystem> first(&AddBurst(0.1f));
  ParticleSystem& second = AddBurst(0.1f);
  first->stopped.Add([&] { DestroyNow(Ref<SceneObject>(&first->Owner())); });
  second.stopped.Add([&] { second.Play(); });
  test.Frames(3);
  EXPECT_FALSE(first);
  EXPECT_EQ(second.Count(), 10u);
}

TEST_F(ParticleSystemTest, NothingIsLeftOfTheLastLife) {
  ParticleSystem& system = AddBurst(5);
  system.rate = 100;
  int ends = 0;
  system.stopped.Add([&] { ++ends; });
  test.Frames(3);
  system.Pause();
  system.Owner().SetActive(false);
  EXPECT_EQ(system.Count(), 0u);
  test.Frames(2);

  system.playAutomatically = false;
  system.Transform().SetPosition({1000, 0, 0});
  system.Owner().SetActive(true);
  test.Frames(2);
  EXPECT_FALSE(system.IsAlive());
  EXPECT_EQ(ends, 0);
  system.bursts.clear();
  system.Play();
  test.Frames(2);
  // 0.2 s at 100 a second makes 20, plus the first. Old particles or an owed fraction from the
  // life before would change the number.
  EXPECT_EQ(system.Count(), 21u);
}

TEST_F(ParticleSystemTest, SendsOutAsManyAsItsRateSaysUntilItIsStopped) {
  auto& system = SceneObject::Create("Smoke")->Add<ParticleSystem>();
  system.rate = 25;
  system.life = 100;
  system.Play();
  test.Frames(20);
  // 2 s at 25 a second makes 50, plus the first.
  EXPECT_EQ(system.Count(), 51u);
  system.rateMultiplier = 0;
  test.Frames(10);
  EXPECT_EQ(system.Count(), 51u);
  EXPECT_TRUE(system.IsPlaying());
  system.rateMultiplier = 2;
  test.Frames(10);
  // 1 s at twice the rate of 25 adds 50.
  EXPECT_EQ(system.Count(), 101u);

  system.Stop();
  test.Frames(5);
  EXPECT_EQ(system.Count(), 101u);
  EXPECT_TRUE(system.IsAlive());
  system.Clear();
  EXPECT_FALSE(system.IsAlive());
  system.Emit(1000);
  EXPECT_EQ(system.Count(), 500u);  // the limit
}

TEST_F(ParticleSystemTest, StandsStillWhileItOrTheGameIsPaused) {
  ParticleSystem& system = AddBurst(0.5f);
  ParticleSystem& other = AddBurst(0.5f);
  other.unscaled = true;
  test.Frames(2);
  system.Pause();
  test.Frames(10);
  EXPECT_EQ(system.Count(), 10u);
  EXPECT_EQ(other.Count(), 0u);
  system.Play();  // goes on
  Particles::Current().paused = true;
  other.Play();
  test.Frames(10);
  // Still 10: had Play() begun anew after the pause, a second burst would have made it 20.
  EXPECT_EQ(system.Count(), 10u);
  EXPECT_EQ(other.Count(), 0u);
  Particles::Current().paused = false;
  // 0.2 s before the pause and 0.6 s now are more than its life of 0.5 s.
  test.Frames(6);
  EXPECT_FALSE(system.IsAlive());
}

TEST_F(ParticleSystemTest, SystemsAreDrawnTogether) {
  Device::Current().screen.SetSize(32, 32);
  auto& camera = SceneObject::Create("Eye")->Add<Camera>();
  camera.SetOrthographic(true);
  camera.SetClearFlags(CameraClear::Color);
  camera.SetBackgroundColor(kBlack);
  for (const float x : {-2.5f, 2.5f}) {
    ParticleSystem& system = AddBurst(100);
    system.Transform().SetPosition({x, 0, 10 + x});
    system.look = ParticleLook::Disc;
    system.speed = 0;
    system.size = 4;
    system.color = {x > 0 ? 1.0f : 0.0f, 1, 0, 1};
    system.Play();
  }
  test.Frames();
  // Set back after a first frame, so that only the frame that takes the picture is counted.
  Graphics::Current().Counters() = {};
  const Task<Bitmap> picture = Rendering::Current().TakePicture();
  test.Frames();
  EXPECT_EQ(Graphics::Current().Counters().draws, 1);
  const auto at = [&](int x, int y) {
    const uint8_t* pixel = picture.Result().At(x, y);
    return std::array{pixel[0], pixel[1], pixel[2]};
  };
  EXPECT_EQ(at(8, 16), (std::array<uint8_t, 3>{0, 255, 0}));
  EXPECT_EQ(at(24, 16), (std::array<uint8_t, 3>{255, 255, 0}));
  // If 2.5 units take 8 pixels, the disc's radius of 2 is 6.4 pixels. This pixel is about 6 away
  // both across and down: inside a square of that size, outside the disc.
  EXPECT_EQ(at(2, 10), (std::array<uint8_t, 3>{0, 0, 0}));  // round
}

TEST_F(ParticleSystemTest, PlaysAsAFeedback) {
  const Ref<SceneObject> object = SceneObject::Create("Gun");
  auto& player = object->Add<FeedbackPlayer>();
  auto& system = SceneObject::Create("Smoke", &object->Transform())->Add<ParticleSystem>();
  system.bursts = {{.count = 3}};
  system.playAutomatically = false;
  // The system may have started when it was added, before playAutomatically was turned off.
  system.Stop();
  const auto feedback = New<ParticleFeedback>();
  feedback->moves = true;
  feedback->delay = 0.2f;
  player.feedbacks = {feedback};
  player.Play({0, 7, 0});
  // The delay of 0.2 s takes two frames, so nothing may come after the first.
  test.Frames();
  EXPECT_EQ(system.Count(), 0u);
  test.Frames();
  EXPECT_EQ(system.Count(), 3u);
  EXPECT_EQ(system.Transform().Position(), Vector3(0, 7, 0));
  player.Reset();
  EXPECT_EQ(system.Count(), 0u);
}

TEST_F(ParticleSystemTest, AsksForNoMemoryInItsRun) {
  auto& system = SceneObject::Create("Smoke")->Add<ParticleSystem>();
  system.rate = 50;
  system.Play();
  // 3 s are well over the life of 1 s, so the number of particles has settled at about 50 and the
  // lists have grown as far as they need.
  test.Frames(30);
  EXPECT_EQ(CountAllocations([&] { test.Frames(30); }), 0u);
}

}  // namespace
}  // namespace engine
