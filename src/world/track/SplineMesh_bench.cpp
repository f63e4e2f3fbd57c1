#include <benchmark/benchmark.h>

#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "world/track/ASplineMesh.h"

namespace vantor {
namespace {

// The shipped track of one tile, which is made while the train rolls.
void TrackOfATile(benchmark::State& state) {
  engine::TestApp test;
  engine::Content& content = engine::Content::Current();
  content.Mount(engine::Content::ProjectFolder());
  const auto track = engine::SceneObject::Instantiate(content.Load<engine::Template>("track/Track")->Root());
  const auto meshes = track->GetAllInChildren<ASplineMesh>();
  for ([[maybe_unused]] const auto _ : state) {
    for (const auto& mesh : meshes) mesh->Rebuild();
  }
}
BENCHMARK(TrackOfATile)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace vantor
