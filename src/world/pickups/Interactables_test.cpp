/*
 * Tests the interactable components and the tap target in a small fight. Entities are built from
 * JSON, events are raised on them or a body is put into their area, and time is advanced by frames
 * or seconds. The checks then look at parameters, tags or the number of entities.
 */
#include "world/pickups/Interactables.h"

#include <gtest/gtest.h>

#include "engine/collision/Body.h"
#include "entities/damage/Testing.h"
#include "world/pickups/EntityTapableTarget.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

struct InteractablesTest : testing::Test {
  TestFight test;
};

// Follows one override through a repeat, a reset and a destroy; after each the rat must have its 8
// again.
TEST_F(InteractablesTest, ChangesLastForTheirTimeAndGoBackToWhatWasBefore) {
  EntityController& rat = test.Spawn("rat", EEntityGroup::ENEMY);
  rat.SetParameter(P::MAX_SPEED, 8);
  // For 3 seconds this sets MAX_SPEED to 2 on the entities of the group ENEMY.
  const std::string change = R"({"type": "vantor.EntityInteractableParameterChange",
      "_resetTime": 3, "_parameters": [{"Parameter": {"_name": "MAX_SPEED"}, "Value": 2}], "_targetBehaviours":
      {"_targetBehaviours": [)" +
                             TestFight::StepsFrom("Group _groups=ENEMY") + "]}}";
  EntityController& vent = test.Make("Vent", "DEFAULT", {}, change);
  const auto speed = [&] { return rat.GetParameterValue(P::MAX_SPEED); };
  vent.Raise(DoInteractEntityEvent{});
  EXPECT_EQ(speed(), 2);
  test.Seconds(2);
  EXPECT_EQ(speed(), 2);
  // Of 3 seconds 2 are gone; the tolerance allows for whole frames.
  EXPECT_NEAR(vent.GetParameterValue(P::RELOAD_TIME), 1, 0.1f);
  // Once more while it lasts, for whom it was changed and for a new one.
  EntityController& late = test.Spawn("rat", EEntityGroup::ENEMY);
  late.SetParameter(P::MAX_SPEED, 5);
  vent.Raise(DoInteractEntityEvent{});
  // The second event restarted the 3 seconds. At 2.9 the change still holds, although 4.9 have
  // passed since the first; 0.2 more go past the end.
  test.Seconds(2.9);
  EXPECT_EQ(speed(), 2);
  test.Seconds(0.2);
  // A 2 here would mean that the second event had saved the override as the original value.
  EXPECT_EQ(speed(), 8);
  EXPECT_EQ(late.GetParameterValue(P::MAX_SPEED), 5);

  vent.Raise(DoInteractEntityEvent{});
  vent.EventDispatcher()->Raise(DoResetEntityEvent{});
  EXPECT_EQ(speed(), 8);

  EntityController& left = test.Make("Vent", "DEFAULT", {}, change);
  left.Raise(DoInteractEntityEvent{});
  EXPECT_EQ(speed(), 2);
  // No reset event is raised here, so the values have to come back by way of OnDestroy.
  DestroyNow(Ref(&left.View()->Owner()));
  EXPECT_EQ(speed(), 8);
}

TEST_F(InteractablesTest, WhatComesIntoAnAreaLetsOthersSpawn) {
  test.Put("Bee.template.json", TestFight::Authored("Bee", "ENEMY", R"({"type": "vantor.PoolableEntity"})"));
  test.UsePools({"Bee"});
  // The area and the spawner component sit on the hive and meet only through its event. The
  // spawner is a child, referred to by its id, and spawns 3 bees at a time.
  test.Make("Hive", "DEFAULT", {}, R"({"type": "engine.BoxCollider", "isTrigger": true},
      {"type": "vantor.EntityInteractableArea"}, {"type": "vantor.EntityInteractableSpawner", "_spawners": ["#bees"]})",
            R"(, "children": [{"name": "Bees", "id": "bees", "components": [{"type": "vantor.EntityView",
      "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": "bees", "Group": "SPAWNER"}},
      {"type": "vantor.EntitySpawner", "_updateBehaviours": {"_updateBehaviours": [{"type": "vantor.NeverUpdateBehaviourSO"}]},
       "_spawnableEntities": [{"Amount": 3, "Weight": 1, "_biomeEntity":
         {"type": "vantor.BiomeEntityContainer", "_defaultEntityPrefab": {"_prefab": "Bee"}}}]}]}])");
  // Each call makes a new plough at the same place, gives the contact and the spawning three
  // frames and returns all enemies so far, not just the new ones.
  const auto touch = [&] {
    const Ref<SceneObject> plough = SceneObject::Create("plough");
    plough->Add<SphereCollider>();
    plough->Add<Body>();
    test.Frames(3);
    return test.entities->GetControllers(EEntityGroup::ENEMY).Count();
  };
  EXPECT_EQ(touch(), 3u);
  // The area keeps its default of one interaction, so the second plough adds no bees.
  EXPECT_EQ(touch(), 3u) << "only once";
}

TEST_F(InteractablesTest, ATapMarksTheTargetForOneLife) {
  EntityController& rat = test.Spawn<EntityTapableTarget>("rat", EEntityGroup::ENEMY);
  PointerEvent tap;
  // Calls the handler directly, so no pointer input or hit test takes part.
  rat.GetEntityComponent<EntityTapableTarget>()->OnPointerClick(tap);
  EXPECT_TRUE(rat.Tags().Contains(EntityTags::target_override));
  rat.EventDispatcher()->Raise(DoResetEntityEvent{});
  EXPECT_FALSE(rat.Tags().Contains(EntityTags::target_override));
}

}  // namespace
}  // namespace vantor
