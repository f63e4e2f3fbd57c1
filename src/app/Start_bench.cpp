/*
 * Plays the whole start once per iteration in a fresh test application and charges the time
 * between two milestones to the later one. The conditions are polled in their order, frame by
 * frame, and each step adds its milliseconds to a counter of its own name.
 */
#include <benchmark/benchmark.h>

#include "analytics/consent/GdprRemoteConfig.h"
#include "app/Start.h"
#include "app/road/GameLoadingConfig.h"
#include "core/services/ServicesManager.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/picture/Rendering.h"
#include "ui/loading/ALoadingScreenView.h"

// What the start costs, step by step in milliseconds, without drawing and without waiting for the clock.
namespace vantor {
namespace {

using namespace engine;

void StartOfTheGame(benchmark::State& state) {
  const auto isIn = [](std::string_view scene) { return SceneWorld::Current().Active()->Name() == scene; };
  // The counters are kept sorted by name, so the leading digits keep the report in the order of
  // the start.
  const std::pair<const char*, std::function<bool()>> steps[] = {
      {"1 Bootstrap", [&] { return isIn("0_BootstrapScene"); }},
      {"2 Persistent scene", [&] { return isIn("1_PersistentScene"); }},
      {"3 Services", [] { return ServicesManager::Instance().IsInitialized(); }},
      {"4 Main scene", [&] { return isIn(GameLoadingConfig::Instance()->EntrySceneName()); }},
      {"5 Screen closes", [] { return !SceneWorld::Current().FindFirst<ALoadingScreenView>(true); }},
  };
  for (auto _ : state) {
    auto last = std::chrono::steady_clock::now();
    const auto note = [&](const char* step) {
      const auto now = std::chrono::steady_clock::now();
      // Exchanging makes this moment the begin of the next step: notes after 30 and 50 ms add 30
      // and 20.
      state.counters[step] += std::chrono::duration<double, std::milli>(now - std::exchange(last, now)).count();
    };
    TestApp test;
    Rendering::Current().SetDrawsForFeatures(false);
    RemoteSettingsHandler::SetConfig({.consentTestFlow = 1});
    Content::Current().Mount(Content::ProjectFolder());
    SceneWorld::Current().SetSource(New<ContentScenes>());
    note("0 Content");
    Start();
    for (const auto& [step, isDone] : steps) {
      while (!isDone()) test.Frames();
      note(step);
    }
  }
  // The counters hold sums, and this flag divides them by the iterations: 300 ms in 3 iterations
  // are reported as 100.
  for (auto& [step, counter] : state.counters) counter.flags = benchmark::Counter::kAvgIterations;
}
BENCHMARK(StartOfTheGame)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace vantor
