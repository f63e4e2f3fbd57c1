/*
 * Measures target queries of 100 weapons among 500 enemies. Search builds a query from the group
 * step and the steps it is given, spawns everything, and times only the calls to TryGettingTarget.
 * The benchmarks share this scene and differ in their steps alone.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Random.h"
#include "engine/collision/Collider.h"
#include "entities/model/Testing.h"
#include "entities/targeting/TraitDefinitionSO.h"

namespace vantor {
namespace {

using namespace engine;

// 500 monsters on a field of 100 metres, and 100 weapons in the middle of it that look for the nearest one in sight.
void Search(benchmark::State& state, const char* steps) {
  TestEntities test;
  // The given text is put behind a comma and before the closing brackets, so it must hold at least
  // one JSON object and end without a comma.
  test.Put("Query.asset.json", std::string(R"({"type": "vantor.TraitDefinitionSO", "_targetBehaviour":
    {"_targetBehaviours": [{"type": "vantor.GroupTargetBehaviourSO", "_groups": ["ENEMY"]},)") +
                                   steps + "]}}");
  test.Mount();
  const auto definition = Content::Current().Load<TraitDefinitionSO>("Query");
  // Query i belongs to weapon i in the timed loop, so there must be at least as many queries as
  // weapons.
  std::vector<TargetBehaviourContainer> queries(100, definition->TargetBehaviour());
  const auto spawn = [&](EEntityGroup group, float reach) -> EntityController& {
    EntityController& entity = test.Spawn<SphereCollider>(TestEntities::Config("Entity", group));
    entity.Transforms().root->SetPosition(
        {SharedRandom().Range(-reach, reach), 0, SharedRandom().Range(-reach, reach)});
    return entity;
  };
  std::vector<EntityController*> weapons;
  for (int i = 0; i < 500; ++i) spawn(EEntityGroup::ENEMY, 50);
  for (int i = 0; i < 100; ++i) {
    weapons.push_back(&spawn(EEntityGroup::PLAYER, 5));
    // Weapons stand within 5 of the middle on each axis and enemies up to 50, so a range of 20
    // leaves the outer ones out.
    weapons.back()->SetParameter(EntityParameters::RANGE, 20);
  }
  test.Frames(2);
  // One iteration runs all 100 queries, so the time for a single one is a hundredth of the result.
  for (auto _ : state) {
    for (size_t i = 0; i < weapons.size(); ++i) {
      benchmark::DoNotOptimize(queries[i].TryGettingTarget(*weapons[i]).data());
    }
  }
}

constexpr char kNearest[] = R"({"type": "vantor.FilterRangeTargetBehaviourSO"},
  {"type": "vantor.SortedDistanceTargetBehaviourSO"}, {"type": "vantor.TakeFirstTargetBehaviourSO"})";
constexpr char kNearestVisible[] = R"({"type": "vantor.FilterRangeTargetBehaviourSO"},
  {"type": "vantor.FilterVisibleTargetBehaviourSO"},
  {"type": "vantor.SortedDistanceTargetBehaviourSO"}, {"type": "vantor.TakeFirstTargetBehaviourSO"})";
// Neither filters nor picks, so all 500 enemies get a score and stay in the list.
constexpr char kAllInOrder[] = R"({"type": "vantor.SortedDistanceTargetBehaviourSO"})";

BENCHMARK_CAPTURE(Search, Nearest, kNearest)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Search, NearestVisible, kNearestVisible)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Search, AllInOrder, kAllInOrder)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantor
