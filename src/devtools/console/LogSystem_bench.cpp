/*
 * Two benchmarks measure the log console with 100,000 messages in it: one flicks through the list,
 * the other changes the filters while messages still come in. Both make a LongLog before they
 * touch the state, so filling the log isn't part of what is timed.
 */
#include "core/services/Testing.h"
#include "devtools/console/LogSystem.h"
#include "devtools/inspector/InGameEditor.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "engine/content/Content.h"
#include "engine/interface/TextField.h"
#include "engine/picture/Rendering.h"
#include "framework/storage/DataCacheLocal.h"
#include "ui/lists/FlickBench.h"

// What the frames cost in which developers search 100,000 messages and flick through them.
namespace vantor {
namespace {

using namespace engine;

// The app is declared before the canvas, so it exists when the constructor's body serves the cache
// from it, and it goes last.
struct LongLog {
  LongLog() {
    Content::Current().Mount(Content::ProjectFolder());
    Rendering::Current().SetDrawsForFeatures(false);
    Serve<DataCacheLocal>(test);
    InGameEditor::Instance()->OnGameStart();
    InGameEditor::Instance()->Show();
    canvas = InGameEditor::Instance()->EditorCanvas();
    for (int i = 0; i < 100'000; ++i) {
      LogMessage(
          i % 3 == 0 ? LogKind::Warning : LogKind::Log,
          "Burr " + std::to_string(i) + " has left the wagon at a speed of " + std::to_string(i % 977) + " km/h");
    }
    // Messages reach the list with a delay, so time has to pass before a benchmark finds them
    // there.
    test.Seconds(3);
  }
  TestApp test;
  Ref<InGameEditorUI> canvas;
};

void FlickThroughTheLog(benchmark::State& state) {
  LongLog log;
  Flick(state, log.test, *log.canvas->Owner().GetInChildren<RecyclingScrollList>(), 900'000);
}
BENCHMARK(FlickThroughTheLog)->Iterations(2000)->Unit(benchmark::kMicrosecond);

void SearchTheLog(benchmark::State& state) {
  LongLog log;
  LogSystem& console = *log.canvas->Get<LogSystem>();
  TextField& filter = *log.canvas->Owner().GetInChildren<TextField>();
  CanvasDrawing drawing(*log.canvas->Get<Canvas>());
  double worst = 0;
  int frame = 0;
  for (auto _ : state) {
    const double begin = engine::WorkedMilliseconds();
    // A text stays for 20 frames and the five take 100: frame 40 gives 40 / 20 % 5 = 2, "burr 9".
    if (frame % 20 == 0) filter.SetText(std::array{"", "b", "burr 9", "km", "nobody"}[frame / 20 % 5]);
    if (frame % 50 == 0) console.FilterLogType(LogFamily::Log);
    // The frame is counted only here, after the two conditions above have used it.
    if (frame++ % 10 == 0) LogInfo("One more");
    log.test.Frames();
    drawing.Update();
    // The slowest frame is kept, as a mean would hide a single late one.
    worst = std::max(worst, engine::WorkedMilliseconds() - begin);
  }
  state.counters["worst_ms"] = worst;
  state.counters["shown"] = console.GetItemCount();
}
BENCHMARK(SearchTheLog)->Iterations(2000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantor
