/*
 * Checks the arc of a jump on its own first, then whole jumps of an agent between two walkable
 * fields. The fixture builds the ground, spawns the agent, sends it across the gap and stops
 * stepping once it is well above the ground, so a test of the fixture begins in the middle of a
 * jump. From there the tests pause, resume or reset, and look at the height and at whether the
 * agent is enabled.
 */
#include "entities/movement/EntityNavMeshJumper.h"

#include <gtest/gtest.h>

#include "engine/collision/Collider.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/Testing.h"
#include "entities/movement/NavMeshAgentWrapper.h"

namespace vantor {
namespace {

using namespace engine;

TEST(EntityNavMeshJumperTest, WaysHaveTheirTopWhereItIsAsked) {
  struct Case {
    float y0, y1, peak;
  };
  for (const Case& c : {Case{0, 0, 1}, {4, 0, 6}, {0, 20, 25}, {3, 3, 3}, {0, 1, 0.5f}}) {
    const auto at = [&](float t) { return EntityNavMeshJumper::Parabola1D(t, c.y0, c.y1, c.peak); };
    EXPECT_NEAR(at(0), c.y0, 1e-4f);
    EXPECT_NEAR(at(1), c.y1, 1e-3f);
    float highest = -1e9f;
    for (int i = 0; i <= 1000; ++i) highest = std::max(highest, at(static_cast<float>(i) / 1000));
    // A peak below one of the ends doesn't lower that end: from 0 to 1 with a peak of 0.5 the
    // highest point is 1.
    EXPECT_NEAR(highest, std::max({c.y0, c.y1, c.peak}), 0.01f);
  }
}

// Two fields with a gap between them, and one who wants to get across.
class HopperTest : public testing::Test {
 protected:
  HopperTest() {
    // The tops lie at y = 0. The fields reach over z from -5 to 5 and from 9 to 19, so the link
    // from 4 to 10 has both ends a metre inside them.
    for (const float z : {0.0f, 14.0f}) {
      const Ref<SceneObject> field = SceneObject::Create("field");
      field->Transform().SetPosition({0, -0.5f, z});
      field->Add<BoxCollider>().SetSize({10, 1, 10});
    }
    const Ref<SceneObject> bridge = SceneObject::Create("link");
    RecordFromJson(TypeInfoOf<NavigationLink>(), &bridge->Add<NavigationLink>(),
                   R"({"startPoint": [0, 0, 4], "endPoint": [0, 0, 10], "width": 6})");
    auto& surface = SceneObject::Create("surface")->Add<NavigationSurface>();
    surface.SetGeometry(NavigationGeometry::Colliders);
    test.Await(surface.Build(4));

    hopper = &test.Spawn<NavigationAgent, NavMeshAgentWrapper, EntityNavMeshJumper>(TestEntities::Config("hopper"));
    agent = Ref(&hopper->GetEntityComponent<NavMeshAgentWrapper>()->Agent());
    agent->Warp({0, 0, 0});
    test.Frames();
    agent->SetDestination({0, 0, 16});
    // The count of frames is limited, so an agent that doesn't jump fails the check below instead
    // of looping forever.
    for (int i = 0; i < 400 && Height() < 0.6f; ++i) test.Frames();
    EXPECT_GT(Height(), 0.6f);
  }
  float Height() const { return hopper->Transforms().root->Position().y; }

  TestEntities test;
  EntityController* hopper = nullptr;
  Ref<NavigationAgent> agent;
};

TEST_F(HopperTest, JumpsWaitWhileTheSimulationIsPaused) {
  const float before = Height();
  const auto pause = test.simulation->Pause();
  test.Seconds(1);
  EXPECT_NEAR(Height(), before, 0.3f);
  pause->Dispose();
  // The highest point is gathered on the way, because the agent has landed by the end.
  float highest = 0;
  for (int i = 0; i < 100; ++i) {
    test.Frames();
    highest = std::max(highest, Height());
  }
  EXPECT_GT(highest, 0.8f);
  // The far field begins at z = 9.
  EXPECT_GT(hopper->Transforms().root->Position().z, 9);
  EXPECT_TRUE(agent->IsOnGround());
}

// The agent rests while a jump goes on after a pause, and isn't left so for the next life.
TEST_F(HopperTest, WhoDiesInAJumpCanWalkAgain) {
  test.simulation->Pause()->Dispose();
  test.Frames();
  EXPECT_FALSE(agent->IsEnabled());
  // Called in the middle of the jump, where the agent is still switched off.
  hopper->GetEntityComponent<EntityNavMeshJumper>()->OnReset(false);
  EXPECT_TRUE(agent->IsEnabled());
}

}  // namespace
}  // namespace vantor
