/*
 * Casts rays at four kinds of collider and compares the hits with points and normals worked out by
 * hand. The fixture's Make puts an object with one component into the scene, and the test then
 * asks the current CollisionWorld, which the fixture holds by reference. It does so without
 * stepping the world in between. Shoot builds a moving ball whose Witness notes the name of what
 * it meets.
 */
#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/base/Testing.h"
#include "engine/collision/Body.h"
#include "engine/collision/ColliderPicker.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/collision/Types.h"
#include "engine/picture/Mesh.h"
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
  // The name is stored before the answer is called, so an answer already finds it in `heard`.
  void Hear(const char* how, Collider& other) {
    heard.push_back(how + other.Name());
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

  // Members are initialised in this order, so the TestApp exists before Current() is asked for the
  // world.
  TestApp test;
  CollisionWorld& world = CollisionWorld::Current();
};

Ptr<Mesh> Quad(float half) {
  auto mesh = New<Mesh>();
  // In this order both triangles face +y: for a half of 1 the first has Cross((0,0,2), (2,0,2)) =
  // (0,4,0). The reverse order would turn the front downwards.
  mesh->SetVertices({{-half, 0, -half}, {-half, 0, half}, {half, 0, half}, {half, 0, -half}});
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
  // The length of a direction must not count: the first has length 2, yet its distance is 9.5 and
  // not 4.75. The capsule is tried at its straight side and at its round top.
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
    // A ray that ends 0.01 before the surface has to miss, which shows that the limit is kept.
    EXPECT_FALSE(world.Raycast({each.origin, each.direction}, hit->distance - 0.01f));
    ExpectNear(hit->collider->Raycast({each.origin, each.direction})->point, each.point);
  }
  EXPECT_EQ(FirstOn({3, -8, 3}, {0, 1, 0}), "") << "the back of the ground";
  // A ray without a direction has to be a plain miss.
  EXPECT_EQ(FirstOn({0, 0, 0}, {0, 0, 0}), "");
}

}  // namespace
}  // namespace engine
