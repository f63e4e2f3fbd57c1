/*
 * Plays the Chase scene from the project's own content on a test screen, then taps the chasers
 * that have come near the train. It covers navigation, shots and picking in one run.
 */
#include "app/showcase/Chase.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/interface/Testing.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/picture/Camera.h"
#include "engine/scene/Scene.h"

namespace vantor {
namespace {

using namespace engine;

// The engine's rooms together: ground for those who run, shots that hit them, a finger that picks one.
TEST(ChaseTest, TheyRunAreHitAndJump) {
  TestScreen screen;
  Content::Current().Mount(Content::ProjectFolder());
  SceneWorld::Current().SetSource(New<ContentScenes>());
  screen.Await(SceneWorld::Current().Load("Chase")->Done());
  const Ref<Chase> chase = SceneWorld::Current().FindFirst<Chase>();
  // OnStart alone reads the counts, so they have to be set before it runs.
  chase->chaserCount = 100;
  chase->shotCount = 300;
  screen.Seconds(4);

  std::vector<Ref<Chaser>> near;
  for (const Ref<Chaser>& chaser : SceneWorld::Current().FindAll<Chaser>()) {
    const float distance = (chaser->Transform().Position() - chase->middle->Position()).Length();
    // No chaser starts nearer than 30 units, so one within 20 shows that the gap has closed.
    if (distance < 20) near.push_back(chaser);
  }
  EXPECT_GT(near.size(), 20u);
  EXPECT_GT(chase->sparks->Count(), 0u);

  for (const Ref<Chaser>& chaser : near) {
    // Aims a little above the chaser's origin, at its body and not at its feet.
    screen.Tap(Camera::Main()->WorldToScreenPoint(chaser->Transform().Position() + kUp * 0.6f).XY());
  }
  screen.Seconds(0.1);
  // A jump is about 0.76 high after 0.1 seconds. One flyer is enough, as chasers may hide each
  // other from the finger.
  const auto flies = [](const Ref<Chaser>& chaser) { return chaser->Transform().Position().y > 0.5f; };
  EXPECT_TRUE(std::any_of(near.begin(), near.end(), flies));
  // Anything that was logged on the way fails the test.
  for (const LogEntry& entry : screen.log) ADD_FAILURE() << entry.text;
}

}  // namespace
}  // namespace vantor
