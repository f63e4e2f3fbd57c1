#include <benchmark/benchmark.h>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "configuration/remote/Testing.h"
#include "core/services/Testing.h"
#include "engine/content/Content.h"

namespace vantor {
namespace {

// From the file to the service that hands it out; 20 ms are too much.
void ReadingTheConfiguration(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    engine::TestApp test;
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    state.ResumeTiming();
    benchmark::DoNotOptimize(Serve<GameConfigService>(test)->GameConfig().combat.wagons.size());
  }
}
BENCHMARK(ReadingTheConfiguration)->Unit(benchmark::kMillisecond);

// The same with a settings document that replaces every number.
void ReadingTheConfigurationOver(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    engine::TestApp test;
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    ServeDocument(test, engine::ToJson(*GameConfigDTO::Instance()));
    engine::Content::Current().Unload("ZelkorServices/Data/GameConfigDTO");
    state.ResumeTiming();
    benchmark::DoNotOptimize(Serve<GameConfigService>(test)->GameConfig().combat.wagons.size());
  }
}
BENCHMARK(ReadingTheConfigurationOver)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace vantor
