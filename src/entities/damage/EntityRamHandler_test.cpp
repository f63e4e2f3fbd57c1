/*
 * Lets a train ram rats and checks damage, cooldown, lost speed and throwing. The fixture builds a
 * navigation surface on a flat ground, which the thrown rat's agent stands on. Train and Rat make
 * the two sides, and the rams happen in the frames that pass afterwards.
 */
#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationSurface.h"
#include "entities/damage/EntityThrowable.h"
#include "entities/damage/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

class EntityRamHandlerTest : public testing::Test {
 protected:
  EntityRamHandlerTest() {
    surface->SetGeometry(NavigationGeometry::Colliders);
    const Ref<SceneObject> ground = SceneObject::Create("ground");
    // The box is 1 metre high, so its top lies at height 0.
    ground->Transform().SetPosition({0, -0.5f, 0});
    ground->Add<BoxCollider>().SetSize({100, 1, 100});
    // The ground has to be there before this, as the surface is built from colliders.
    test.Await(surface->Build(4));
  }
  ~EntityRamHandlerTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }
  // A train of 2 metres that drives forward, as fast as it's told.
  EntityController& Train(float speed) {
    // The handler refers to the child's box by its id. At 2 metres in size it reaches 1 metre
    // ahead of the train.
    EntityController& train = test.Make("Train", "PLAYER", {0, 0, 0}, R"({"type": "vantor.EntityImpactDecelerator"},
          {"type": "vantor.EntityRamHandler", "_collders": ["#ram"], "_layerMask": [0], "m_cooldown": 0.5,
           "_excludedTags": ["player"], "_pushForce": 4, "_verticalPushForce": 6})",
                                        R"(, "children": [{"name": "Ram", "id": "ram", "components": [
          {"type": "engine.BoxCollider", "size": [2, 2, 2], "isTrigger": true}]}])");
    train.Tags().Add(EntityTags::player);
    train.SetParameter(P::MAX_SPEED, 20);
    train.SetParameter(P::CURRENT_SPEED, speed);
    train.SetParameter(P::ATTACK, 150);
    train.SetParameter(P::DAMAGE, 40);
    train.SetParameter(P::PUSHING_FORCE, 1);
    return train;
  }
  // With 1000 health a rat outlives many rams, and the sphere is what the box finds.
  EntityController& Rat(Vector3 place, const std::string& components = "") {
    return test.Make(
        "Rat", "ENEMY", place,
        R"({"type": "vantor.EntityHealth", "_health": 1000}, {"type": "engine.SphereCollider"})" + components);
  }
  TestFight test;
  Ref<NavigationSurface> surface = Ref(&SceneObject::Create("surface")->Add<NavigationSurface>());
};

TEST_F(EntityRamHandlerTest, WhoIsRammedAndHowOften) {
  Train(10);
  EntityController &near = Rat({0, 0, 1}), &far = Rat({0, 0, 4}), &friendly = Rat({0.5f, 0, 1});
  friendly.Tags().Add(EntityTags::player);
  test.Frames(2);
  // 10 of 20 is half speed: 0.5 * 1.5 * 40 = 30.
  EXPECT_EQ(TestFight::HealthOf(near), 970);
  test.Seconds(0.4);
  EXPECT_EQ(TestFight::HealthOf(near), 970);
  // About 0.6 seconds after the first ram the cooldown of 0.5 is over, and a second one takes 30
  // more.
  test.Seconds(0.2);
  EXPECT_EQ(TestFight::HealthOf(near), 940);
  EXPECT_EQ(TestFight::HealthOf(far), 1000);
  EXPECT_EQ(TestFight::HealthOf(friendly), 1000);
  // Rams go on during this second, so they are covered too, not just the search.
  EXPECT_EQ(CountAllocations([&] { test.Seconds(1); }), 0u);
}

TEST_F(EntityRamHandlerTest, WhatIsRammedSlowsTheTrain) {
  EntityController &train = Train(20), &rock = Rat({0, 0, 1});
  rock.SetParameter(P::PUSHING_FORCE, 0.25f);
  test.Frames(2);
  // The rock's force of 0.25 takes a quarter of the top speed: 20 - 5.
  EXPECT_EQ(train.GetParameterValue(P::CURRENT_SPEED), 15);
}

TEST_F(EntityRamHandlerTest, WhoCanWalkIsThrownAndStunned) {
  Train(10);
  EntityController& rat = Rat({0, 0, 1}, R"(, {"type": "vantor.EntityThrowable", "_maxVerticalVelocity": 5})");
  NavigationAgent& agent = *rat.View()->Get<NavigationAgent>();
  // Puts the agent on the surface, where it can be moved.
  agent.Warp({0, 0, 1});
  test.Frames(2);
  EXPECT_GT(agent.Velocity().z, 1);
  float highest = 0;
  int stunned = 0;
  for (int i = 0; i < 50; ++i) {
    highest = std::max(highest, agent.BaseOffset());
    stunned += rat.GetParameterValue(P::STUNNED) > 0;
    test.Frames();
  }
  // Up with 3 metres a second, and down by three times the gravity.
  EXPECT_NEAR(highest, 3 * 3 / (2 * 3 * 9.81f), 0.05f);
  // Up and down again takes 2 * 3 / 29.43 = 0.2 seconds, about ten frames of 0.02.
  EXPECT_NEAR(stunned, 2 * 3 / (3 * 9.81f) / 0.02f, 3);
  EXPECT_EQ(agent.BaseOffset(), 0);

  const auto throwable = rat.GetEntityComponent<EntityThrowable>();
  // With this resistance the same kind of throw must not stun.
  rat.SetParameter(P::PUSHING_RESISTANCE, -1);
  throwable->Throw(1, {0, 9, 9});
  test.Frames(2);
  EXPECT_EQ(rat.GetParameterValue(P::STUNNED), 0);
  // Set back, so that the disabled agent alone is the reason in the next case.
  rat.SetParameter(P::PUSHING_RESISTANCE, 0);
  agent.SetEnabled(false);
  throwable->Throw(1, {0, 9, 9});
  test.Frames(2);
  EXPECT_EQ(rat.GetParameterValue(P::STUNNED), 0);
}

}  // namespace
}  // namespace vantor
