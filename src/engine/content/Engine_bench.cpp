/*
 * Times the frame loop over many components, a plain loop with the same work, an event, an awaited
 * task, the copying of an object tree, and the writing and reading of records. What the objects
 * need is set up before each timed loop, a TestApp first where scene objects or tasks are used.
 * Walker::Walk is the work shared by the frame and the plain loop, so their difference is what the
 * engine adds for each component.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Testing.h"
#include "engine/content/DataAsset.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "engine/types/Records.h"

// What the layer's core costs: one run prints it all.
namespace engine {

class Walker : public Component {
 public:
  static void Describe(TypeBuilder& type) {
    type.Class<Walker>().Base<Component>().Field("speed", &Walker::speed).Field("next", &Walker::next);
  }
  float speed = 1, way = 0;
  Ref<Walker> next;
  // Kept out of line so that both loops pay for a real call; inlined, the plain loop could be
  // vectorised and the two would no longer compare.
  [[gnu::noinline]] static void Walk(float& way, float speed) { way += speed * 0.01f; }
  void OnFrame() override { Walk(way, speed); }
  void Hear(int value) { way += static_cast<float>(value); }
};

struct Line {
  int id = 0;
  std::string name;
  float price = 0;
  std::vector<int> counts;
  static void Describe(TypeBuilder& type) {
    type.Class<Line>()
        .Field("id", &Line::id)
        .Field("name", &Line::name)
        .Field("price", &Line::price)
        .Field("counts", &Line::counts);
  }
};
struct Lines {
  std::vector<Line> lines;
  static void Describe(TypeBuilder& type) { type.Class<Lines>().Field("lines", &Lines::lines); }
};

namespace {

constexpr int kWalkers = 10000;

void Components10000Frame(benchmark::State& state) {
  TestApp test;
  for (int i = 0; i < kWalkers; ++i) SceneObject::Create("walker")->Add<Walker>();
  // One frame goes by untimed, so that what happens only in the first frame of new objects stays
  // out of the result.
  test.Frames();
  for (auto _ : state) test.Frames();
}
BENCHMARK(Components10000Frame)->Unit(benchmark::kMicrosecond);

void PlainLoop10000(benchmark::State& state) {
  struct Plain {
    float speed = 1, way = 0;
  };
  std::vector<Plain> walkers(kWalkers);
  for (auto _ : state) {
    for (Plain& walker : walkers) Walker::Walk(walker.way, walker.speed);
    // Makes the compiler treat the written ways as read; without it the loop's work could be
    // dropped.
    benchmark::ClobberMemory();
  }
}
BENCHMARK(PlainLoop10000)->Unit(benchmark::kMicrosecond);

void EventTo10Listeners(benchmark::State& state) {
  TestApp test;
  Event<void(int)> event;
  for (int i = 0; i < 10; ++i) event.Add(&SceneObject::Create("listener")->Add<Walker>(), &Walker::Hear);
  for (auto _ : state) event.Raise(1);
}
BENCHMARK(EventTo10Listeners);

// The source is taken by value, so the coroutine's frame holds its own copy for as long as it
// waits.
Task<int> Answer(TaskCompletionSource<int> source) { co_return co_await source.GetTask() + 1; }

void TaskAwaited(benchmark::State& state) {
  TestApp test;
  for (auto _ : state) {
    TaskCompletionSource<int> source;
    Task<int> task = Answer(source);
    source.SetResult(1);
    benchmark::DoNotOptimize(task.Result());
  }
}
BENCHMARK(TaskAwaited);

void Template50ObjectsMadeAndDestroyed(benchmark::State& state) {
  TestApp test;
  const Ref<SceneObject> root = SceneObject::CreateAsleep("root");
  for (int i = 0; i < 49; ++i) {
    // Every seventh object hangs from the root and the six after it below that one: 7 groups of 7,
    // with the root 50. The right side of the assignment is evaluated first, so the first Walker
    // finds none and its `next` stays empty.
    SceneObject::Create("child", i % 7 == 0 ? &root->Transform() : root->Transform().Children().back())
        ->Add<Walker>()
        .next = root->GetInChildren<Walker>(true);
  }
  for (auto _ : state) DestroyNow(SceneObject::Instantiate(*root));
}
BENCHMARK(Template50ObjectsMadeAndDestroyed)->Unit(benchmark::kMicrosecond);

Lines Megabyte() {
  Lines lines;
  for (int i = 0; i < 14000; ++i)
    lines.lines.push_back({i, "line number " + std::to_string(i), i * 0.25f, {1, 20, 300}});
  return lines;
}

void RecordsWritten(benchmark::State& state) {
  const Lines lines = Megabyte();
  size_t bytes = 0;
  for (auto _ : state) bytes += ToJson(lines).size();
  // Wants the sum over all passes; here the loop has added it up, while RecordsRead multiplies one
  // text's size by the passes.
  state.SetBytesProcessed(static_cast<int64_t>(bytes));
}
BENCHMARK(RecordsWritten)->Unit(benchmark::kMillisecond);

void RecordsRead(benchmark::State& state) {
  const std::string text = ToJson(Megabyte());
  for (auto _ : state) benchmark::DoNotOptimize(FromJson<Lines>(text));
  state.SetBytesProcessed(static_cast<int64_t>(text.size()) * state.iterations());
}
BENCHMARK(RecordsRead)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
