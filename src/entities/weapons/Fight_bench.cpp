/*
 * Measures one frame of a crowded fight and, beside it, two pieces of work run on their own. It
 * first authors a shot and has it pooled, then places the rats and weapons and lets the fight run,
 * so that the timed loop starts in the middle of it. The results come out as counters, in
 * microseconds per pass.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/base/Random.h"
#include "engine/collision/CollisionWorld.h"
#include "entities/model/EntityUpdater.h"
#include "entities/weapons/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// 500 monsters around a train with 40 weapons, whose shots explode: about a thousand entities in all. Each pass is a
// frame of a sixtieth of a second.
void Fight(benchmark::State& state) {
  TestWeapons test;
  // The same sixtieth is handed to the collision step that is timed on its own below.
  test.app.Time().fixedStep = 1.f / 60;
  test.PutShot("Shot", R"(, "_speed": 25, "_maxDistance": 60, "_deathDelay": 0.2, "projectileBehaviourSo":
      {"type": "vantor.ProjectileBehaviourSO"})" +
                           TestWeapons::Impacts(R"({"type": "vantor.ImpactAOEBehaviour", "_targetGroups": ["ENEMY"],
      "_radius": 2, "_damageFallOffMultiplier": 0.5}, {"type": "vantor.ImpactDamageBehaviourSO"})"));
  test.UsePools({"Shot"});
  for (int i = 0; i < 500; ++i) {
    const Vector2 way = Vector2(SharedRandom().Range(-1.f, 1.f), SharedRandom().Range(-1.f, 1.f)).Normalized();
    // The way's y becomes the world's z, so the rats stand on the ground in a ring 20 to 45 from
    // the origin.
    EntityController& rat = test.Rat(Vector3(way.x, 0, way.y) * SharedRandom().Range(20.f, 45.f));
    // This is 100,000 times the DAMAGE of 10 that each weapon gets below.
    rat.SetParameter(EntityParameters::MAX_HEALTH, 1e6f);
    rat.SetParameter(EntityParameters::DAMAGE_MULTIPLIER, 0.001f);
  }
  for (int i = 0; i < 40; ++i) {
    EntityController& weapon =
        test.Weapon(R"(, "_fireRate": 4, "_projectilesPerShot": 2, "_spreadAngle": 20, "_targetDelay": 0.5)",
                    "EntityWeapon", R"(, {"type": "vantor.EntityAttackToDamageInjector"})");
    weapon.SetParameter(EntityParameters::DAMAGE, 10);
    // The weapons stand in a row along z, from -20 for the first to 19 for the last.
    weapon.Transforms().root->SetPosition({0, 0, static_cast<float>(i) - 20});
  }
  // At speed 25 a distance of 60 takes 2.4 seconds, so this is longer than a full flight.
  test.Seconds(3);
  const Ref<EntityUpdater> updater = SceneWorld::Current().FindFirst<EntityUpdater>();
  using Clock = std::chrono::steady_clock;
  const auto measure = [](Clock::duration& sum, auto&& run) {
    const auto begin = Clock::now();
    run();
    sum += Clock::now() - begin;
  };
  Clock::duration frames{}, updates{}, steps{};
  for (auto _ : state) {
    measure(frames, [&] { test.Frames(); });
    // The two runs below come on top of the frame, so the benchmark's own time leaves them out.
    state.PauseTiming();
    measure(updates, [&] { updater->OnFrame(); });
    measure(steps, [&] { CollisionWorld::Current().Step(1.f / 60); });
    state.ResumeTiming();
  }
  const auto tell = [&](Clock::duration sum) {
    return std::chrono::duration<double, std::micro>(sum).count() / static_cast<double>(state.iterations());
  };
  state.counters = {{"entities", static_cast<double>(test.entities->GetControllers().Count())},
                    {"frame_us", tell(frames)},
                    {"entities_us", tell(updates)},
                    {"collisions_us", tell(steps)}};
}
BENCHMARK(Fight)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantor
