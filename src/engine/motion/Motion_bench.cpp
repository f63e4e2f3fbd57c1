/*
 * Measures frames with resting objects, frames with running tweens, and the starting of tweens.
 * The first is the baseline for the second: their difference divided by 1000 is the cost of one
 * tween, so 50 microseconds more would mean 50 nanoseconds each.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Testing.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Scene.h"

namespace engine {
namespace {

constexpr int kTweens = 1000;

std::vector<Ref<SceneObject>> Boxes() {
  std::vector<Ref<SceneObject>> boxes;
  for (int i = 0; i < kTweens; ++i) boxes.push_back(SceneObject::Create("box"));
  return boxes;
}

void Frame(benchmark::State& state) {
  TestApp test;
  Boxes();
  for (auto _ : state) test.Frames();
}
BENCHMARK(Frame)->Unit(benchmark::kMicrosecond);

void FrameOf1000Tweens(benchmark::State& state) {
  TestApp test;
  // Started before the timed loop, so that only the running tweens are measured.
  for (const Ref<SceneObject>& box : Boxes()) {
    TweenLocalPosition(box->Transform(), {1, 2, 3}, 1).SetLoops(-1, LoopMode::PingPong);
  }
  for (auto _ : state) test.Frames();
}
BENCHMARK(FrameOf1000Tweens)->Unit(benchmark::kMicrosecond);

void Start1000Tweens(benchmark::State& state) {
  TestApp test;
  const auto boxes = Boxes();
  for (auto _ : state) {
    // Here the starts lie inside the timed loop, together with the two frames that follow them.
    for (const Ref<SceneObject>& box : boxes) TweenLocalPosition(box->Transform(), {1, 2, 3}, 0).SetDelay(0.01f);
    test.Frames(2);
  }
}
BENCHMARK(Start1000Tweens)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
