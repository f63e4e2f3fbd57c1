/*
 * Measures a step of the world and single rays over one crowded field. The field builds a ground
 * mesh, walkers without bodies and flying shots, and is stepped once before any timing. Between
 * timed steps Go keeps everything moving, so that the load doesn't die down as shots come to rest.
 */
#include <benchmark/benchmark.h>

#include <random>

#include "engine/base/Testing.h"
#include "engine/collision/Body.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/picture/Mesh.h"

namespace engine {
namespace {

// 2,000 shots and 500 walkers on a hilly ground of 60 x 60 metres.
class Field {
 public:
  static constexpr int kWalker = 3, kShot = 4, kGround = 5;

  Field() {
    // The benchmark steps by hand; the app's fixed steps would add work of their own.
    world.SetStepping(false);
    auto hills = New<Mesh>();
    // 41 points in a row, 1.5 apart, make 40 cells and 60 metres.
    constexpr int kSide = 41;
    std::vector<Vector3> vertices;
    std::vector<int> triangles;
    for (int x = 0; x < kSide; ++x) {
      for (int z = 0; z < kSide; ++z) {
        const auto u = static_cast<float>(x), v = static_cast<float>(z);
        vertices.emplace_back(u * 1.5f, std::sin(u / 3) * std::sin(v / 4) / 2 - 0.1f, v * 1.5f);
        // The last row and column only close the cells before them and begin none.
        if (x + 1 == kSide || z + 1 == kSide) continue;
        const int at = x * kSide + z;
        triangles.insert(triangles.end(), {at, at + 1, at + kSide + 1, at, at + kSide + 1, at + kSide});
      }
    }
    hills->SetVertices(std::move(vertices));
    hills->SetTriangles(std::move(triangles));
    SceneObject& ground = *SceneObject::Create("ground");
    ground.SetLayer(kGround);
    ground.Add<MeshCollider>().SetMesh(hills);

    for (int i = 0; i < 500; ++i) {
      SceneObject& walker = *SceneObject::Create("walker");
      walker.SetLayer(kWalker);
      walker.Transform().SetPosition({At(60), 1, At(60)});
      auto& capsule = walker.Add<CapsuleCollider>();
      capsule.SetRadius(0.4f);
      capsule.SetTrigger(true);
      // Walkers and shots must name each other's layer to meet. Shots don't name their own, so
      // they pass one another.
      capsule.SetTouches({1u << kShot});
      walkers.push_back(&walker.Transform());
    }
    for (int i = 0; i < 2000; ++i) {
      SceneObject& shot = *SceneObject::Create("shot", &pool->Transform());
      shot.SetLayer(kShot);
      shot.Transform().SetPosition({At(60), 0.2f + At(2), At(60)});
      auto& ball = shot.Add<SphereCollider>();
      ball.SetRadius(0.1f);
      ball.SetTouches({1u << kWalker | 1u << kGround});
      auto& body = shot.Add<Body>();
      body.SetVelocity({At(40) - 20, 0, At(40) - 20});
      shots.push_back(&body);
    }
    // Takes in all the new colliders, so that the first timed step doesn't pay for it.
    world.Step(0.02f);
  }

  float At(float reach) { return std::uniform_real_distribution<float>(0, reach)(_random); }

  // Walkers go on, and shots turn round at the edge or when they lie on the
  // ground.
  void Go() {
    for (Transform* walker : walkers) walker->SetPosition(walker->Position() + Vector3{0.02f, 0, 0.01f} * way);
    // The first walker decides for all, as they share one direction.
    if (walkers[0]->Position().x > 60 || walkers[0]->Position().x < 0) way = -way;
    for (Body* shot : shots) {
      const Vector3 at = shot->Transform().Position();
      Vector3 velocity = shot->Velocity();
      // A solid hit on the ground leaves a shot without velocity, so it is lifted to 1.5 and sent
      // off anew.
      if (velocity == kZero) {
        shot->Transform().SetPosition({at.x, 1.5f, at.z});
        velocity = {At(40) - 20, 0, At(40) - 20};
      }
      // The sign is that of the way to the middle: at x 61, 30 - 61 is negative, so the shot turns
      // back whatever its direction was.
      if (at.x < 0 || at.x > 60) velocity.x = std::copysign(velocity.x, 30 - at.x);
      if (at.z < 0 || at.z > 60) velocity.z = std::copysign(velocity.z, 30 - at.z);
      if (velocity != shot->Velocity()) shot->SetVelocity(velocity);
    }
  }

  // Stands first because the world and the pool below need a running app, and it must outlive
  // them.
  TestApp test;
  CollisionWorld& world = CollisionWorld::Current();
  Ref<SceneObject> pool = SceneObject::Create("pool");
  std::vector<Transform*> walkers;
  std::vector<Body*> shots;
  float way = 1;

 private:
  // A fixed seed gives each field the same layout, so that runs can be compared.
  std::mt19937 _random{1};
};

void Step(benchmark::State& state) {
  Field field;
  for (auto _ : state) {
    state.PauseTiming();
    field.Go();
    state.ResumeTiming();
    field.world.Step(0.02f);
  }
}
BENCHMARK(Step)->Unit(benchmark::kMicrosecond);

void LinesOfSight(benchmark::State& state) {
  Field field;
  size_t next = 0;
  const LayerMask layers{1u << Field::kWalker | 1u << Field::kGround};
  for (auto _ : state) {
    // Takes the walkers in turn, so that rays of different length and direction share the result.
    const Vector3 to = field.walkers[next++ % field.walkers.size()]->Position();
    benchmark::DoNotOptimize(field.world.Raycast({{30, 2, 30}, to - Vector3{30, 2, 30}}, kAnyDistance, layers));
  }
}
BENCHMARK(LinesOfSight);

}  // namespace
}  // namespace engine
