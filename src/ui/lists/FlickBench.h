#pragma once

#include <benchmark/benchmark.h>

#include "engine/base/Testing.h"
#include "engine/base/WorkedTime.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasDrawing.h"
#include "engine/interface/ScrollView.h"

namespace vantor {

// For benchmarks of screens.

// Flicks through the first list of a screen, to and fro, and tells the worst frame, but for the driver.
inline void Flick(benchmark::State& state, engine::TestApp& test, const engine::Component& screen, float speed) {
  const auto view = screen.Owner().GetInChildren<engine::ScrollView>();
  engine::CanvasDrawing drawing(*view->GetInParents<engine::Canvas>());
  drawing.Update();
  double worst = 0;
  for (auto _ : state) {
    if (view->Velocity() == engine::Vector2()) view->SetVelocity({0, speed = -speed});
    const double begin = engine::WorkedMilliseconds();
    test.Frames();
    drawing.Update();
    worst = std::max(worst, engine::WorkedMilliseconds() - begin);
  }
  state.counters["worst_ms"] = worst;
}

}  // namespace vantor
