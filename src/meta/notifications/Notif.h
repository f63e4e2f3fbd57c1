#pragma once

#include "core/values/OrderedMap.h"
#include "engine/base/Clock.h"
#include "engine/base/Math.h"
#include "engine/types/Enum.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class ADateService;

ENGINE_ENUM(TIME_UNITS, Seconds, Minutes, Hours, Days, Months, Years, None);

// Parameters by their names. They are stored as {"m_keys": [...], "m_values": [...]}.
class NotificationContext : public OrderedMap<std::string, std::string> {
 public:
  static void Describe(engine::TypeBuilder& type);
  using OrderedMap::OrderedMap;

 private:
  void ToLists();
  void FromLists();

  std::vector<std::string> m_keys, m_values;
};

// What analytics is told besides when the player opens the notification.
struct NotificationMetadata {
  static void Describe(engine::TypeBuilder& type);
  NotificationContext context;
};

// A notification that shall bring the player back: so long after he left the game, or at a date of his local time.
struct Notif {
  Notif(int duration, TIME_UNITS timeUnit, std::string title, std::string message, std::string callbackData);
  Notif(engine::LocalTime date, std::string title, std::string message, std::string callbackData);

  const std::string& TitleOrDefault() const;  // that of the settings when it has none
  // How long it is from now on. A month has 30 days here, and a year 365.
  engine::Ticks GetTriggerDelay(ADateService& dates) const;
  // When it comes by the device's clock, in months and years of the calendar.
  engine::LocalTime GetTriggerDate() const;
  std::string ToString() const;

  bool fixedDate;
  engine::LocalTime date;
  int duration = 0;
  TIME_UNITS timeUnit = TIME_UNITS::None;
  std::string title, message;
  std::string callbackData;  // tells notifications apart: for the settings document, analytics, and who opens the game
  std::string smallIcon, largeIcon;  // names that the platform knows
  engine::Color color{0, 0, 0, 1};
  bool multiLine = false;  // can be unfolded
  std::optional<NotificationMetadata> metadata;
};

// 12/31/2026 23:59:59
std::string DateText(engine::LocalTime date);

}  // namespace vantor
