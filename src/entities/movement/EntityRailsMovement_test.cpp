/*
 * Drives a train on a straight track through its parameters and checks where it and its wagons end
 * up. The fixture sets up the track, the train and its highest speed; tests couple wagons, publish
 * other tracks and let simulated time pass. Later tests put pickups, an effect that holds the
 * train and obstacles on the way, and trigger them by moving the train past their places. The
 * track runs along +z from the origin, so a distance on it can be compared directly with a z
 * coordinate.
 */
#include "entities/movement/EntityRailsMovement.h"

#include <gtest/gtest.h>

#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/Testing.h"
#include "entities/movement/EntityRailwayObstacle.h"
#include "entities/movement/EntityRailwayPickable.h"
#include "entities/movement/RailwayDependentFollower.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

class RailsTest : public testing::Test {
 protected:
  RailsTest() {
    // The controller has to be there before the track is published, or nobody would take up the
    // event.
    SceneObject::Create("Railways")->Add<RailwaysController>();
    Publish(100);
    train = &test.Spawn<EntityRailsMovement>(TestEntities::Config("train", EEntityGroup::PLAYER));
    rails = train->GetEntityComponent<EntityRailsMovement>();
    test.entities->SetPlayerEntity(train);
    train->SetParameter(P::MAX_SPEED, 10);
  }
  void Publish(float length) {
    const Vector3 tangent{0, 0, length / 3}, end{0, 0, length};
    const RailwaysData data({{{}, {{{{}, -tangent, tangent, {}}, {end, -tangent, tangent, {}}}, false}}});
    test.bus->Raise(RailwaysUpdated{data});
  }
  float Get(const EntityParameter& parameter) { return train->GetParameterValue(parameter); }
  // A wagon from its offset up to some metres behind it.
  Ref<RailwayDependentFollower> Couple(float offset, float length) {
    // The wagon is made asleep and put under the train last, when its rear anchor and its offset
    // are set.
    const Ref<SceneObject> wagon = SceneObject::CreateAsleep("wagon");
    const Ref<SceneObject> anchor = SceneObject::Create("rear", &wagon->Transform());
    anchor->Transform().SetPosition({0, 0, -length});
    auto& follower = wagon->Add<RailwayDependentFollower>();
    RecordFromJson(TypeInfoOf<RailwayDependentFollower>(), &follower,
                   R"({"_linearOffset": )" + std::to_string(offset) + "}");
    wagon->Transform().SetParent(&rails->Transform());
    return Ref(&follower);
  }

  TestEntities test;
  EntityController* train = nullptr;
  Ref<EntityRailsMovement> rails;
};

TEST_F(RailsTest, SpeedFollowsTheNumbers) {
  struct Case {
    const char* what;
    float speed, maxSpeed, acceleration, damping, expected;  // after a second
  };
  // After a second, 10 over a limit of 5 has lost 2 and is at 8. An acceleration of -9 is held at
  // -3 by the default _maxSpeedReversed, and a damping of 1 takes the whole speed in the first
  // step.
  const Case cases[] = {
      {"picks up speed", 0, 10, 2, 0, 2},
      {"never above its highest", 9.5f, 10, 2, 0, 10},
      {"slows down gradually when that is lowered", 10, 5, 2, 0, 8},
      {"backwards, but not fast", 0, 10, -9, 0, -3},
      {"stops at once", 8, 10, 0, 1, 0},
      {"keeps rolling", 4, 10, 0, 0, 4},
  };
  for (const Case& c : cases) {
    train->SetParameter(P::MAX_SPEED, c.maxSpeed);
    train->SetParameter(P::ACCELERATION, c.acceleration);
    train->SetParameter(P::SPEED_DAMPING, c.damping);
    // From the middle, a second at 10 or less doesn't reach an end of the track, which would
    // change the speed too.
    rails->SetLinearPosition(50);
    train->SetParameter(P::CURRENT_SPEED, c.speed);
    test.Seconds(1);
    EXPECT_NEAR(Get(P::CURRENT_SPEED), c.expected, 0.1f) << c.what;
  }
  // The validator raises a negative limit to 0 as it is set.
  train->SetParameter(P::MAX_SPEED, -4);
  EXPECT_EQ(Get(P::MAX_SPEED), 0);
}

