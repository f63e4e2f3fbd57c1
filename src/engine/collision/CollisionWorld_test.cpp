/*
 * Tests rays, boxes, closest points and meetings against a real app and world. A fixture makes
 * objects with one collider or body each and shoots small balls whose witness writes down what it
 * hears. Most meeting tests step the world by hand at 0.02 seconds, so distances follow from
 * velocity: 100 a second is 2 a step. Expected places are worked out from sizes, scales and radii
 * rather than taken from earlier runs.
 */
#include "engine/collision/CollisionWorld.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "engine/collision/Body.h"
#include "engine/picture/Mesh.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"

namespace engine {
namespace {

void ExpectNear(Vector3 a, Vector3 b, float within = 2e-3f) {
  EXPECT_LT(Distance(a, b), within) << a.x << " " << a.y << " " << a.z << " instead of " << b.x << " " << b.y << " "
                                    << b.z;
}

// Writes down what it meets.
class Witness : public Component, public IContactHandler {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Witness>().Base<Component>(); }
  void OnCollisionEnter(Collider& other) override { Hear("hit ", other); }
  void OnTriggerEnter(Collider& other) override { Hear("met ", other); }
  void Hear(const char* how, Collider& other) {
    heard.push_back(how + other.Name());
    // Called after the writing down, so a meeting counts even when the answer destroys the witness
    // or throws.
    if (answer) answer(other);
  }
  std::vector<std::string> heard;
  std::function<void(Collider&)> answer;
};
using Heard = std::vector<std::string>;

class Collision : public testing::Test {
 protected:
  template <class T>
  T& Make(std::string name, Vector3 position, Transform* parent = nullptr) {
    SceneObject& object = *SceneObject::Create(std::move(name), parent);
    object.Transform().SetLocalPosition(position);
    return object.Add<T>();
  }
  // A small ball that flies, and hears what it meets.
  Witness& Shoot(Vector3 from, Vector3 velocity, bool trigger = false) {
    SphereCollider& ball = Make<SphereCollider>("Shot", from);
    ball.SetRadius(0.1f);
    ball.SetTrigger(trigger);
    ball.Owner().Add<Body>().SetVelocity(velocity);
    return ball.Owner().Add<Witness>();
  }
  std::string FirstOn(Vector3 origin, Vector3 direction, LayerMask layers = kAllLayers) {
    const auto hit = world.Raycast({origin, direction}, kAnyDistance, layers);
    return hit ? hit->Object().Name() : "";
  }

  // Before the world, which belongs to the app.
  TestApp test;
  CollisionWorld& world = CollisionWorld::Current();
};

Ptr<Mesh> Quad(float half) {
  auto mesh = New<Mesh>();
  mesh->SetVertices({{-half, 0, -half}, {-half, 0, half}, {half, 0, half}, {half, 0, -half}});
  // The order of the corners turns the front side up, so rays from above meet it and those from
  // below don't.
  mesh->SetTriangles({0, 1, 2, 0, 2, 3});
  return mesh;
}

TEST_F(Collision, RaysTellWhereTheyEnter) {
  Make<BoxCollider>("Box", {0, 0, 10});
  Make<SphereCollider>("Ball", {10, 0, 0});
  Make<CapsuleCollider>("Capsule", {0, 0, -10});
  Make<MeshCollider>("Ground", {0, -5, 0}).SetMesh(Quad(100));
  struct Case {
    Vector3 origin, direction;
    const char* name;
    Vector3 point, normal;
  };
  // The first direction has length 2, yet the distance must be 9.5. The capsule is 2 high with
  // radius 0.5, so its straight part ends at 0.5: a ray at height 0.4 meets the side, and one from
  // above meets the top at 1.
  const Case cases[] = {
      {{0, 0, 0}, {0, 0, 2}, "Box", {0, 0, 9.5f}, {0, 0, -1}},
      {{0.2f, 8, 10.3f}, {0, -1, 0}, "Box", {0.2f, 0.5f, 10.3f}, {0, 1, 0}},
      {{0, 0, 0}, {1, 0, 0}, "Ball", {9.5f, 0, 0}, {-1, 0, 0}},
      {{10, 2000, 0}, {0, -1, 0}, "Ball", {10, 0.5f, 0}, {0, 1, 0}},
      {{0, 0.4f, 0}, {0, 0, -1}, "Capsule", {0, 0.4f, -9.5f}, {0, 0, 1}},
      {{0, 9, -10}, {0, -1, 0}, "Capsule", {0, 1, -10}, {0, 1, 0}},
      {{3, 4, 3}, {0, -1, 0}, "Ground", {3, -5, 3}, {0, 1, 0}},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    const auto hit = world.Raycast({each.origin, each.direction});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->Object().Name(), each.name);
    ExpectNear(hit->point, each.point);
    ExpectNear(hit->normal, each.normal);
    EXPECT_NEAR(hit->distance, Distance(each.origin, each.point), 2e-3f);
    // One centimetre less than the distance must find nothing at all.
    EXPECT_FALSE(world.Raycast({each.origin, each.direction}, hit->distance - 0.01f));
    ExpectNear(hit->collider->Raycast({each.origin, each.direction})->point, each.point);
  }
  EXPECT_EQ(FirstOn({3, -8, 3}, {0, 1, 0}), "") << "the back of the ground";
  EXPECT_EQ(FirstOn({0, 0, 0}, {0, 0, 0}), "");

