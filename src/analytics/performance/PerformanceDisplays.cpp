/*
 * Writes the latest CPU and memory samples into on-screen labels. A display waits until the
 * GamePerformanceTracker service is there and subscribes to the event that its subclass picks.
 * From then on each update goes through UpdateVisual to Show, which sets text and colour together.
 */
#include "analytics/performance/PerformanceDisplays.h"

#include "analytics/performance/GamePerformanceTracker.h"
#include "analytics/performance/SystemPerformance.h"
#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"

namespace vantor {

engine::Task<> APerformanceDisplay::Listen() {
  co_await ServicesManager::Instance().WaitForService<GamePerformanceTracker>();
  // The lookup is checked even after the wait; without a tracker the display just stays
  // unsubscribed.
  if (const auto tracker = TryGetService<GamePerformanceTracker>()) _subscription = Subscribe(*tracker);
}

void APerformanceDisplay::Show(std::string text, CPUUsageRange judgement) {
  // Green, yellow and red, indexed by the number of the range, so the order must follow the enum.
  constexpr engine::Color kColors[] = {{0, 1, 0}, {1, 0.92156863f, 0.015686275f}, {1, 0, 0}};
  const auto label = Get<engine::Label>();
  label->SetText(std::move(text));
  label->SetColor(kColors[static_cast<int>(judgement)]);
}

void CPUDisplay::Describe(engine::TypeBuilder& type) {
  type.Class<CPUDisplay>("Zelkor.GamePerformanceTracker.CPUDisplay").Base<engine::Component>();
}
engine::Subscription CPUDisplay::Subscribe(GamePerformanceTracker& tracker) {
  return tracker.OnCpuUsageUpdated.Subscribe(this, &CPUDisplay::UpdateVisual);
}
void CPUDisplay::UpdateVisual(const CPUUsage& usage) {
  Show(engine::Format("CPU : {0:0.00} %", usage.Percent()), usage.UsageRange());
}

void RAMDisplay::Describe(engine::TypeBuilder& type) {
  type.Class<RAMDisplay>("Zelkor.GamePerformanceTracker.RAMDisplay").Base<engine::Component>();
}
engine::Subscription RAMDisplay::Subscribe(GamePerformanceTracker& tracker) {
  return tracker.OnRamUsageUpdated.Subscribe(this, &RAMDisplay::UpdateVisual);
}
void RAMDisplay::UpdateVisual(float megabytes) {
  // Memory is shown but not judged: the fixed LOW keeps the text in the first colour.
  Show(engine::Format("RAM : {0:0.00} MB / {1:0.00} MB", megabytes, SystemPerformance::TotalRam()), CPUUsageRange::LOW);
}

}  // namespace vantor
