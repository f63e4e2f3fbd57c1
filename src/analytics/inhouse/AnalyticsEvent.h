#pragma once

#include "framework/analytics/AnalyticsContext.h"

namespace vantor {

class UserEvent;

// Something to publish: what is told, and the remarks by which the message queue sorts it.
struct AnalyticsRecord {
  ParametersList _parameters, _attributes;
};

// An event of any kind, with all that the makers want to know of its circumstances. They are those of the moment when
// it is made.
struct AnalyticsEvent : AnalyticsRecord {
  static void Describe(engine::TypeBuilder& type);
  AnalyticsEvent() = default;
  explicit AnalyticsEvent(const UserEvent& event);
};

// All that is known of the player.
struct AnalyticsUserProperties : AnalyticsRecord {
  AnalyticsUserProperties(ParametersList userProps, ParametersList userPropsAttributes);
};

// What events say of the player and his session until the services that know them have started. It stays the same as
// long as the program runs.
struct TemporaryIdentity {
  static const TemporaryIdentity& Current();
  TemporaryIdentity();

  std::string defaultUserId, temporarySessionId;
};

// As records have it.
std::string AnalyticsDateNow();

}  // namespace vantor