  BoxCollider& flat = Make<BoxCollider>("Flat", {0, 20, 0});
  // A box without thickness is still a plate that rays meet.
  flat.SetSize({2, 0, 2});
  flat.Transform().SetEulerAngles({0, 30, 30});
  EXPECT_EQ(FirstOn({0, 30, 0}, {0, -1, 0}), "Flat");
  EXPECT_EQ(FirstOn({0.95f, 30, 0.95f}, {0, -1, 0}), "Ground") << "beside it, within the box around it";
  // A scale of 0 does take it out of the way, unlike a size of 0.
  flat.Transform().SetLocalScale({1, 0, 1});
  EXPECT_EQ(FirstOn({0, 30, 0}, {0, -1, 0}), "Ground");
}

TEST_F(Collision, RaysPassWhatTheyBeginIn) {
  BoxCollider& wagon = Make<BoxCollider>("Wagon", {0, 0, 0});
  wagon.SetSize({4, 4, 4});
  Make<SphereCollider>("Ball", {0, 0, 1});
  Make<CapsuleCollider>("Capsule", {0, 0, 8});
  // The wagon reaches from -2 to 2 and the ball from 0.5 to 1.5. This ray begins in the wagon
  // only, the next one in both, so that one goes on to the capsule.
  EXPECT_EQ(FirstOn({0, 0, -1}, {0, 0, 1}), "Ball");
  EXPECT_EQ(FirstOn({0, 0, 1}, {0, 0, 1}), "Capsule");
  // Begins within the round top of the capsule, and leaving it at the bottom is no hit.
  EXPECT_EQ(FirstOn({0, 0.9f, 8}, {0, -1, 0}), "");
  EXPECT_FALSE(wagon.Raycast({{0, 0, 1}, {0, 0, 1}}));
  EXPECT_EQ(FirstOn({0, 0, -9}, {0, 0, 1}), "Wagon");
}

TEST_F(Collision, RaysAndBoxesChooseLayers) {
  Make<BoxCollider>("Near", {0, 0, 2}).Owner().SetLayer(3);
  Make<BoxCollider>("Far", {0, 0, 4}).Owner().SetLayer(4);
  EXPECT_EQ(FirstOn({}, kForward), "Near");
  EXPECT_EQ(FirstOn({}, kForward, {1u << 4}), "Far");
  EXPECT_EQ(FirstOn({}, kForward, {1u << 5}), "");
  Ref<Collider> found[4];
  EXPECT_EQ(world.OverlapBox({}, {9, 9, 9}, {}, found), 2u);
  EXPECT_EQ(world.OverlapBox({}, {9, 9, 9}, {}, found, {1u << 4}), 1u);
  EXPECT_EQ(found[0]->Name(), "Far");
}

TEST_F(Collision, TheNearestHitsFillTheRoom) {
  // Made out of order, and one more than there is room for, so the hits have to be sorted and the
  // farthest left out.
  for (const int at : {7, 3, 9, 5, 40}) Make<BoxCollider>(std::to_string(at), {0, 0, static_cast<float>(at)});
  RayHit hits[4];
  ASSERT_EQ(world.RaycastAll({{}, kForward}, hits), 4u);
  for (int i = 0; i < 4; ++i) EXPECT_EQ(hits[i].Object().Name(), std::to_string(3 + 2 * i));
  // Boxes begin half a unit before their middle: 2.5 and 4.5 are within 6, while the one at 7
  // begins at 6.5.
  EXPECT_EQ(world.RaycastAll({{}, kForward}, hits, 6), 2u);
}

