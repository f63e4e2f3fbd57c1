#pragma once

#include "core/values/OrderedMap.h"
#include "engine/content/DataAsset.h"

namespace vantor {

class AnalyticsService;

// The partner's tokens for one event: one for each place where the game is sold. Without one for this build it is never
// sent.
struct ConversionKeys {
  static void Describe(engine::TypeBuilder& type);
  const std::string& GetKey() const { return AndroidKey; }

  std::string iOSKey, AndroidKey, ChinaKey;

 protected:
  void Send(AnalyticsService& analytics, const std::string& name) const;
};

// Sent when a counter reaches its threshold.
struct ThresholdConversionEvent : ConversionKeys {
  static void Describe(engine::TypeBuilder& type);
  // Without a name of its own it is called by its counter: "RV seen_5".
  void Trigger(AnalyticsService& analytics, std::string_view context) const;

  std::string EventName;
  int Threshold = 0;
};
using Thresholds = std::vector<ThresholdConversionEvent>;

struct CustomConversionEvent : ConversionKeys {
  static void Describe(engine::TypeBuilder& type);
  void Trigger(AnalyticsService& analytics) const { Send(analytics, Name); }

  std::string Name;
};

// A counter of the game's own.
struct CustomThresholdConversionEvents {
  static void Describe(engine::TypeBuilder& type);

  std::string _context;  // its name
  Thresholds _events;
};

// The settings asset "ZelkorServices/Analytics/ConversionEvents": which milestones the attribution partner hears of.
class ConversionEventsConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  static engine::Ptr<ConversionEventsConfig> Instance();
  const Thresholds* FindCustomThresholds(std::string_view context) const;  // the last ones of this name; none without

  Thresholds LevelsReached;
  Thresholds DaysReached;  // since the game was installed
  Thresholds MinutesReached;
  Thresholds RewardedVideosSeen, InterstitialsSeen;
  std::vector<CustomConversionEvent> CustomEvents;
  std::vector<CustomThresholdConversionEvents> CustomThresholdEvents;
};

}  // namespace vantor
