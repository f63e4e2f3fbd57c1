/*
 * Tests walking on a real navigation surface: how targets are chosen, counted and kept, what
 * pauses, resets and parameters do, and where the movement behaviours lead. The fixture builds a
 * flat ground, and Walker puts together a template from pieces of JSON and places an instance of
 * it. The tests then let frames or seconds of the simulation pass and read the agent, the place
 * and the parameters of the entity. Targets are entities of the group ENEMY_TARGET, and a walker
 * takes the nearest.
 */
#include "entities/movement/EntityMovement.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/types/Describe.h"
#include "entities/movement/EntityNavmeshTarget.h"
#include "entities/targeting/IAttacker.h"
#include "entities/targeting/Testing.h"
#include "railway/RailwaysController.h"

namespace vantor {
namespace {

using namespace engine;

// Gives a walker a last target far behind its start, so that turning to the victim can be told
// from looking along the way. It is registered under the name that the template in the test uses.
struct Claws : EntityComponent, IAttacker {
  static void Describe(TypeBuilder& type) { type.Class<Claws>("Test.EntityHealth").Base<EntityComponent>(); }
  Vector3 LastTargetPosition() const override { return {0, 5, -50}; }
};

class EntityMovementTest : public testing::Test {
 protected:
  EntityMovementTest() {
    TypeRegistry::Current().Add<Claws>();
    // The ground is a bare box collider without anything to draw, so the surface has to be built
    // from colliders.
    surface->SetGeometry(NavigationGeometry::Colliders);
    // The centre at -0.5 and a height of 1 put the top at y = 0; the ground reaches from -100 to
    // 100 in x and z.
    Box({0, -0.5f, 0}, {200, 1, 200});
    // Walkers are warped onto the surface, so the tests may begin only after it is built.
    test.Await(surface->Build(4));
  }
  static Ref<SceneObject> Box(Vector3 place, Vector3 size) {
    const Ref<SceneObject> object = SceneObject::Create("box");
    object->Transform().SetPosition(place);
    object->Add<BoxCollider>().SetSize(size);
    return object;
  }
  // One who goes for targets of the group ENEMY_TARGET.
  EntityController& Walker(Vector3 place, const std::string& behaviour = R"("type": "vantor.MovementBehaviourSO")",
                           const std::string& settings = "", const std::string& components = "") {
    // Each walker adds a template, so the number gives each its own name. The settings and
    // components are pasted behind finished JSON values and have to begin with a comma.
    const std::string name = "Walker" + std::to_string(_templates.size());
    test.Put(name + ".template.json",
             R"({"components": [{"type": "vantor.EntityView", "_entityConfig":
                   {"type": "vantor.EntityConfigSO", "Id": "walker", "Group": "ENEMY"}},
                 {"type": "vantor.EntityMovement", "_movementBehaviour": {)" +
                 behaviour + R"(}, "targetBehaviour": {"_targetBehaviours": [)" +
                 TestTargets::StepsFrom("Group _groups=ENEMY_TARGET, SortedDistance") + "]}" + settings + "}" +
                 components + "]}");
    // The new file is mounted before it is loaded by its name.
    test.Mount();
    const auto& made = _templates.emplace_back(Content::Current().Load<Template>(name));
    EntityController& walker = made->Instantiate()->Get<EntityView>()->Controller();
    // Goes through the agent instead of the transform, so that the agent itself starts from this
    // place.
    AgentOf(walker).Warp(place);
    return walker;
  }
  static NavigationAgent& AgentOf(EntityController& walker) { return *walker.View()->Get<NavigationAgent>(); }
  static float AmountOf(EntityController& entity) { return entity.GetParameterValue(EntityParameters::AMOUNT); }
  // Leaves out the height, which doesn't matter for where a walker stands or goes.
  static float Flat(Vector3 a, Vector3 b) { return Distance(Vector2(a.x, a.z), Vector2(b.x, b.z)); }

