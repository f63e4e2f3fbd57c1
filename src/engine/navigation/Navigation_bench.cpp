/*
 * Measures frames with 500 walkers, once with Detour's crowd alone and once with the engine's
 * agents, and also straight-line questions and builds with and without changes. Each benchmark
 * makes its own Level before its timed loop. The random numbers have a fixed seed, so pillars and
 * places are the same in each.
 */
#include <DetourCrowd.h>
#include <benchmark/benchmark.h>

#include "engine/base/Random.h"
#include "engine/base/Testing.h"
#include "engine/collision/Collider.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationSurface.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

constexpr int kWalkers = 500;

// 200 m of ground with pillars, and a point that moves through it.
struct Level {
  Level() {
    // From 0 to 200 on both axes, with its top at height 0.
    Put({100, -0.5f, 100}, {200, 1, 200});
    Random random(1);
    for (int i = 0; i < 150; ++i) Put({random.Range(0.0f, 190.0f), 1, random.Range(0.0f, 190.0f)}, {2, 3, 2});
    surface = Ref(&SceneObject::Create("surface")->Add<NavigationSurface>());
    surface->SetGeometry(NavigationGeometry::Colliders);
    test.Await(surface->Build(4));
    // Nobody looks whether a pillar stands there, so a place may lie inside one.
    for (int i = 0; i < kWalkers; ++i) places.push_back({random.Range(5.0f, 195.0f), 0, random.Range(5.0f, 195.0f)});
  }
  static void Put(Vector3 position, Vector3 size) {
    BoxCollider& box = SceneObject::Create("box")->Add<BoxCollider>();
    box.Transform().SetPosition(position);
    box.SetSize(size);
  }
  // Goes from z 20 to 169.5 in 300 frames, then jumps back to 20.
  static Vector3 Goal(int frame) { return {100, 0, 20 + 0.5f * static_cast<float>(frame % 300)}; }

  TestApp test{1.0 / 60};
  Ref<NavigationSurface> surface;
  std::vector<Vector3> places;
};

// The library alone, as a measure for the next one: each walker is sent twice a second.
void FrameOfTheLibrarysCrowd(benchmark::State& state) {
  Level level;
  dtCrowd crowd;
  // The crowd wants a mesh that it could change, but the surface only gives a const one.
  crowd.init(kWalkers, 0.5f, const_cast<dtNavMesh*>(&level.surface->Ground().Tiles()));
  dtCrowdAgentParams params{};
  params.radius = 0.5f;
  params.height = 2;
  params.maxAcceleration = 8;
  params.maxSpeed = 3.5f;
  params.collisionQueryRange = 6;
  params.pathOptimizationRange = 15;
  params.updateFlags = DT_CROWD_ANTICIPATE_TURNS | DT_CROWD_OBSTACLE_AVOIDANCE | DT_CROWD_SEPARATION;
  params.separationWeight = 2;
  for (const Vector3 place : level.places) crowd.addAgent(&place.x, &params);
  int frame = 0;
  for (auto _ : state) {
    const Vector3 goal = Level::Goal(++frame);
    // In frame 31 these are walkers 1, 31, 61 and so on: 16 or 17 in a frame, and each of them
    // once in 30 frames.
    for (int i = frame % 30; i < kWalkers; i += 30) {
      const float reach[] = {5, 5, 5};
      dtPolyRef polygon = 0;
      Vector3 near;
      crowd.getNavMeshQuery()->findNearestPoly(&goal.x, reach, crowd.getFilter(0), &polygon, &near.x);
      crowd.requestMoveTarget(i, polygon, &near.x);
    }
    crowd.update(1 / 60.0f, nullptr);
  }
}
// 600 frames lead the goal through its way twice, here and in the next benchmark.
BENCHMARK(FrameOfTheLibrarysCrowd)->Unit(benchmark::kMicrosecond)->Iterations(600);

// Everybody is sent in every frame.
void FrameOf500Walkers(benchmark::State& state) {
  Level level;
  std::vector<NavigationAgent*> agents;
  for (const Vector3 place : level.places) {
    const Ref<SceneObject> object = SceneObject::Create("walker");
    object->Transform().SetPosition(place);
    agents.push_back(&object->Add<NavigationAgent>());
  }
  int frame = 0;
  for (auto _ : state) {
    const Vector3 goal = Level::Goal(++frame);
    for (NavigationAgent* agent : agents) agent->SetDestination(goal);
    // A whole frame of the app is timed, not navigation alone.
    level.test.Frames();
  }
}
BENCHMARK(FrameOf500Walkers)->Unit(benchmark::kMicrosecond)->Iterations(600);

void StraightWays(benchmark::State& state) {
  Level level;
  size_t next = 0;
  for (auto _ : state) {
    const Vector3 from = level.places[next++ % kWalkers];
    benchmark::DoNotOptimize(IsStraightWalkable(from, from + Vector3{10, 0, 10}));
  }
}
BENCHMARK(StraightWays);

void Build200Metres(benchmark::State& state) {
  Level level;
  // The radius changes between 0.5 and 0.6, so that no build finds the settings of the one before.
  float step = 0.5f;
  for (auto _ : state) {
    level.surface->SetSettings({.agentRadius = step = 1.1f - step});  // everything anew
    level.test.Await(level.surface->Build());
  }
}
// Tiles can be made on other threads, so the time that passes counts, not that of this thread.
BENCHMARK(Build200Metres)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

// What a build costs the main thread where 3000 things stand and no tile has changed.
void BuildWithoutChanges(benchmark::State& state) {
  Level level;
  Random random(2);
  for (int i = 0; i < 3000; ++i) Level::Put({random.Range(0.0f, 200.0f), 1, random.Range(0.0f, 200.0f)}, {1, 1, 1});
  level.test.Await(level.surface->Build(4));
  // Nobody waits for the task, so only what Build() does before it returns is timed.
  for (auto _ : state) level.surface->Build().Forget();
}
BENCHMARK(BuildWithoutChanges)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
