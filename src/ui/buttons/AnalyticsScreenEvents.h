#pragma once

#include <string>

// On the event bus, for analytics.
namespace vantor {

// A screen has come that counts as a surrounding of its own when frames are measured.
struct AnalyticsPerformanceContextChangeEvent {
  std::string contextName;
};

// The player wants to see an ad for a reward. Missions count it, too.
struct RewardedButtonPressedAnalyticsEvent {
  std::string placement, source;
};

}  // namespace vantor
