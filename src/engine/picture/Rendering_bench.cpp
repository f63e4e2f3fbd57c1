/*
 * Measures two costs over the same scene of many renderers: choosing and gathering what one camera
 * sees, without any drawing, and whole frames at several sizes, including reading the picture
 * back. The scene turns in between so that poses have to be brought up to date. Each run makes its
 * own App before the scene, because objects and rendering belong to the current one.
 */
#include <benchmark/benchmark.h>

#include "engine/base/App.h"
#include "engine/picture/AuthoredMesh.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Light.h"
#include "engine/picture/MeshList.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Rendering.h"
#include "engine/scene/SceneObject.h"
#include "engine/system/Device.h"

namespace engine {
namespace {

// 500 renderers of 10 shared meshes, half of them with a material of their own.
class Things {
 public:
  Things() {
    std::vector<Ptr<Mesh>> meshes;
    for (int i = 0; i < 10; ++i) {
      MeshBuilder builder;
      // From 4 to 13 segments, so that the ten meshes differ.
      builder.Add({.shape = MeshShape::Cylinder, .segments = 4 + i});
      builder.Fill(*meshes.emplace_back(New<Mesh>()));
    }
    const auto material = New<Material>("Lit");
    for (int i = 0; i < 500; ++i) {
      const auto& object = _objects.emplace_back(SceneObject::Create("Thing"));
      // A grid of 20 columns and 25 rows: the first is at (-10, -12), the last, with i = 499, at
      // (9, 12).
      object->Transform().SetPosition({static_cast<float>(i % 20 - 10), static_cast<float>(i / 20 - 12), 40});
      auto& renderer = object->Add<MeshRenderer>();
      renderer.SetMesh(meshes[static_cast<size_t>(i) % meshes.size()]);
      renderer.SetMaterial(material);
      // Each second one gets its own copy with its own blue, from 0 to 498 / 500.
      if (i % 2 == 0) renderer.OwnMaterial().SetColor("_BaseColor", {0.5f, 0.6f, static_cast<float>(i) / 500, 1});
    }
    SceneObject::Create("Sun")->Add<Light>();
    camera = Ref<Camera>(&SceneObject::Create("Camera")->Add<Camera>());
  }
  void Turn() {
    for (const auto& object : _objects) object->Transform().Rotate({0, 1, 0});
  }
  Ref<Camera> camera;

 private:
  std::vector<Ref<SceneObject>> _objects;
};

// What a camera costs apart from the driver: finding out what it sees, sorting it, and gathering what is sent.
void Listing(benchmark::State& state) {
  App app({.step = 0.02});
  Things things;
  MeshList list;
  for (auto _ : state) {
    if (state.range(0) != 0) {
      // Turning itself isn't timed, but its consequence is: every pose is out of date when it is
      // next asked for.
      state.PauseTiming();
      things.Turn();
      state.ResumeTiming();
    }
    list.Clear();
    Sight sight(*things.camera);
    for (const MeshRenderer* renderer : Rendering::Current().Renderers()) {
      // With -1 all bits of the mask are set, so no layer is left out.
      if (sight.Sees(*renderer, -1)) list.Add(*renderer, *renderer->GetMaterial(), sight.Eye());
    }
    list.Prepare(false);
  }
}
BENCHMARK(Listing)->ArgName("moving")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// The whole frame with its picture. The software driver paints with all cores, as fast as it can.
void Frame(benchmark::State& state) {
  App app({.step = 0.02});
  Device::Current().screen.SetSize(static_cast<int>(state.range(0)), static_cast<int>(state.range(1)));
  Things things;
  const auto frame = [&] {
    things.Turn();
    // Asking for the picture makes the frame be drawn without a window.
    const auto picture = Rendering::Current().TakePicture();
    app.RunFrame();
    benchmark::DoNotOptimize(picture.Result());
  };
  // One frame outside the measurement makes the targets and the shadow map. The counters start
  // from zero after it, so the draws are averaged over measured frames alone.
  frame();
  Graphics::Current().Counters() = {};
  for (auto _ : state) frame();
  state.counters["draws"] =
      benchmark::Counter(Graphics::Current().Counters().draws, benchmark::Counter::kAvgIterations);
}
BENCHMARK(Frame)
    ->ArgNames({"width", "height"})
    ->Args({8, 8})
    ->Args({540, 960})
    ->Args({1080, 1920})
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

}  // namespace
}  // namespace engine