TEST_F(RailsTest, TheWholeTrainStaysOnTheTrack) {
  train->SetParameter(P::ACCELERATION, 50);
  // The end is 5 m away and is reached well within the two seconds. There are no wagons yet, so
  // the front is the position itself and stops at 100.
  rails->SetLinearPosition(95);
  test.Seconds(2);
  EXPECT_NEAR(Get(P::CURRENT_POSITION), 100, 0.01f);
  EXPECT_EQ(Get(P::CURRENT_SPEED), 0);
  EXPECT_TRUE(rails->IsRailwayFinished());
  EXPECT_NEAR(rails->Transform().Position().z, 100, 0.01f);

  const auto first = Couple(0, 4), last = Couple(-12, 4);
  test.Frames(2);
  // The rearmost offset of -12 must not go below 0 on the track, which keeps the position at 12.
  rails->SetLinearPosition(0);
  EXPECT_NEAR(Get(P::CURRENT_POSITION), 12, 0.01f);
  test.Frames();
  EXPECT_NEAR(last->Transform().Position().z, first->Transform().Position().z - 12, 0.05f);
  EXPECT_NEAR(last->LinearPosition(), rails->LinearPosition() - 12, 0.01f);
  EXPECT_GT(first->Transform().Forward().z, 0.99f);

  {
    // The wagon is coupled on during the pause, and has to be in its place without the train
    // moving on.
    const auto pause = test.simulation->Pause();
    const auto coupledOn = Couple(-24, 4);
    test.Frames(2);
    EXPECT_NEAR(coupledOn->Transform().Position().z, first->Transform().Position().z - 24, 0.05f);
    DestroyNow(&coupledOn->Owner());
    pause->Dispose();
  }

  // Without the last wagon the rearmost offset is 0 again, so the train can go back to the very
  // start.
  DestroyNow(&last->Owner());
  rails->SetLinearPosition(0);
  EXPECT_NEAR(Get(P::CURRENT_POSITION), 0, 0.01f);
  // A shorter track limits the next position that is set: 99 becomes 30.
  Publish(30);
  rails->SetLinearPosition(99);
  EXPECT_NEAR(Get(P::CURRENT_POSITION), 30, 0.01f);
}

// Rounding doesn't keep the train off the end: with a front of 11.404 m it would on a track of 1546.121 m.
// The wagons of a train that sets out begin to roll one after another, and come nearer when it brakes.
TEST_F(RailsTest, CouplingsHaveSomePlay) {
  RecordFromJson(TypeInfoOf<EntityRailsMovement>(), rails.Get(),
                 R"({"_couplingSlackRangeMin": 0.2, "_couplingSlackRangeMax": 0.3})");
  // The wagons are 5 m apart while the couplings are at rest. The play set above lets a gap vary
  // from 4.8 to 5.3.
  const auto first = Couple(0, 4), second = Couple(-5, 4), third = Couple(-10, 4);
  rails->SetLinearPosition(30);
  test.Frames(2);
  const auto gaps = [&] {
    const float z = second->Transform().Position().z;
    return std::pair(first->Transform().Position().z - z, z - third->Transform().Position().z);
  };
  EXPECT_NEAR(gaps().first, 5, 0.01f);
  train->SetParameter(P::ACCELERATION, 2);
  // Runs until the first coupling is almost stretched. Up to then the second wagon has no speed of
  // its own, so the gap behind it stays at 5.
  while (gaps().first < 5.29f) {
    EXPECT_NEAR(gaps().second, 5, 0.01f) << "it stands until the one before it is pulled";
    test.Frames();
  }
  test.Seconds(2);
  EXPECT_NEAR(gaps().first, 5.3f, 0.01f);
  EXPECT_NEAR(gaps().second, 5.3f, 0.01f);

  // The front stops dead, while the wagons keep their own speed and roll on until each coupling is
  // pushed together by 0.2.
  train->SetParameter(P::CURRENT_SPEED, 0);
  train->SetParameter(P::ACCELERATION, 0);
  test.Seconds(1);
  EXPECT_NEAR(gaps().first, 4.8f, 0.01f);
  EXPECT_NEAR(gaps().second, 4.8f, 0.01f);
}

TEST_F(RailsTest, EveryTrackHasAnEnd) {
  const auto first = Couple(0, 1);
  test.Frames();
  // A fixed seed gives the same tracks and offsets in each run, so a failure can be repeated.
  Random random(3);
  for (int i = 0; i < 3000; ++i) {
    // A new track every 100 rounds makes 30 lengths with 100 offsets each.
    if (i % 100 == 0) Publish(random.Range(900.0f, 3000.0f));
    first->SetLinearOffset(random.Range(1.0f, 12.0f));
    // Far beyond the longest track of 3000, so the position becomes the length less the offset.
    // IsRailwayFinished has to agree with that rounded result.
    rails->SetLinearPosition(9999);
    ASSERT_TRUE(rails->IsRailwayFinished()) << RailwaysController::Current()->RailwaysLength();
  }
}

