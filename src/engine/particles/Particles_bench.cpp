/*
 * Measures the cost of many particle systems at a steady number of particles. The argument "seen"
 * chooses between the application's frame alone (0) and that frame plus collecting and preparing
 * the translucent meshes for a camera (1), so the difference between the two results is the cost
 * of being seen.
 */
#include <benchmark/benchmark.h>

#include "engine/base/App.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/picture/Camera.h"
#include "engine/picture/MeshList.h"
#include "engine/picture/Rendering.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

// 5,000 particles in 30 systems: a frame of the application, which moves them, and then what a camera costs apart from
// the driver.
void Fight(benchmark::State& state) {
  App app({.step = 0.02});
  std::vector<Ref<ParticleSystem>> systems;
  for (int i = 0; i < 30; ++i) {
    const auto object = SceneObject::Create("Smoke");
    object->Transform().SetPosition({static_cast<float>(i % 6) * 3 - 9, 0, 20 + static_cast<float>(i) / 2});
    auto& system = object->Add<ParticleSystem>();
    // About 167 a second in each system. With the default life of 1 s, as many are alive at a
    // time.
    system.rate = 5000 / 30.0f;
    system.spread = 20;
    system.gravity = 1;
    system.colors = Gradient({kWhite, kClear});
    system.sizeOverLife = AnimationCurve::Linear();
    system.Play();
    systems.emplace_back(&system);
  }
  const Ref<Camera> camera(&SceneObject::Create("Camera")->Add<Camera>());
  // 1.2 s, longer than a life, so the first particles have ended before measuring begins.
  for (int i = 0; i < 60; ++i) app.RunFrame();
  MeshList opaque, translucent;
  for (auto _ : state) {
    app.RunFrame();
    if (state.range(0) == 0) continue;
    translucent.Clear();
    const Sight sight(*camera);
    View view(*camera, sight, opaque, translucent);
    for (const Visual* visual : Rendering::Current().Visuals()) visual->Draw(view);
    translucent.Prepare(true);
  }
  size_t count = 0;
  for (const auto& system : systems) count += system->Count();
  state.counters["particles"] = static_cast<double>(count);
}
BENCHMARK(Fight)->ArgName("seen")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