TEST_F(Collision, AnswersFollowObjectsAtOnce) {
  // Without steps, only the questions themselves can bring the grids up to date.
  world.SetStepping(false);
  SceneObject& arm = *SceneObject::Create("Arm");
  BoxCollider& box = Make<BoxCollider>("Box", {0, 0, 10}, &arm.Transform());
  EXPECT_EQ(FirstOn({}, kForward), "Box");
  arm.Transform().SetEulerAngles({0, 90, 0});
  EXPECT_EQ(FirstOn({}, kForward), "");
  EXPECT_EQ(FirstOn({}, kRight), "Box");
  arm.Transform().SetLocalScale({3, 3, 3});
  // The arm carries the middle to 30 and the half size to 1.5, so the ray enters at 28.5.
  EXPECT_NEAR(world.Raycast({{}, kRight})->distance, 28.5f, 1e-3f);
  // Its own z lies along the world's x now: 2 times 3 is 6 long, so it begins at 27.
  box.SetSize({1, 1, 2});
  EXPECT_NEAR(world.Raycast({{}, kRight})->distance, 27, 1e-3f);
  ExpectNear(box.WorldBounds().center, {30, 0, 0}, 1e-2f);
  ExpectNear(box.WorldBounds().extents, {3, 1.5f, 1.5f}, 1e-2f);
  box.SetEnabled(false);
  EXPECT_EQ(FirstOn({}, kRight), "");
  box.SetEnabled(true);
  arm.SetActive(false);
  EXPECT_EQ(FirstOn({}, kRight), "");
  arm.SetActive(true);
  EXPECT_EQ(FirstOn({}, kRight), "Box");
  DestroyNow(Ref(&box.Owner()));
  EXPECT_EQ(FirstOn({}, kRight), "");
}

// A turned child of a stretched parent: its box is no longer at right angles.
TEST_F(Collision, SkewedBoxes) {
  SceneObject& parent = *SceneObject::Create("Parent");
  parent.Transform().SetLocalScale({4, 1, 1});
  BoxCollider& box = Make<BoxCollider>("Box", {}, &parent.Transform());
  box.SetSize({2, 2, 2});
  box.Transform().SetLocalEulerAngles({0, 0, 45});
  // The turned square has its corners at 1.41 on both axes, and the parent stretches only x, by 4.
  const float corner = std::sqrt(2.0f);  // a rhombus, from -4 * corner to 4 * corner
  EXPECT_NEAR(world.Raycast({{9, 0, 0}, {-1, 0, 0}})->distance, 9 - 4 * corner, 1e-3f);
  // Halfway to the tip the rhombus is half as high.
  EXPECT_NEAR(world.Raycast({{2 * corner, 9, 0}, {0, -1, 0}})->distance, 9 - corner / 2, 1e-3f);
  ExpectNear(box.ClosestPoint({9, 0, 0}), {4 * corner, 0, 0});
  Ref<Collider> found[1];
  // At three quarters of the way to the tip the edge is at 0.25 * corner, about 0.35. The first
  // box is far above it though within the bounds; the second reaches down to about 0.32 and
  // touches.
  EXPECT_EQ(world.OverlapBox({3 * corner, 0.9f * corner, 0}, {0.1f, 0.1f, 0.1f}, {}, found), 0u);
  EXPECT_EQ(world.OverlapBox({3 * corner, 0.3f * corner, 0}, {0.1f, 0.1f, 0.1f}, {}, found), 1u);
}