TEST_F(RailsTest, PickupsAreTakenInPassing) {
  auto& pickup = test.Spawn<EntityRailwayPickable>(TestEntities::Config("suitcase"));
  int picked = 0;
  // Counts pickups by this train alone, as the comparison adds 1 or 0.
  pickup.AddListener<PickUpEvent>([&](const PickUpEvent& event) { picked += &*event.picker == train; });
  // It stands 6 m beside the track, level with the 40 m mark.
  pickup.Transforms().root->SetPosition({6, 0, 40});
  Publish(100);  // it looks for its place again
  test.Frames(2);
  EXPECT_EQ(picked, 0);
  const auto pause = test.simulation->Pause();
  // Moves past the pickup during the pause. That must count once the simulation goes on, and just
  // once although several frames follow.
  rails->SetLinearPosition(45);
  test.Frames(2);
  EXPECT_EQ(picked, 0);
  pause->Dispose();
  test.Frames(3);
  EXPECT_EQ(picked, 1);
}

TEST_F(RailsTest, ASpareTrainIsHeldForTheRestOfTheTime) {
  test.Put("Bridge.template.json", R"({"name": "Bridge", "components": [
      {"type": "vantor.EntityView", "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": "bridge"}},
      {"type": "vantor.EntityRailwayPickable", "_appliedEffect": {
        "type": "vantor.EffectDefinitionSO", "_isDetachable": true, "_duration": 4,
        "_modifiers": [{"target": {"_name": "MAX_SPEED"}, "targetMode": "Modified", "calculationType": "SetConstant"}]}}]})");
  test.Mount();
  SceneObject::Instantiate(Content::Current().Load<Template>("Bridge")->Root());
  // The effect sets MAX_SPEED to a constant, which shows here as 0.
  const auto isHeld = [](EntityController& one) { return one.GetParameterValue(P::MAX_SPEED) == 0; };
  test.Seconds(1);
  EXPECT_TRUE(isHeld(*train));
  EntityController& spare = test.Spawn<>(TestEntities::Config("spare"));
  // With a limit of its own above 0, the spare train reads 0 only while the effect holds it.
  spare.SetParameter(P::MAX_SPEED, 6);
  test.entities->SetPlayerEntity(&spare);
  test.Seconds(1);
  EXPECT_FALSE(isHeld(spare)) << "the first one is still there";
  DestroyNow(Ref(&train->View()->Owner()));
  test.Seconds(1);
  EXPECT_TRUE(isHeld(spare));
  // The 4 seconds run from the first train on: 1 + 1 + 1 have passed, and 1.2 more make 4.2. If
  // the time began anew for the spare train, it would still be held here.
  test.Seconds(1.2);
  EXPECT_FALSE(isHeld(spare));
}

TEST_F(RailsTest, AnObstacleCostsWhatIsLeftOfIt) {
  struct Case {
    float health;
    float lost;
  };
  for (const Case& c : {Case{100, 30}, {60, 10}, {20, 0}}) {
    train->SetParameter(P::CURRENT_HEALTH, 500);
    rails->SetLinearPosition(0);
    const Ref<SceneObject> object = SceneObject::CreateAsleep("Bramble");
    object->Transform().SetPosition({0, 0, 40});
    object->Add<EntityRailwayPickable>();
    auto& obstacle = object->Add<EntityRailwayObstacle>();
    // The ranges are out of order on purpose of the check: 60 of 100 meets the minimum of 0 before
    // that of 0.5, yet the latter counts, and a third of 30 costs 10.
    RecordFromJson(TypeInfoOf<EntityRailwayObstacle>(), &obstacle, R"({"_healthRanges": [
        {"minHealthFraction": 0.9, "damageFractionToImpactor": 1},
        {"minHealthFraction": 0, "damageFractionToImpactor": 1},
        {"minHealthFraction": 0.5, "damageFractionToImpactor": 0.333333}]})");
    auto& view = object->Add<EntityView>();
    view.SetEntityConfig(TestEntities::Config("bramble"));
    object->Transform().SetParent(nullptr);
    EntityController& bramble = view.Controller();
    bramble.SetParameter(P::MAX_HEALTH, 100);
    bramble.SetParameter(P::CURRENT_HEALTH, c.health);
    bramble.SetParameter(P::DAMAGE, 30);
    test.Frames(2);
    // One step from 0 to 41 carries the train over the obstacle at 40.
    rails->SetLinearPosition(41);
    test.Frames(2);
    EXPECT_NEAR(Get(P::CURRENT_HEALTH), 500 - c.lost, 0.01f) << c.health;
    EXPECT_EQ(bramble.GetParameterValue(P::CURRENT_HEALTH), 0);
    // Removed, so that the next case meets its own obstacle alone.
    DestroyNow(object);
  }
}

}  // namespace
}  // namespace vantor
