#include <benchmark/benchmark.h>

#include "engine/base/App.h"
#include "engine/content/Content.h"
#include "engine/picture/Types.h"
#include "engine/splines/Types.h"
#include "railway/Types.h"
#include "world/biomes/Types.h"
#include "world/track/ASplineMesh.h"
#include "world/track/Types.h"

namespace vantor {
namespace {

// The shipped track of one tile, which is made while the train rolls.
void TrackOfATile(benchmark::State& state) {
  engine::App app;
  for (const auto registers : {&engine::RegisterPictureTypes, &engine::RegisterSplineTypes, &RegisterRailwayTypes,
                               &RegisterWorldBiomesTypes, &RegisterWorldTrackTypes}) {
    registers();
  }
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
