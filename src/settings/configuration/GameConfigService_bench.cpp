#include <benchmark/benchmark.h>

#include "core/services/Testing.h"
#include "engine/content/Content.h"
#include "settings/configuration/GameConfigDTO.h"
#include "settings/configuration/GameConfigService.h"
#include "settings/configuration/Types.h"

namespace vantor {
namespace {

// From the file to the service that hands it out; 20 ms are too much.
void ReadingTheConfiguration(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    engine::TestApp test;
    RegisterSettingsConfigurationTypes();
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    state.ResumeTiming();
    benchmark::DoNotOptimize(Serve<GameConfigService>(test)->GameConfig().combat.wagons.size());
  }
}
BENCHMARK(ReadingTheConfiguration)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace vantor