TEST_F(Collision, ClosestPoints) {
  CapsuleCollider& capsule = Make<CapsuleCollider>("Capsule", {0, 0, 0});
  capsule.SetDirection(CapsuleAxis::X);
  capsule.Transform().SetLocalScale({2, 1, 1});  // 4 long, 1 thick
  MeshCollider& ground = Make<MeshCollider>("Ground", {0, -2, 0});
  ground.SetMesh(Quad(1));
  ground.Transform().SetLocalScale({5, 1, 5});
  // Beyond the end the answer is the tip at 2, above the side it is the surface at 0.5, and a
  // point inside comes back as it is.
  ExpectNear(capsule.ClosestPoint({9, 0, 0}), {2, 0, 0});
  ExpectNear(capsule.ClosestPoint({1, 3, 0}), {1, 0.5f, 0});
  ExpectNear(capsule.ClosestPoint({1, 0.2f, 0}), {1, 0.2f, 0});
  ExpectNear(ground.ClosestPoint({3, 1, 2}), {3, -2, 2});
  // The ground ends at 5 after scaling, so x is held there while z stays.
  ExpectNear(ground.ClosestPoint({9, 1, 2}), {5, -2, 2});
}

// --- meetings ---

TEST_F(Collision, BothSidesHearOfAMeetingOnce) {
  Witness& walker = Make<CapsuleCollider>("Walker", {0, 0, 5}).Owner().Add<Witness>();
  walker.Get<Collider>()->SetTrigger(true);
  Witness& shot = Shoot({}, {0, 0, 10});
  test.Seconds(1);  // through it
  EXPECT_EQ(shot.heard, Heard{"met Walker"});
  EXPECT_EQ(walker.heard, Heard{"met Shot"});
  // Wide enough for a fixed step more or less within the second.
  EXPECT_NEAR(shot.Transform().Position().z, 10, 0.3f);
  // They have parted in between, so the way back is a second meeting.
  shot.Get<Body>()->SetVelocity({0, 0, -10});
  test.Seconds(1);  // and back
  EXPECT_EQ(shot.heard.size(), 2u);
}

TEST_F(Collision, FastBodiesMissNothingAndStopAtTheFirstSolid) {
  struct Case {
    const char* name;
    std::function<Collider&()> make;
    float stop;
  };
  const Case cases[] = {
      {"Plate",
       [&]() -> Collider& {
         BoxCollider& plate = Make<BoxCollider>("Plate", {0, 0, 30});
         plate.SetSize({4, 4, 0.01f});
         return plate;
       },
       29.895f},
      {"Screen",
       [&]() -> Collider& {
         MeshCollider& screen = Make<MeshCollider>("Screen", {0, 0, 30});
         screen.SetMesh(Quad(4));
         screen.Transform().SetEulerAngles({70, 0, 0});
         return screen;
       },
       30 - 0.1f / std::sin(70 * kRadians)},
      {"Bead", [&]() -> Collider& { return Make<SphereCollider>("Bead", {0, 0, 30.5f}); }, 29.9f},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    Collider& wall = each.make();
    Make<BoxCollider>("Behind", {0, 0, 33});
    Make<BoxCollider>("Cloud", {0, 0, 20}).SetTrigger(true);
    Witness& shot = Shoot({}, {0, 0, 5000});
    world.Step(0.02f);  // 100 m
    // The cloud at 20 is a trigger and is heard on the way. The box at 33 lies behind the stop, so
    // it must not be heard though the full way of 100 led through it.
    EXPECT_EQ(shot.heard, (Heard{"met Cloud", std::string("hit ") + each.name}));
    ExpectNear(shot.Transform().Position(), {0, 0, each.stop});
    EXPECT_EQ(shot.Get<Body>()->Velocity(), kZero);
    // Resting against the wall goes on touching it, which is no new meeting.
    for (int i = 0; i < 5; ++i) world.Step(0.02f);
    EXPECT_EQ(shot.heard.size(), 2u);
    for (const char* name : {"Behind", "Cloud", "Shot"}) DestroyNow(SceneWorld::Current().FindByName(name));
    DestroyNow(Ref(&wall.Owner()));
  }
}

TEST_F(Collision, WhatCodeMovesHasAWayToo) {
  Make<BoxCollider>("Plate", {0, 0, 5}).SetSize({4, 4, 0.01f});
  Witness& shot = Shoot({}, {});
  Body& body = *shot.Get<Body>();
  body.SetKinematic(true);
  // Gives it a place to come from; a collider in its first step has only its body's own way, which
  // is zero here.
  world.Step(0.02f);
  shot.Transform().SetPosition({0, 0, 10});
  world.Step(0.02f);
  EXPECT_EQ(shot.heard, Heard{"hit Plate"});
  EXPECT_EQ(shot.Transform().Position().z, 10) << "nothing stops it";
  // From a pool: where it was before doesn't matter.
  shot.Owner().SetActive(false);
  shot.Transform().SetPosition({0, 0, 10});
  shot.Owner().SetActive(true);
  world.Step(0.02f);
  EXPECT_EQ(shot.heard.size(), 1u);
}

