/*
 * Checks that a clip event whose operation is "ActivateParticles" starts a stopped particle system
 * on the same object, once playback has passed the event's time and not before.
 */
#include "meta/road/ParticleActivator.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/motion/AnimationClip.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/scene/SceneObject.h"

namespace vantor {
namespace {

TEST(ParticleActivatorTest, ClipsPlayParticles) {
  engine::TestApp test;
  const auto clip = engine::New<engine::AnimationClip>();
  clip->events = {{.time = 0.1f, .operation = "ActivateParticles"}};
  const auto object = engine::SceneObject::Create("Rail");
  auto& particles = object->Add<engine::ParticleSystem>();
  particles.rate = 100;
  // Stopped by hand, so that the last check can't pass without the clip's event.
  particles.Stop();
  object->Add<ParticleActivator>();
  object->Add<engine::ClipPlayer>().SetClip(clip);
  object->Get<engine::ClipPlayer>()->Play();
  // Two frames end before the event at 0.1 seconds.
  test.Frames(2);
  EXPECT_FALSE(particles.IsPlaying());
  test.Seconds(0.15);
  EXPECT_TRUE(particles.IsPlaying());
}

}  // namespace
}  // namespace vantor
