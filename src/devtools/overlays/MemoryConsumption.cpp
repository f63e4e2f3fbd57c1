/*
 * Shows two figures each frame: what the allocator has reserved for the heap, and how much of the
 * process is resident in memory. Only the second one sets the colour, by its place between the two
 * limits.
 */
#include "devtools/overlays/MemoryConsumption.h"

#include <malloc.h>
#include <unistd.h>

#include <cmath>
#include <fstream>

#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

int64_t ReservedBytes() {
  const struct mallinfo2 heap = mallinfo2();
  // The main heap area and the blocks mapped on their own are counted apart, so both are added.
  return static_cast<int64_t>(heap.arena + heap.hblkhd);
}

int64_t UsedBytes() {
  std::ifstream pages("/proc/self/statm");
  int64_t all = 0, resident = 0;
  // The first two numbers are the total and the resident size in pages. If the file can't be read,
  // the result is 0.
  pages >> all >> resident;
  return resident * sysconf(_SC_PAGESIZE);
}

}  // namespace

void MemoryConsumption::Describe(engine::TypeBuilder& type) {
  type.Class<MemoryConsumption>("Zelkor.InGame.Editor.Utility.MemoryConsumption")
      .Base<Component>()
      .Field("_text", &MemoryConsumption::_text)
      .Field("_minMemory", &MemoryConsumption::_minMemory)
      .Field("_maxMemory", &MemoryConsumption::_maxMemory)
      .Field("colorGradient", &MemoryConsumption::colorGradient);
}

std::string MemoryConsumption::ToSize(int64_t value, SizeUnits unit) {
  // The unit's position is the power of 1024: MB is 2, so 537133056 bytes give 512.25.
  const double size = static_cast<double>(value) / std::pow(1024, static_cast<int>(unit));
  return engine::Format("{0:0.00}", size) + engine::EnumText(unit);
}

engine::Color MemoryConsumption::ColorFor(int64_t usedBytes) const {
  const float used = static_cast<float>(usedBytes) / 1048576;
  const float range = _maxMemory - _minMemory;
  // With limits of 100 and 300, 250 megabytes give 0.75. Equal limits would divide by zero and
  // take the start of the gradient instead.
  return colorGradient.Evaluate(range != 0 ? engine::Clamp01((used - _minMemory) / range) : 0);
}

void MemoryConsumption::OnEnable() { _text->SetEnabled(true); }
void MemoryConsumption::OnDisable() { _text->SetEnabled(false); }

void MemoryConsumption::OnFrame() {
  const int64_t used = UsedBytes();
  _text->SetText("TotRM " + ToSize(ReservedBytes(), SizeUnits::MB) + "\nSysUM " + ToSize(used, SizeUnits::MB));
  _text->SetColor(ColorFor(used));
}

}  // namespace vantor
