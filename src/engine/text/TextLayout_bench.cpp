/*
 * Measures what it costs to set and arrange a text, and to bring glyphs into an atlas. Each layout
 * is made once, before the timed loop, and used again in each round, so the benchmarks differ in
 * what changes between rounds: the text, the rectangle or the atlas. DoNotOptimize keeps the work
 * behind the quads from being dropped.
 */
#include <benchmark/benchmark.h>

#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/text/FontFace.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"

namespace engine {
namespace {

constexpr Rect kArea{0, 0, 400, 200};

// A label that changes every frame.
void CountingLabel(benchmark::State& state) {
  App app;
  TextLayout layout;
  int coins = 1000000;
  for (auto _ : state) {
    layout.Set(Format("{0:N0} coins", ++coins), {});
    layout.Arrange(kArea);
    benchmark::DoNotOptimize(layout.Quads().data());
  }
}
BENCHMARK(CountingLabel);

constexpr const char* kParagraph =
    "The <b>first wagon</b> carries the cannon, the second one <color=#FF8040>coal and water</color>. Between stations "
    "the "
    "crew repairs what the last wave has broken; whoever has <sprite=coin> 500 left buys a stronger plate.";

void NewParagraph(benchmark::State& state) {
  App app;
  TextLayout layout;
  for (auto _ : state) {
    // Another text in between makes the paragraph new in each round; setting an equal text again
    // costs nothing, and only the first round would do the full work.
    layout.Set("", {});
    layout.Set(kParagraph, {});
    layout.Arrange(kArea);
    benchmark::DoNotOptimize(layout.Quads().data());
  }
}
BENCHMARK(NewParagraph);

void SameParagraphInAnotherPlace(benchmark::State& state) {
  App app;
  TextLayout layout;
  TextStyle style;
  style.bestFit = state.range(0) != 0;
  Rect area = kArea;
  for (auto _ : state) {
    // Text and style stay equal, only the place moves.
    area.x += 1;
    layout.Set(kParagraph, style);
    layout.Arrange(area);
    benchmark::DoNotOptimize(layout.Quads().data());
  }
}
BENCHMARK(SameParagraphInAnotherPlace)->ArgName("bestFit")->Arg(0)->Arg(1);

// What a glyph costs once, when it is shown for the first time.
void NewGlyphs(benchmark::State& state, char32_t first) {
  App app;
  const auto font = Font::Default();
  for (auto _ : state) {
    GlyphAtlas atlas;
    for (char32_t c = first; c < first + 100; ++c) {
      FontFace& face = font->FaceOf(c, false);
      // The index is kept with the face, which outlives the atlas of this round, so it is reset
      // before the new atlas looks for the glyph.
      face.AtlasIndex(face.GlyphOf(c)) = 0;
      atlas.Find(face, face.GlyphOf(c));
    }
    atlas.TakeChanges(0);
  }
  state.SetItemsProcessed(state.iterations() * 100);
}
BENCHMARK_CAPTURE(NewGlyphs, Latin, U'À');
BENCHMARK_CAPTURE(NewGlyphs, Chinese, U'字');

}  // namespace
}  // namespace engine
