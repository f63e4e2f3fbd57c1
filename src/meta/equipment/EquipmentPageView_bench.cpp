#include "meta/equipment/Testing.h"
#include "ui/lists/FlickBench.h"

// The workshop of a player who has 500 items: how long its page takes to open, and what the frames of a flick through
// all of them cost, but for the driver.
namespace vantor {
namespace {

void OpenAndFlick(benchmark::State& state) {
  const engine::TestFolder folder;
  Workshop game(folder);
  const auto& items = game.config->equipment.items;
  for (size_t i = 0; i < 500; ++i) {
    const EquipmentItemConfigDTO& item = items[i % items.size()];
    game.equipment->CreateItem(item.id, item.rarities[i / items.size() % item.rarities.size()].rarityId)
        ->MarkAsPersistent();
  }

  const double start = engine::WorkedMilliseconds();
  game.page = game.test.Await(game.ui->SetPageAsync(engine::New<EquipmentPageConfig>()));
  game.test.Frames(2);
  state.counters["open_ms"] = engine::WorkedMilliseconds() - start;
  game.test.Seconds(1);

  Flick(state, game.test, *game.page, 90000);
}
BENCHMARK(OpenAndFlick)->Iterations(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantor
