/*
 * Reads core count and memory from the engine's device data, and asks a platform plug-in for the
 * current CPU and memory use. Both measurements go through Measure, which turns an engine::Error
 * into an empty result, so callers check the optional.
 */
#include "analytics/performance/SystemPerformance.h"

#include "backend/platform/Plugins.h"
#include "engine/base/NumberText.h"
#include "engine/system/Device.h"

namespace vantor {

namespace {

engine::Task<std::optional<float>> Measure(const char* method) {
  try {
    const PluginReply reply =
        co_await Plugins::Current().Ask("com.zelkor.performancechecker.PerformanceUsageBridge", method);
    // An error reply falls through to the same empty result as a caught exception.
    if (!reply.isError) co_return engine::ParseFloat(reply.text);
  } catch (const engine::Error&) {  // no plug-in, or none that answers
  }
  co_return std::nullopt;
}

}  // namespace

int SystemPerformance::CoreNumber() { return engine::Device::Current().cores; }
float SystemPerformance::TotalRam() { return static_cast<float>(engine::Device::Current().memory); }
engine::Task<std::optional<float>> SystemPerformance::GetCpuUsage() { return Measure("getCPUPercentage"); }
engine::Task<std::optional<float>> SystemPerformance::GetRamUsage() { return Measure("getConsumedRAM"); }

}  // namespace vantor