TEST_F(Collision, BothMayMoveFast) {
  Witness& left = Shoot({-10, 0, 0}, {1000, 0, 0}, true);
  Witness& right = Shoot({10, 0, 0}, {-1000, 0, 0}, true);
  // The other two pass the middle at half of the step, while this one goes 10 and gets there only
  // at its end. Comparing whole paths without time would find a touch.
  Witness& late = Shoot({0, 0, -10}, {0, 0, 500}, true);  // crosses their way when they have gone
  world.Step(0.02f);
  EXPECT_EQ(left.heard.size(), 1u);
  EXPECT_EQ(right.heard.size(), 1u);
  EXPECT_EQ(late.heard.size(), 0u);
}

TEST_F(Collision, MeetingsNeedBodiesAndLeave) {
  Collider& wall = Make<BoxCollider>("Wall", {0, 0, 1});
  wall.Owner().SetLayer(2);
  Witness& still = Make<BoxCollider>("Still", {}).Owner().Add<Witness>();
  // Reaches to z 1 and the wall begins at 0.5, so they overlap from the start and only the rules
  // decide whether they meet.
  still.Get<BoxCollider>()->SetSize({1, 1, 2});
  world.Step(0.02f);
  EXPECT_TRUE(still.heard.empty()) << "no body";
  still.Get<Collider>()->SetTouches({~(1u << 2)});
  still.Owner().Add<Body>().SetKinematic(true);
  world.Step(0.02f);
  EXPECT_TRUE(still.heard.empty()) << "not that layer";
  still.Get<Collider>()->SetTouches(kAllLayers);
  world.Step(0.02f);
  // The mask counts from the next step on, and an overlap that was not allowed before is heard as
  // new.
  EXPECT_EQ(still.heard, Heard{"hit Wall"});
}

TEST_F(Collision, ABodyHearsForTheCollidersOfItsTree) {
  Make<BoxCollider>("Wall", {0, 0, 5});
  SceneObject& train = *SceneObject::Create("Train");
  Witness& driver = train.Add<Witness>();
  Witness& bumper = Make<BoxCollider>("Bumper", {0, 0, 2}, &train.Transform()).Owner().Add<Witness>();
  // Both belong to the body of the train, so they are no meeting for each other.
  Make<BoxCollider>("Cabin", {0, 0, 1.5f}, &train.Transform());  // overlaps the bumper
  Body& body = train.Add<Body>();
  EXPECT_EQ(bumper.Get<Collider>()->Body(), &body);
  body.SetVelocity({0, 0, 50});
  // Each step goes 1. The bumper's front starts at 2.5 and the wall at 4.5, so the train ends at
  // 2.
  world.Step(0.02f);
  world.Step(0.02f);
  world.Step(0.02f);
  EXPECT_EQ(bumper.heard, Heard{"hit Wall"});
  EXPECT_EQ(driver.heard, Heard{"hit Wall"});
  ExpectNear(train.Transform().Position(), {0, 0, 2});
  bumper.Transform().SetParent(nullptr);
  EXPECT_FALSE(bumper.Get<Collider>()->Body());
  body.SetEnabled(false);
  EXPECT_FALSE(train.GetInChildren<Collider>()->Body());
}

