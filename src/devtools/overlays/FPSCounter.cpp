/*
 * Counts frames over short spans of real time and writes the rate to a label, coloured by how good
 * it is. A routine started in OnEnable does the counting, while OnFrame keeps the processor time
 * of the latest frame for the optional second part of the text.
 */
#include "devtools/overlays/FPSCounter.h"

#include <cmath>

#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/WorkedTime.h"
#include "engine/interface/Label.h"
#include "engine/picture/Rendering.h"
#include "engine/types/Describe.h"

namespace vantor {

void FPSCounter::Describe(engine::TypeBuilder& type) {
  type.Class<FPSCounter>("Zelkor.InGame.Editor.Utility.FPSCounter")
      .Base<Component>()
      .Field("frequency", &FPSCounter::frequency)
      .Field("text", &FPSCounter::text);
}

engine::Color FPSCounter::GetTextColor(int fps) {
  if (fps >= 50) return {0, 1, 0, 1};
  if (fps >= 30) return {1, 0.92156863f, 0.015686275f, 1};
  return {1, 0, 0, 1};
}

void FPSCounter::OnEnable() { StartRoutine(&FPSCounter::Count).Forget(); }

void FPSCounter::OnFrame() {
  const double now = engine::WorkedMilliseconds();
  // Stores the new total and subtracts the old one in one step. The first result covers all work
  // up to then, as the total starts at 0.
  _cpuFrameTime = now - std::exchange(_processorTime, now);
}

engine::Task<> FPSCounter::Count() {
  const engine::Clock& clock = engine::App::Current().Clock();
  while (true) {
    const int firstFrame = engine::Time().frame;
    const double begin = clock.RealTime();
    co_await engine::RealSeconds(frequency);
    // The wait can last longer than asked, so the rate uses the time that really passed: 27 frames
    // in 0.54 seconds give 50.
    const double seconds = clock.RealTime() - begin;
    // Halves go to the even number.
    if (seconds > 0) Show(static_cast<int>(std::nearbyint((engine::Time().frame - firstFrame) / seconds)));
  }
}

// Some drivers can't tell what the graphics card does.
std::string FPSCounter::FrameTiming() const {
  const auto drawing = engine::Rendering::Current().DrawingMilliseconds();
  return engine::Format(" GPU: {0} CPU: {1:F2}", drawing ? engine::Format("{0:F2}", *drawing) : "-", _cpuFrameTime);
}

void FPSCounter::Show(int fps) {
  text->SetText(showFrameTiming ? std::to_string(fps) + FrameTiming() : std::to_string(fps));
  text->SetColor(GetTextColor(fps));
}

}  // namespace vantor
