/*
 * Turns the milestones that a settings asset lists into calls to analytics. The Describe methods
 * tie the members to the names by which stored data refers to them. A caller takes the settings
 * from Instance, finds an event in one of the lists and calls Trigger, which settles the name and
 * leaves the rest to Send. Send has the last word: an event with an empty key goes nowhere.
 */
#include "analytics/game/ConversionEventsConfig.h"

#include <algorithm>
#include <ranges>

#include "core/services/ConfigGetter.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"

namespace vantor {

void ConversionKeys::Describe(engine::TypeBuilder& type) {
  type.Class<ConversionKeys>("Zelkor.ConversionEvents.ConversionKeys")
      .Field("iOSKey", &ConversionKeys::iOSKey)
      .Field("AndroidKey", &ConversionKeys::AndroidKey)
      .Field("ChinaKey", &ConversionKeys::ChinaKey);
}

void ConversionKeys::Send(AnalyticsService& analytics, const std::string& name) const {
  // An event may have a token for another platform alone, so an empty key is no error and nothing
  // is logged.
  if (GetKey().empty()) return;
  analytics.SendConversionEvent(GetKey(), name, {{"event_name", name}, {"adjust_event_token", GetKey()}});
}

void ThresholdConversionEvent::Describe(engine::TypeBuilder& type) {
  type.Class<ThresholdConversionEvent>("Zelkor.ConversionEvents.ThresholdConversionEvent")
      .Base<ConversionKeys>()
      .Field("EventName", &ThresholdConversionEvent::EventName)
      .Field("Threshold", &ThresholdConversionEvent::Threshold);
}

void ThresholdConversionEvent::Trigger(AnalyticsService& analytics, std::string_view context) const {
  // A name from the settings wins. Without one, context "hats" and threshold 2 give "hats_2", so a
  // changed context string also changes the names that are sent.
  Send(analytics, EventName.empty() ? engine::Format("{0}_{1}", context, Threshold) : EventName);
}

void CustomConversionEvent::Describe(engine::TypeBuilder& type) {
  type.Class<CustomConversionEvent>("Zelkor.ConversionEvents.CustomConversionEvent")
      .Base<ConversionKeys>()
      .Field("Name", &CustomConversionEvent::Name);
}

void CustomThresholdConversionEvents::Describe(engine::TypeBuilder& type) {
  type.Class<CustomThresholdConversionEvents>("Zelkor.ConversionEvents.CustomThresholdConversionEvents")
      .Field("_context", &CustomThresholdConversionEvents::_context)
      .Field("_events", &CustomThresholdConversionEvents::_events);
}

void ConversionEventsConfig::Describe(engine::TypeBuilder& type) {
  using T = ConversionEventsConfig;
  type.Class<T>("Zelkor.ConversionEvents.ConversionEventsConfig")
      .Base<DataAsset>()
      .Field("LevelsReached", &T::LevelsReached)
      .Field("DaysReached", &T::DaysReached)
      .Field("MinutesReached", &T::MinutesReached)
      .Field("RewardedVideosSeen", &T::RewardedVideosSeen)
      .Field("InterstitialsSeen", &T::InterstitialsSeen)
      .Field("CustomEvents", &T::CustomEvents)
      .Field("CustomThresholdEvents", &T::CustomThresholdEvents);
}

engine::Ptr<ConversionEventsConfig> ConversionEventsConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<ConversionEventsConfig>("ZelkorServices/Analytics",
                                                                         "ConversionEvents");
}

const Thresholds* ConversionEventsConfig::FindCustomThresholds(std::string_view context) const {
  // Searched from the back: of two entries called "hats" the later one counts, even if its list is
  // empty and the earlier one's isn't.
  const auto reversed = std::views::reverse(CustomThresholdEvents);
  const auto found = std::ranges::find(reversed, context, &CustomThresholdConversionEvents::_context);
  // The pointer leads into CustomThresholdEvents and holds only as long as that vector stays
  // unchanged.
  return found != reversed.end() ? &found->_events : nullptr;
}

}  // namespace vantor
