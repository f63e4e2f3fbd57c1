/*
 * Passes conversion values to the plug-in and turns its text answer back into a number.
 * SetConversionValue hands out one shared task, and Ask does the work behind it: it tells
 * analytics of the try, awaits the plug-in and reads the reply.
 */
#include "analytics/partners/INativeAttribution.h"

#include <algorithm>

#include "backend/platform/Plugins.h"
#include "core/log/ZelLog.h"
#include "core/values/StringExtensions.h"
#include "engine/base/Format.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

namespace {

constexpr const char* kEmitter = "AttributionManager";

}  // namespace

engine::Task<int> iOSAttribution::SetConversionValue(int value, CoarseConversionValue coarse) {
  // A call during a pending request gets that request's task, and its own value isn't sent. A
  // value of 70 would go out as 63.
  if (!_request || _request.IsCompleted()) _request = Ask(std::clamp(value, 0, 63), coarse);
  return _request;
}

engine::Task<int> iOSAttribution::Ask(int value, CoarseConversionValue coarse) {
  const AnalyticsContext parameters = {{"conversion value", value},
                                       {"coarse conversion value", static_cast<int>(coarse)}};
  std::string answer;
  try {
    _analytics->SendEvent("conversion value try update", parameters);
    const std::string request = engine::Format("{0}|{1}|False", value, static_cast<int>(coarse));
    answer = (co_await Plugins::Current().Ask(kPlugin, "setConversionValue", request)).text;
  } catch (...) {
    ZelLog::Exception(kEmitter, std::current_exception());
    co_return -1;
  }
  // The two limits allow an answer without a separator: for "True" both positions become 4, so the
  // error is empty and substr doesn't throw.
  const size_t separator = std::min(answer.find('|'), answer.size());
  const std::string error = answer.substr(std::min(separator + 1, answer.size()));
  if (!error.empty()) {
    ZelLog::Error(kEmitter, "Conversion value error: " + error);
    AnalyticsContext failure = {{"error", error}};
    failure.Add(parameters);
    _analytics->SendEvent("conversion value update failed", failure);
  }
  co_return EqualsIgnoringCase(Trimmed(std::string_view(answer).substr(0, separator)), "true") ? value : -1;
}

}  // namespace vantor