  TestTargets test;
  // Declared after the test world, so it is made later and released earlier.
  Ref<NavigationSurface> surface = Ref(&SceneObject::Create("surface")->Add<NavigationSurface>());
  std::vector<Ptr<Template>> _templates;
};

TEST_F(EntityMovementTest, WalkersComeAndAreCounted) {
  EntityController& point = test.Spawn("point", EEntityGroup::ENEMY_TARGET, {0, 0, 10});
  EntityController &first = Walker({0, 0, 0}), &second = Walker({8, 0, 12});
  test.Seconds(1);
  EXPECT_GT(first.TargetPosition().z, 1);
  EXPECT_GT(first.GetParameterValue(EntityParameters::CURRENT_SPEED), 3);
  // Both have the same single choice, and each adds one.
  EXPECT_EQ(AmountOf(point), 2);

  // A better target takes its share.
  EntityController& nearer =
      test.Spawn("nearer", EEntityGroup::ENEMY_TARGET, first.TargetPosition() + Vector3(-2, 0, 0));
  test.Frames(2);
  // The new target stands 2 metres beside the first walker, which changes over and takes its share
  // along; the second is still closer to the old one.
  EXPECT_EQ(AmountOf(point), 1);
  EXPECT_EQ(AmountOf(nearer), 1);
  // A reset gives the share back at once, without a frame between.
  second.EventDispatcher()->Raise<DoResetEntityEvent>();
  EXPECT_EQ(AmountOf(point), 0);

  for (EntityController* target : {&point, &nearer}) target->EventDispatcher()->Raise<DoResetEntityEvent>();
  test.Frames(2);
  // With both targets reset there is nobody left to go for.
  EXPECT_TRUE(AgentOf(first).IsStopped());
}

TEST_F(EntityMovementTest, APauseFreezesWalkers) {
  test.Spawn("point", EEntityGroup::ENEMY_TARGET, {0, 0, 20});
  EntityController& walker = Walker({0, 0, 0});
  test.Seconds(1);
  NavigationAgent& agent = AgentOf(walker);
  const Vector3 place = walker.TargetPosition(), velocity = agent.Velocity();
  {
    // The pause lasts until the token is disposed of.
    const Ptr<IToken> pause = test.simulation->Pause();
    EXPECT_FALSE(agent.IsEnabled());
    test.Seconds(1);
    EXPECT_EQ(walker.TargetPosition(), place);
    pause->Dispose();
  }
  EXPECT_TRUE(agent.IsEnabled() && agent.HasPath());
  // The velocity comes back as it was before the pause, so the walker doesn't have to speed up
  // from rest.
  EXPECT_LT(Distance(agent.Velocity(), velocity), 0.01f);
  test.Seconds(1);
  EXPECT_GT(walker.TargetPosition().z, place.z + 2);
}

TEST_F(EntityMovementTest, ATargetIsKeptForAWhile) {
  EntityController& first = test.Spawn("first", EEntityGroup::ENEMY_TARGET, {0, 0, 30});
  Walker({0, 0, 0}, R"("type": "vantor.MovementBehaviourSO")",
         R"(, "_updateTargetOnlyIfIsInvalid": true, "_firstTargetTimeoutIsRandom": false,
              "_currentTargetValidation": {"_targetBehaviours": [)" +
             TestTargets::StepsFrom("FilterParameter _parameter=CURRENT_HEALTH _hasMinLimit=true") + "]}");
  // The walker has to settle on the first target before a nearer one appears.
  test.Frames(2);
  EntityController& second = test.Spawn("second", EEntityGroup::ENEMY_TARGET, {0, 0, 20});
  test.Seconds(0.8);
  // After about 0.8 seconds the default timeout of 1 second still holds, though the second target
  // is 10 metres nearer. A random first timeout could have ended by now, which is why it is
  // switched off.
  EXPECT_EQ(AmountOf(first), 1);
  test.Seconds(0.4);
  // Now about 1.2 seconds have passed, and the nearer one wins.
  EXPECT_EQ(AmountOf(second), 1);
  EntityController& third = test.Spawn("third", EEntityGroup::ENEMY_TARGET, {0, 0, 15});
  test.Frames(2);
  // The change began a new timeout, so the third has to wait although it is nearer still.
  EXPECT_EQ(AmountOf(second), 1);
  // Fails the filter of the validation, which ends the choice before its timeout does.
  second.SetParameter(EntityParameters::CURRENT_HEALTH, -1);
  test.Frames(2);
  EXPECT_EQ(AmountOf(third), 1);
}

TEST_F(EntityMovementTest, WhoHasArrivedTurnsToItsVictim) {
  test.Spawn("point", EEntityGroup::ENEMY_TARGET, {0, 0, 3});
  EntityController& walker = Walker({0, 0, 0}, R"("type": "vantor.MovementBehaviourSO")", "",
                                    R"(, {"type": "Test.EntityHealth"}, {"type": "vantor.EntityRotationToTarget"})");
  // The walker has 3 metres to go and arrives within this range of the point, not on it.
  walker.SetParameter(EntityParameters::RANGE, 1);
  test.Seconds(1);
  // Still looks along its way, towards positive z.
  EXPECT_GT(walker.Transforms().root->Forward().z, 0.9f);
  test.Seconds(4);
  // Once there, it looks towards the last target position at z = -50.
  EXPECT_LT(walker.Transforms().root->Forward().z, -0.9f);
}

TEST_F(EntityMovementTest, WalkingAllocatesNothing) {
  test.Spawn("point", EEntityGroup::ENEMY_TARGET, {0, 0, 45});
  Walker({0, 0, 0});
  Walker({5, 0, 0}, R"("type": "vantor.KeepDistanceMovementBehaviourSO")");
  // Lets the walkers get going first, so that what is allocated at the start stays out of the
  // count.
  test.Seconds(2);
  EXPECT_EQ(CountAllocations([&] { test.Frames(30); }), 0u);
}

TEST_F(EntityMovementTest, VehiclesTurnInACurve) {
  EntityController& point = test.Spawn("point", EEntityGroup::ENEMY_TARGET, {0, 0, 40});
  constexpr char kStraight[] = R"("type": "vantor.MovementBehaviourSO")";
  EntityController &walker = Walker({0, 0, 0}, kStraight),
                   &truck = Walker({0, 0, -10}, kStraight, "", R"(, {"type": "vantor.EntityVehicleAgentRotation"})");
  test.Seconds(1.5);
  // The target jumps from straight ahead to the side while both are moving.
  point.Transforms().root->SetPosition({40, 0, 0});
  const float walkerZ = walker.TargetPosition().z, truckZ = truck.TargetPosition().z;
  test.Seconds(1);
  // The truck can't turn on the spot and runs on farther along its old direction than the walker
  // does.
  EXPECT_GT(truck.TargetPosition().z - truckZ, walker.TargetPosition().z - walkerZ + 0.1f);
  test.Seconds(3);
  // In the end it comes round as well.
  EXPECT_GT(truck.TargetPosition().x, 5);
}

TEST_F(EntityMovementTest, RangeAndSpeedFollowTheParameters) {
  test.Spawn("point", EEntityGroup::ENEMY_TARGET, {90, 0, 0});
  EntityController& walker = Walker({0, 0, 0});
  NavigationAgent& agent = AgentOf(walker);
  walker.SetParameter(EntityParameters::RANGE, 10);
  EXPECT_FLOAT_EQ(agent.StoppingDistance(), 8);
  walker.SetParameter(EntityParameters::MAX_SPEED, 10);
  test.Seconds(2);
  EXPECT_NEAR(agent.Velocity().x, 10, 0.2f);
  walker.SetParameter(EntityParameters::CURRENT_SPEED, -5);
  test.Frames(1);
  // The walker moved with about 10 metres a second, and the push turns that round but keeps no
  // more than the default limit of 3. The -5 only gives the sign.
  EXPECT_NEAR(walker.GetParameterValue(EntityParameters::CURRENT_SPEED), 3, 0.1f);
  EXPECT_LT(agent.Velocity().x, 0);
  test.Seconds(2);
  walker.SetParameter(EntityParameters::SPEED_DAMPING, 1);
  test.Frames(1);
  // Full damping raises 0 to the length of the frame, which leaves nothing of the velocity.
  EXPECT_EQ(walker.GetParameterValue(EntityParameters::CURRENT_SPEED), 0);
}

TEST_F(EntityMovementTest, BehavioursChooseTheWay) {
  EntityController& train = test.Spawn("train", EEntityGroup::ENEMY_TARGET, {0, 0, 0});
  train.SetParameter(EntityParameters::CURRENT_SPEED, 10);
  // The train stands at the origin with a speed of 10, and each walker is judged by the
  // destination its agent has after one frame. In the predictive case the two approach with 10 + 5
  // metres a second over 30 metres and meet after 2 seconds, at z = 20. Without iterations the
  // destination is where the train is now.
  const struct {
    Vector3 from;
    const char* behaviour;
    Vector3 destination;
  } cases[] = {
      {{9, 0, 5}, R"("type": "vantor.MovementBehaviourSO")", {0, 0, 0}},
      {{-3, 0, 0}, R"("type": "vantor.KeepDistanceMovementBehaviourSO")", {-3, 0, 10}},
      {{9, 0, 5}, R"("type": "vantor.KeepOffsetMovementBehaviourSO", "_offset": [4, -2])", {-4, 0, 2}},
      // It comes with 10 metres a second, the walker with 5.
      {{0, 0, 30}, R"("type": "vantor.PredictiveMovementBehaviourSO", "_iterationCount": 1)", {0, 0, 20}},
      {{0, 0, 30}, R"("type": "vantor.PredictiveMovementBehaviourSO", "_iterationCount": 0)", {0, 0, 0}},
  };
  for (const auto& [from, behaviour, destination] : cases) {
    EntityController& walker = Walker(from, behaviour);
    // Set after the walker was made, since its initialization writes the agent's own speed into
    // this parameter.
    walker.SetParameter(EntityParameters::MAX_SPEED, 5);
    test.Frames(1);
    EXPECT_LT(Flat(AgentOf(walker).Destination(), destination), 0.3f) << behaviour;
    // Takes the walker out before the next case begins.
    walker.EventDispatcher()->Raise<DoResetEntityEvent>();
  }
}

TEST_F(EntityMovementTest, TrainsAreMetOnTheirTrack) {
  SceneObject::Create("Railways")->Add<RailwaysController>();
  const Vector3 third{10, 0, 0};
  // One straight piece along x, from the origin to x = 30.
  const RailwaysData track({{{}, {{{{}, -third, third, {}}, {third * 3, -third, third, {}}}, false}}});
  test.bus->Raise(RailwaysUpdated{track});
  EntityController& train = test.Spawn("train", EEntityGroup::ENEMY_TARGET);  // which still looks forward
  train.SetParameter(EntityParameters::CURRENT_SPEED, 10);
  train.SetParameter(EntityParameters::IS_ON_RAILS, 1);
  EntityController& walker =
      Walker({0, 0, 30}, R"("type": "vantor.PredictiveMovementBehaviourSO", "_iterationCount": 1)");
  walker.SetParameter(EntityParameters::MAX_SPEED, 5);
  test.Frames(1);
  // The train still faces z, so a destination on the x axis shows that the track was followed: 2
  // seconds at 10 metres a second are 20 metres.
  EXPECT_LT(Flat(AgentOf(walker).Destination(), {20, 0, 0}), 0.3f);
}

TEST_F(EntityMovementTest, WhoFallsBehindIsBroughtNearOrDisappears) {
  test.Spawn("point", EEntityGroup::ENEMY_TARGET, {0, 0, 60});
  constexpr char kTeleport[] = R"("type": "vantor.MovementBehaviourSO", "teleportIfTooFar": true)";
  EntityController &lost = Walker({0, 0, 5}, kTeleport), &far = Walker({0, 0, 30}, kTeleport);
  // Remembers this life, so that its end can be asked for without touching the controller.
  const VersionedEntityController reference = lost;
  test.Frames(2);
  // It began 55 metres away and is gone; the other began 30 metres away and was brought near.
  EXPECT_TRUE(reference.IsOutdated());
  const float distance = Flat(far.TargetPosition(), {0, 0, 60});
  EXPECT_GT(distance, 4.5f);
  EXPECT_LT(distance, 10.5f);
  test.Seconds(1);
  // After the jump it still walks on by itself.
  EXPECT_LT(Flat(far.TargetPosition(), {0, 0, 60}), distance - 1);
}

TEST_F(EntityMovementTest, OnlyPointsThatCanBeReachedAreDrawn) {
  test.Put("Point.template.json", R"({"components": [
    {"type": "vantor.EntityView", "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": "point", "Group": "TILE"}},
    {"type": "vantor.EntityWeight", "_weight": 3},
    {"type": "vantor.EntityNavmeshTarget", "_maxDistance": 1, "_rootEntityTransform": "#root"}],
    "children": [{"name": "Root", "id": "root"}]})");
  test.Mount();
  const auto made = Content::Current().Load<Template>("Point");
  EntityController& point = made->Instantiate()->Get<EntityView>()->Controller();
  // Places the entity and its child separately, then gives the component a frame to work out the
  // weight.
  const auto weight = [&](Vector3 place, Vector3 rootPlace) {
    point.Transforms().root->SetPosition(place);
    point.Transforms().root->Children()[0]->SetPosition(rootPlace);
    test.Frames(1);
    return point.GetParameterValue(EntityParameters::CURRENT_RANDOM_WEIGHT);
  };
  // Both places lie on the ground, so the full weight of 3 counts.
  EXPECT_EQ(weight({0, 0, 5}, {0, 0, 9}), 3);
  // The ground ends at z = 100, and 5 metres beyond it is more than the allowed distance of 1.
  EXPECT_EQ(weight({0, 0, 105}, {0, 0, 90}), 0);  // away from the ground
  EXPECT_EQ(weight({0, 0, 90}, {0, 0, 105}), 0);  // no way to the entity
  point.SetParameter(EntityParameters::BASE_RANDOM_WEIGHT, 7);
  // A new base weight doesn't bring back a point that can't be reached; it shows once the point
  // can be reached again.
  EXPECT_EQ(point.GetParameterValue(EntityParameters::CURRENT_RANDOM_WEIGHT), 0);
  EXPECT_EQ(weight({0, 0, 5}, {0, 0, 9}), 7);
}

}  // namespace
}  // namespace vantor
