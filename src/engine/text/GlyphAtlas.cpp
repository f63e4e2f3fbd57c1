/*
 * Packs glyphs onto square pages and draws their distances late and in bulk. Find reserves room on
 * the last page and queues a drawing there; the pixels stay untouched until TakeChanges runs the
 * queue through Draw and returns the rectangle to copy. So changes must be taken after the last
 * Find and before a page's pixels are read. Each page begins with the picture of the underline
 * bar, which AddPage writes at once.
 */
#include "engine/text/GlyphAtlas.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <memory>
#include <thread>

#include "engine/base/App.h"
#include "engine/base/Workers.h"
#include "engine/text/DistanceField.h"
#include "engine/text/FontFace.h"

namespace engine {

namespace {

constexpr int kBarWidth = 4;
constexpr int kBarHeight = 24;
constexpr int kShelfStep = 8;  // heights of shelves are multiples, so that glyphs share them

constexpr size_t kGlyphsPerWorker = 8;

constexpr float kPixel = 1.0f / GlyphAtlas::kPageSize;

}  // namespace

GlyphAtlas& GlyphAtlas::Current() { return App::Current().Static<GlyphAtlas>(); }

void GlyphAtlas::Region::Include(const Region& other) {
  if (IsEmpty()) {
    *this = other;
  } else if (!other.IsEmpty()) {
    const int right = std::max(x + width, other.x + other.width), top = std::max(y + height, other.y + other.height);
    x = std::min(x, other.x);
    y = std::min(y, other.y);
    width = right - x;
    height = top - y;
  }
}

// The result lies in a vector that grows with each new glyph, so a reference to it holds only
// until the next Find.
const GlyphAtlas::Place& GlyphAtlas::Find(FontFace& face, uint32_t glyph) {
  uint32_t& index = face.AtlasIndex(glyph);
  if (index != 0) return _places[index - 1];
  Place& place = _places.emplace_back();
  // Stored before the early returns, so that a blank is remembered too and not measured again.
  index = static_cast<uint32_t>(_places.size());

  const Rect ink = face.InkOf(glyph);
  if (ink.width <= 0 || ink.height <= 0) return place;
  // Rounded outwards to whole pixels: ink from 0.1 to 0.6 is 6.4 to 38.4 pixels, with the reach
  // -3.6 to 48.4, so left is -4 and the width 49 + 4 = 53.
  const auto left = static_cast<int>(std::floor(ink.x * kGlyphSize - kReach));
  const auto bottom = static_cast<int>(std::floor(ink.y * kGlyphSize - kReach));
  Region region{0, 0, static_cast<int>(std::ceil(ink.MaxX() * kGlyphSize + kReach)) - left,
                static_cast<int>(std::ceil(ink.MaxY() * kGlyphSize + kReach)) - bottom};
  if (region.width > kPageSize || region.height > kPageSize - kBarHeight) return place;  // no sound font has that
  if (_pages.empty() || !Fit(_pages.back(), region)) {
    AddPage();
    Fit(_pages.back(), region);
  }
  _pages.back().drawings.push_back({&face, glyph, region, {static_cast<float>(-left), static_cast<float>(-bottom)}});
  const auto scaled = [](int x, int y, int width, int height, float factor) {
    return Rect{static_cast<float>(x) * factor, static_cast<float>(y) * factor, static_cast<float>(width) * factor,
                static_cast<float>(height) * factor};
  };
  place.page = PageCount() - 1;
  place.texture = scaled(region.x, region.y, region.width, region.height, kPixel);
  place.box = scaled(left, bottom, region.width, region.height, 1 / kGlyphSize);
  return place;
}

bool GlyphAtlas::Fit(Page& page, Region& region) {
  // The lowest shelf that is high enough, unless much of it would be wasted.
  Shelf* best = nullptr;
  for (Shelf& shelf : page.shelves) {
    if (shelf.height < region.height || shelf.end + region.width > kPageSize) continue;
    if (best == nullptr || shelf.height < best->height) best = &shelf;
  }
  // A height of 53 becomes 56. A shelf of 64 is then still taken, but for one of 72 a new shelf is
  // opened, unless the page has no room left for it.
  const int height = (region.height + kShelfStep - 1) / kShelfStep * kShelfStep;
  if ((best == nullptr || best->height > height + kShelfStep) && page.top + height <= kPageSize) {
    best = &page.shelves.emplace_back(Shelf{page.top, height, 0});
    page.top += height;
  }
  if (best == nullptr) return false;
  region.x = best->end;
  region.y = best->y;
  best->end += region.width;
  return true;
}

void GlyphAtlas::AddPage() {
  Page& page = _pages.emplace_back();
  page.pixels.resize(size_t{kPageSize} * kPageSize);
  for (int y = 0; y < kBarHeight; ++y) {
    const float fromMiddle = std::abs(static_cast<float>(y) + 0.5f - kBarHeight / 2.0f);
    // Half the bar's thickness is 1.6 pixels. Row 11 is 0.5 from the middle, so its distance is
    // 1.1 and its value 0.555 * 255, rounded to 142.
    const float distance = kBarThickness * kGlyphSize / 2 - fromMiddle;
    const float value = std::clamp(0.5f + distance / (2 * kReach), 0.0f, 1.0f) * 255;
    std::fill_n(&page.pixels[static_cast<size_t>(y) * kPageSize], kBarWidth, static_cast<uint8_t>(value + 0.5f));
  }
  page.shelves.push_back({0, kBarHeight, kBarWidth});
  page.top = kBarHeight;
  page.changed = {0, 0, kBarWidth, kBarHeight};
}

GlyphAtlas::Place GlyphAtlas::Bar(int page) {
  if (_pages.empty()) AddPage();
  // The texture has no width and lies in the middle of the bar's equal columns, so linear
  // filtering mixes in no neighbour however far the quad is stretched.
  return {std::max(page, 0),
          {kBarWidth / 2 * kPixel, 0, 0, kBarHeight * kPixel},
          {0, -kBarHeight / kGlyphSize / 2, 0, kBarHeight / kGlyphSize}};
}

GlyphAtlas::Region GlyphAtlas::TakeChanges(int index) {
  Page& page = _pages[static_cast<size_t>(index)];
  if (!page.drawings.empty()) Draw(page);
  return std::exchange(page.changed, {});
}

void GlyphAtlas::Draw(Page& page) {
  // A first page of Chinese brings hundreds of glyphs at once, so that workers help. One that comes late finds nothing
  // left to do.
  struct Batch {
    std::vector<Drawing> drawings;
    uint8_t* pixels;
    std::atomic<size_t> next{0}, done{0};
  };
  auto batch = std::make_shared<Batch>();
  // The swap also empties the page's queue, so that no glyph is drawn twice.
  batch->drawings.swap(page.drawings);
  batch->pixels = page.pixels.data();
  const auto work = [batch] {
    const size_t count = batch->drawings.size();
    // The shared counter gives each index to one thread, and regions don't overlap, so the pixels
    // need no lock.
    for (size_t i; (i = batch->next++) < count;) {
      const auto& [face, glyph, region, origin] = batch->drawings[i];
      const size_t corner = static_cast<size_t>(region.y) * kPageSize + static_cast<size_t>(region.x);
      const DistanceField field{batch->pixels + corner, region.width, region.height, kPageSize, kReach};
      field.Draw(face->Handle(), glyph, origin, face->Unit() * kGlyphSize);
      if (++batch->done == count) batch->done.notify_one();
    }
  };
  const size_t count = batch->drawings.size();
  // 20 glyphs get 2 helpers at most and fewer than 8 get none; this thread works too, so the batch
  // is finished even without any.
  const size_t helpers = std::min<size_t>(count / kGlyphsPerWorker, std::thread::hardware_concurrency());
  for (size_t i = 0; i < helpers; ++i) App::Current().Workers().Run(work);
  work();
  for (size_t done; (done = batch->done) < count;) batch->done.wait(done);
  for (const Drawing& drawing : batch->drawings) page.changed.Include(drawing.region);
}

void GlyphAtlas::ForgetTaken(int page) { _pages[static_cast<size_t>(page)].changed = {0, 0, kPageSize, kPageSize}; }

}  // namespace engine