TEST_F(Collision, HooksMayEndWhatTheyAreAbout) {
  struct Case {
    const char* name;
    std::function<void(Witness& self, Collider& other)> answer;
    size_t heard;  // by the shot, of the two clouds that it meets in one step
  };
  // The shot goes from -1 to 1, and the clouds begin at 0 and 0.3, so both meetings are settled
  // before the first hook runs. The number tells whether the second one is still heard.
  const Case cases[] = {
      {"destroy itself at once", [](Witness& self, Collider&) { DestroyNow(Ref(&self.Owner())); }, 1},
      {"destroy itself", [](Witness& self, Collider&) { Destroy(Ref(&self.Owner())); }, 2},
      {"switch itself off", [](Witness& self, Collider&) { self.Owner().SetActive(false); }, 1},
      {"switch its collider off", [](Witness& self, Collider&) { self.Get<Collider>()->SetEnabled(false); }, 1},
      {"come back anew",
       [](Witness& self, Collider&) {
         self.Owner().SetActive(false);
         // It is on again when the second meeting comes up, but with another ticket, so that one
         // is dropped.
         self.Owner().SetActive(true);
       },
       1},
      {"destroy the other at once", [](Witness&, Collider& other) { DestroyNow(Ref(&other.Owner())); }, 2},
      {"destroy all",
       [](Witness&, Collider&) {
         for (const auto& each : SceneWorld::Current().FindAll<Collider>()) DestroyNow(Ref(&each->Owner()));
       },
       1},
      {"step", [&](Witness&, Collider&) { EXPECT_THROW(world.Step(1), InvalidOperationError); }, 2},
      {"throw", [](Witness&, Collider&) { throw InvalidOperationError("bad hook"); }, 2},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    for (const float at : {0.5f, 0.8f}) Make<BoxCollider>("Cloud", {0, 0, at}).SetTrigger(true);
    // Held so that the witness can still be read after a hook has destroyed its object.
    const Ptr<Witness> shot(&Shoot({0, 0, -1}, {0, 0, 100}));
    shot->answer = [&](Collider& other) { each.answer(*shot, other); };
    world.Step(0.02f);
    EXPECT_EQ(shot->heard.size(), each.heard);
    world.Step(0.02f);
    for (const auto& left : SceneWorld::Current().FindAll<Collider>(true)) DestroyNow(Ref(&left->Owner()));
    test.Frames();
  }
}

TEST_F(Collision, StepsAndRaysAskForNoMemory) {
  Make<BoxCollider>("Cloud", {0, 0, 5}).SetTrigger(true);
  Witness& shot = Shoot({}, {0, 0, 300}, true);
  const auto goThroughAndBack = [&] {
    for (int i = 0; i < 4; ++i) {
      world.Step(0.02f);
      shot.Get<Body>()->SetVelocity(-shot.Get<Body>()->Velocity());
      world.Raycast({{0, 3, 5}, -kUp});
    }
  };
  // Room for the witness's own list, so that its growth isn't counted against the world.
  shot.heard.reserve(20);
  // The first round lets the world's lists grow to their size; only the second one is counted.
  goThroughAndBack();
  EXPECT_EQ(CountAllocations(goThroughAndBack), 0u);
  EXPECT_GT(shot.heard.size(), 4u);
}

TEST_F(Collision, BodiesFallAndTurnBelowTurnedParents) {
  world.SetStepping(false);
  SceneObject& pool = *SceneObject::Create("Pool");
  pool.Transform().SetLocalEulerAngles({0, 90, 0});
  pool.Transform().SetLocalScale({2, 2, 2});
  Body& body = Make<Body>("Stone", {0, 0, 5}, &pool.Transform());
  // The parent doubles 5 to 10 and turns z to x.
  ExpectNear(body.Transform().Position(), {10, 0, 0}, 1e-4f);
  body.SetVelocity({0, 0, 3});
  body.SetAngularVelocity({0, 90, 0});
  test.Frames(3);
  ExpectNear(body.Transform().Position(), {10, 0, 0}, 1e-4f);  // nobody steps
  for (int i = 0; i < 50; ++i) world.Step(0.02f);
  // Velocity is in world units: 50 steps of 0.02 make one second, so z grows by 3 in spite of the
  // parent's turn and scale.
  ExpectNear(body.Transform().Position(), {10, 0, 3}, 1e-2f);
  // It faced x because of the parent, and 90 degrees in that second turn it on to -z.
  ExpectNear(body.Transform().Forward(), {0, 0, -1}, 1e-2f);
  world.SetGravity({0, -10, 0});
  body.SetGravity(0.5f);
  for (int i = 0; i < 50; ++i) world.Step(0.02f);
  // Half of a gravity of 10 over one second.
  EXPECT_NEAR(body.Velocity().y, -5, 1e-3f);
  // Half of 5 times one second squared; adding up single steps comes only near that, so the range
  // is wider.
  EXPECT_NEAR(body.Transform().Position().y, -2.5f, 0.1f);
}

}  // namespace
}  // namespace engine
