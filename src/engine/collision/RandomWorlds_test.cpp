/*
 * Checks rays, flying balls, box overlaps and mesh queries against slower calculations, in scenes
 * drawn from a seed. Make adds a collider to the world and its Model to a list at the same index,
 * and the object's name is that index, so a hit leads back to its model. Results too close to call
 * are left out where rounding or step size could decide them. Three of the tests also demand more
 * than 10 positive cases, so that they can't pass on empty space.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <set>

#include "engine/base/Testing.h"
#include "engine/collision/Body.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/picture/Mesh.h"
#include "engine/types/Describe.h"

// Random worlds, each beside a model that tries out points one after the other and knows nothing of the real thing.
namespace engine {
namespace {

class Dice {
 public:
  // A seed repeats its world with the same standard library; the distributions may draw other
  // numbers with another one.
  explicit Dice(uint32_t seed) : _random(seed) {}
  float Between(float low, float high) { return std::uniform_real_distribution<float>(low, high)(_random); }
  // Both ends of the distribution are included, hence the minus one. The count must be at least 1.
  int Of(int count) { return std::uniform_int_distribution<int>(0, count - 1)(_random); }
  // Values in braces are evaluated from left to right, so the draws go to x, y and z in a fixed
  // order.
  Vector3 In(float reach) { return {Between(-reach, reach), Between(-reach, reach), Between(-reach, reach)}; }
  Quaternion Turn() { return Quaternion::FromEuler(In(180)); }

 private:
  std::mt19937 _random;
};

// How far a point is outside of a collider, or negative inside; counted in the collider's own coordinates, so that it
// is exact only where it is zero.
struct Model {
  Matrix4 toLocal;
  std::function<float(Vector3)> outside;
  float Outside(Vector3 point) const { return outside(toLocal.Point(point)); }
};

class RandomWorlds : public testing::TestWithParam<uint32_t> {
 protected:
  // Even scales keep round things round.
  Collider& Make(float reach) {
    SceneObject& parent = *SceneObject::Create("Parent");
    parent.Transform().SetPose(dice.In(reach), dice.Turn());
    const float scale = dice.Between(0.5f, 2);
    parent.Transform().SetLocalScale({scale, scale, scale});
    // The name is the index that this object's model is about to get; Rays turns it back into a
    // number.
    SceneObject& object = *SceneObject::Create(std::to_string(models.size()), &parent.Transform());
    object.Transform().SetLocalPosition(dice.In(1));
    Model model;
    Collider* made = nullptr;
    switch (dice.Of(3)) {
      case 0: {
        auto& box = object.Add<BoxCollider>();
        const Vector3 size{dice.Between(0.2f, 4), dice.Between(0.2f, 4), dice.Between(0.2f, 4)};
        box.SetSize(size);
        // Only boxes get an uneven scale. The object has no turn of its own below its evenly
        // scaled parent, so the box keeps its right angles, on which Overlaps relies.
        object.Transform().SetLocalScale({dice.Between(0.5f, 2), dice.Between(0.5f, 2), dice.Between(0.5f, 2)});
        // The axis that sticks out most decides: with a size of 2, an x of 1.5 is 0.5 outside.
        // Near a corner this is less than the true distance, never more, so Rays can step by it.
        model.outside = [size](Vector3 p) {
          return std::max({std::abs(p.x) - size.x / 2, std::abs(p.y) - size.y / 2, std::abs(p.z) - size.z / 2});
        };
        made = &box;
        break;
      }
      case 1: {
        auto& ball = object.Add<SphereCollider>();
        const float radius = dice.Between(0.2f, 2);
        ball.SetRadius(radius);
        model.outside = [radius](Vector3 p) { return p.Length() - radius; };
        made = &ball;
        break;
      }
      default: {
        auto& capsule = object.Add<CapsuleCollider>();
        const float radius = dice.Between(0.2f, 1), height = dice.Between(0.5f, 5);
        capsule.SetRadius(radius);
        capsule.SetHeight(height);
        capsule.SetDirection(CapsuleAxis::Z);
        // Half the straight part between the round ends. A height of 5 with a radius of 1 leaves
        // 1.5; a height below twice the radius leaves 0, which is a ball.
        const float half = std::max(0.0f, height / 2 - radius);
        // Measures from the nearest point of the middle line, which the clamp finds.
        model.outside = [=](Vector3 p) { return (p - Vector3{0, 0, std::clamp(p.z, -half, half)}).Length() - radius; };
        made = &capsule;
      }
    }
    // Taken after the switch, as the box case still changes the scale. The matrix is a snapshot,
    // so the object must not move afterwards.
    model.toLocal = object.Transform().WorldToLocal();
    models.push_back(model);
    colliders.push_back(made);
    return *made;
  }

  TestApp test;
  CollisionWorld& world = CollisionWorld::Current();
  Dice dice{GetParam()};
  std::vector<Model> models;
  std::vector<Collider*> colliders;
};

TEST_P(RandomWorlds, Rays) {
  const float reach = dice.Of(2) ? 10 : 80;  // crowded, or over many cells
  for (int i = 0; i < 40; ++i) Make(reach);
  // The smallest scale is 0.5 of the parent times 0.5 of a box. A local distance of 2 is therefore
  // at least 0.5 in the world, and a step of that length can't jump over a surface.
  constexpr float kStep = 0.02f, kLeastScale = 0.25f;
  int hits = 0;
  for (int i = 0; i < 40; ++i) {
    const Vector3 from = dice.In(reach * 1.5f);
    // Aims near the middle of some collider, as rays in random directions would often hit nothing.
    const Vector3 to = colliders[static_cast<size_t>(dice.Of(40))]->WorldBounds().center + dice.In(1);
    const Ray ray{from, (to - from).Normalized()};
    const float length = Distance(from, to) + 3;
    const auto hit = world.Raycast(ray, length);

    size_t first = models.size();
    float at = 0;
    std::vector<bool> inside;
    // Colliders around the starting point are left out of the model's search.
    for (const Model& model : models) inside.push_back(model.Outside(from) < 0);
    // Strides far from everything and creeps by kStep near a surface. After a find the step is
    // negative, so `at` still moves on by kStep and ends just behind the surface.
    for (float step = 0; at < length && first == models.size(); at += std::max(step, kStep)) {
      step = length;
      for (size_t m = 0; m < models.size(); ++m) {
        if (inside[m]) continue;
        const float outside = models[m].Outside(ray.At(at));
        if (outside < 0) first = m;
        step = std::min(step, outside * kLeastScale);
      }
    }
    // The walk found nothing, but the smallest step can pass over a thin corner.
    if (first == models.size()) {
      // What lies between two steps may be hit; the point must be on its surface all the same.
      if (!hit) continue;
      const Model& its = models[static_cast<size_t>(std::stoi(hit->Object().Name()))];
      EXPECT_NEAR(its.Outside(hit->point), 0, 5e-3f);
      continue;
    }
    ++hits;
    ASSERT_TRUE(hit) << "none instead of " << first;
    // Only an upper bound, since the model notices a surface after crossing it.
    EXPECT_LE(hit->distance, at + 1e-3f);
    // The model comes from the hit and not from `first`: several colliders may begin within one
    // step, and `first` is then just the last of them in the list.
    const Model& its = models[static_cast<size_t>(std::stoi(hit->Object().Name()))];
    EXPECT_NEAR(its.Outside(hit->point), 0, 5e-3f);
    EXPECT_GT(its.Outside(hit->point + hit->normal * 0.01f), 0) << "the normal points outwards";
  }
  EXPECT_GT(hits, 10);
}

// Balls fly through the world, and the model follows each of them in small steps.
TEST_P(RandomWorlds, Meetings) {
  struct Ball {
    SphereCollider* collider;
    Vector3 velocity;
    float radius;
  };
  for (int i = 0; i < 40; ++i) Make(8);
  std::vector<Ball> balls;
  for (int i = 0; i < 30; ++i) {
    SceneObject& object = *SceneObject::Create("Ball" + std::to_string(i));
    object.Transform().SetPosition(dice.In(8));
    auto& collider = object.Add<SphereCollider>();
    const float radius = dice.Between(0.05f, 0.5f);
    collider.SetRadius(radius);
    collider.SetTrigger(true);
    // Up to 500 along each axis is up to 10 units in the one step of 0.02, far more than a ball's
    // size. Looking only at the end positions would miss most of the way.
    const Vector3 velocity = dice.In(500);
    object.Add<Body>().SetVelocity(velocity);
    balls.push_back({&collider, velocity, radius});
  }
  class Ears : public Component, public IContactHandler {
   public:
    static void Describe(TypeBuilder& type) { type.Class<Ears>().Base<Component>(); }
    void OnTriggerEnter(Collider& other) override { met.insert(&other); }
    std::set<Collider*> met;
  };
  std::vector<Ears*> ears;
  std::vector<Vector3> from;
  for (const Ball& ball : balls) {
    ears.push_back(&ball.collider->Owner().Add<Ears>());
    // The starting points are kept before the step, since the model works out the whole path from
    // them.
    from.push_back(ball.collider->Transform().Position());
  }
  world.Step(0.02f);

  int meetings = 0;
  // The fastest ball covers about 17.3 units, so its samples lie at most about 0.035 apart.
  constexpr int kParts = 500;
  for (size_t b = 0; b < balls.size(); ++b) {
    const auto centerAt = [&](size_t ball, int part) {
      return from[ball] + balls[ball].velocity * (0.02f * static_cast<float>(part) / kParts);
    };
    const auto check = [&](Collider& other, const std::function<float(int)>& distanceAt) {
      float least = 1e9f;
      // Both ends of the path are sampled, so balls that already touch at the start count as
      // meeting.
      for (int part = 0; part <= kParts; ++part) least = std::min(least, distanceAt(part));
      if (std::abs(least) < 0.02f) return;  // a close thing
      EXPECT_EQ(ears[b]->met.contains(&other), least < 0) << other.Name() << " at a distance of " << least;
      meetings += least < 0;
    };
    for (Collider* other : colliders) {
      check(*other, [&](int part) {
        const Vector3 center = centerAt(b, part);
        // This asks the collider itself for its nearest point, so it tests the meeting along the
        // path and not the shape.
        return Distance(center, other->ClosestPoint(center)) - balls[b].radius;
      });
    }
    // Both balls move, so they are compared at the same moment. Each pair comes up twice, once
    // from either side, and so both have to hear of it.
    for (size_t o = 0; o < balls.size(); ++o) {
      if (o == b) continue;
      check(*balls[o].collider, [&](int part) {
        return Distance(centerAt(b, part), centerAt(o, part)) - balls[b].radius - balls[o].radius;
      });
    }
  }
  EXPECT_GT(meetings, 10);
}

// Boxes against boxes: apart exactly when one of 15 directions tells them apart.
TEST_P(RandomWorlds, Overlaps) {
  for (int i = 0; i < 60; ++i) Make(6);
  int overlaps = 0;
  for (int i = 0; i < 40; ++i) {
    const Vector3 center = dice.In(6), half{dice.Between(0.1f, 3), dice.Between(0.1f, 3), dice.Between(0.1f, 3)};
    const Quaternion turn = dice.Turn();
    // Room for all 60 colliders, so a full array can't hide one.
    Ref<Collider> found[60];
    const size_t count = world.OverlapBox(center, half, turn, found);
    for (size_t m = 0; m < models.size(); ++m) {
      const auto* box = dynamic_cast<BoxCollider*>(colliders[m]);
      if (box == nullptr) continue;
      const Matrix4& pose = box->Transform().LocalToWorld();
      // Half edges in the world's space: three of the box asked about, then three of the collider.
      Vector3 edges[6] = {turn * Vector3(half.x, 0, 0),
                          turn * Vector3(0, half.y, 0),
                          turn * Vector3(0, 0, half.z),
                          pose.Direction({box->Size().x / 2, 0, 0}),
                          pose.Direction({0, box->Size().y / 2, 0}),
                          pose.Direction({0, 0, box->Size().z / 2})};
      float gap = -1e9f;
      for (int a = 0; a < 6; ++a) {
        // Six edges make 15 pairs. Two edges of the same box give one of its face normals, 6 in
        // all; the other 9 pairs take one edge from each box.
        for (int b = a + 1; b < 6; ++b) {
          const Vector3 axis = Cross(edges[a].Normalized(), edges[b].Normalized());
          // Parallel edges have no common normal, and dividing by its length would give nonsense.
          if (axis.Length() < 1e-3f) continue;
          float reach = 0;
          for (const Vector3 edge : edges) reach += std::abs(Dot(edge, axis.Normalized()));
          // The distance of the centres along the axis, less what both boxes reach. Centres 5
          // apart with a reach of 4 leave a gap of 1, and one such axis is enough to part them, so
          // the largest counts.
          gap = std::max(gap, std::abs(Dot(pose.Point({}) - center, axis.Normalized())) - reach);
        }
      }
      if (std::abs(gap) < 0.01f) continue;
      // The count must be exactly 0 or 1, so a box that is reported twice fails too.
      EXPECT_EQ(std::count(found, found + count, box), gap < 0) << gap;
      overlaps += gap < 0;
    }
  }
  EXPECT_GT(overlaps, 10);
}

// A mesh against the list of its triangles.
TEST_P(RandomWorlds, Meshes) {
  auto mesh = New<Mesh>();
  std::vector<Vector3> vertices;
  std::vector<int> triangles;
  for (int i = 0; i < 900; ++i) {
    // The first corner lies anywhere, and the next two near it: 4 and 5 both refer to corner 3.
    // That keeps the triangles small.
    const Vector3 middle = i % 3 == 0 ? dice.In(10) : vertices[static_cast<size_t>(i - i % 3)];
    vertices.push_back(middle + dice.In(1));
    triangles.push_back(i);
  }
  mesh->SetVertices(vertices);
  mesh->SetTriangles(triangles);
  SceneObject& object = *SceneObject::Create("Mesh");
  object.Transform().SetPose(dice.In(5), dice.Turn());
  // Uneven and mirrored, so distances and normals can't be carried over from the mesh's
  // coordinates unchanged.
  object.Transform().SetLocalScale({2, 0.5f, -1});
  auto& collider = object.Add<MeshCollider>();
  collider.SetMesh(mesh);
  // From here on the model's corners are in the world's space, while the mesh was given them
  // before.
  for (Vector3& vertex : vertices) vertex = object.Transform().TransformPoint(vertex);

  for (int i = 0; i < 200; ++i) {
    const Vector3 from = dice.In(20);
    const Ray ray{from, (vertices[static_cast<size_t>(dice.Of(900))] + dice.In(0.5f) - from).Normalized()};
    // Where the ray crosses the plane of each triangle, and whether that is on the same side of all three edges.
    float nearest = kAnyDistance;
    Vector3 closest;
    float least = kAnyDistance;
    for (size_t t = 0; t < vertices.size(); t += 3) {
      const Triangle triangle{{vertices[t], vertices[t + 1], vertices[t + 2]}};
      const auto& [a, b, c] = triangle.corners;
      // The negative scale turns the order of the corners round, and the minus makes the normal
      // point to the front again.
      const Vector3 normal = -Cross(b - a, c - a);  // it is mirrored
      const float at = Dot(a - from, normal) / Dot(ray.direction, normal);
      const Vector3 point = ray.At(at);
      // The cross products follow the corners and not the turned normal, so inside means below
      // zero here.
      const bool within = Dot(Cross(b - a, point - a), normal) < 0 && Dot(Cross(c - b, point - b), normal) < 0 &&
                          Dot(Cross(a - c, point - c), normal) < 0;
      if (at > 0 && within && Dot(ray.direction, normal) < 0) nearest = std::min(nearest, at);
      // The nearest point counts for either side of a triangle, unlike the ray.
      const Vector3 its = triangle.ClosestPoint(from);
      if (Distance(its, from) < least) least = Distance(its, from), closest = its;
    }
    const auto hit = world.Raycast(ray);
    // A miss counts as 1e6 on both sides, so two misses agree and a miss against a hit fails.
    EXPECT_NEAR(hit ? hit->distance : 1e6f, std::min(nearest, 1e6f), 1e-2f);
    // Distances are compared and not points, as two places can be equally near.
    EXPECT_NEAR(Distance(from, collider.ClosestPoint(from)), least, 1e-3f);
  }
}

// The end of the range is left out, so the seeds are 1 to 5 and each test runs five times.
INSTANTIATE_TEST_SUITE_P(Seeds, RandomWorlds, testing::Range(1u, 6u));

}  // namespace
}  // namespace engine
