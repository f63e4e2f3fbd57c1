#include <benchmark/benchmark.h>

#include <ctime>

#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasDrawing.h"
#include "meta/equipment/Testing.h"

// The workshop of a player who has 500 items: how long its page takes to open, and what the frames of a flick through
// all of them cost, but for the driver.
namespace vantor {
namespace {

// Of this thread alone, since the machine may be busy.
double Milliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

void Flick(benchmark::State& state) {
  const TestFolder folder;
  Workshop game(folder);
  const auto& items = game.config->equipment.items;
  for (size_t i = 0; i < 500; ++i) {
    const EquipmentItemConfigDTO& item = items[i % items.size()];
    game.equipment->CreateItem(item.id, item.rarities[i / items.size() % item.rarities.size()].rarityId)
        ->MarkAsPersistent();
  }

  const double start = Milliseconds();
  game.page = game.test.Await(game.ui->SetPageAsync(engine::New<EquipmentPageConfig>()));
  game.test.Frames(2);
  state.counters["open_ms"] = Milliseconds() - start;
  game.test.Seconds(1);

  const auto view = game.page->Owner().GetAllInChildren<engine::ScrollView>().at(0);
  engine::CanvasDrawing drawing(*view->GetInParents<engine::Canvas>());
  drawing.Update();
  double worst = 0;
  float speed = -90000;
  for (auto _ : state) {
    if (view->Velocity() == engine::Vector2()) view->SetVelocity({0, speed = -speed});
    const double begin = Milliseconds();
    game.test.Frames();
    drawing.Update();
    worst = std::max(worst, Milliseconds() - begin);
  }
  state.counters["worst_ms"] = worst;
}
BENCHMARK(Flick)->Iterations(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantor
