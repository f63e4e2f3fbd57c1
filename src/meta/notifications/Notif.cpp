/*
 * Works out when a notification is due and turns notifications and their contexts into text or
 * stored lists. The constructor used sets fixedDate, and the methods for delay, date and text
 * branch on it: either the given local date counts, or the duration with its unit. GetTriggerDelay
 * gives a span from now, GetTriggerDate a local date. A context is a map in memory, and it is
 * copied to two lists before writing and rebuilt from them after reading.
 */
#include "meta/notifications/Notif.h"

#include <algorithm>

#include "core/values/ObjectExtension.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"
#include "framework/time/ADateService.h"
#include "framework/time/CalendarDuration.h"
#include "meta/notifications/LocalNotificationsSettings.h"

namespace vantor {

using engine::LocalTime;
using engine::Ticks;
using std::chrono::seconds;

namespace {

// Nobody waits longer. It keeps dates within what clocks can count.
constexpr int kMostYears = 1000;

// Seconds and None both end in the default, so a duration without a unit counts as seconds.
seconds LengthOf(TIME_UNITS unit) {
  switch (unit) {
    case TIME_UNITS::Minutes:
      return std::chrono::minutes(1);
    case TIME_UNITS::Hours:
      return std::chrono::hours(1);
    case TIME_UNITS::Days:
      return std::chrono::days(1);
    case TIME_UNITS::Months:
      return std::chrono::days(30);
    case TIME_UNITS::Years:
      return std::chrono::days(365);
    default:
      return seconds(1);
  }
}

// The product is counted in 64 bits, so even the largest int of years doesn't overflow before the
// clamp. 2000 years become 365,000 days, the length of 1000.
seconds Delay(int duration, TIME_UNITS unit) {
  constexpr seconds kMost = std::chrono::days(365) * kMostYears;
  return std::clamp(duration * LengthOf(unit), -kMost, kMost);
}

}  // namespace

void NotificationContext::Describe(engine::TypeBuilder& type) {
  type.Class<NotificationContext>("Zelkor.LocalNotifications.NotificationContext")
      .Field("m_keys", &NotificationContext::m_keys)
      .Field("m_values", &NotificationContext::m_values)
      .BeforeWrite(&NotificationContext::ToLists)
      .AfterRead(&NotificationContext::FromLists);
}

// Both lists are emptied first, or a second write would store each pair twice.
void NotificationContext::ToLists() {
  m_keys.clear();
  m_values.clear();
  for (const auto& [key, value] : *this) {
    m_keys.push_back(key);
    m_values.push_back(value);
  }
}

// Lists of different lengths are read up to the end of the shorter one, and the later of two equal
// keys wins.
void NotificationContext::FromLists() {
  clear();
  for (size_t i = 0; i < std::min(m_keys.size(), m_values.size()); ++i) insert_or_assign(m_keys[i], m_values[i]);
}

void NotificationMetadata::Describe(engine::TypeBuilder& type) {
  type.Class<NotificationMetadata>("Zelkor.LocalNotifications.NotificationMetadata")
      .Field("context", &NotificationMetadata::context);
}

Notif::Notif(int duration, TIME_UNITS timeUnit, std::string title, std::string message, std::string callbackData)
    : fixedDate(false),
      duration(duration),
      timeUnit(timeUnit),
      title(std::move(title)),
      message(std::move(message)),
      callbackData(std::move(callbackData)) {}

Notif::Notif(LocalTime date, std::string title, std::string message, std::string callbackData)
    : fixedDate(true),
      date(date),
      title(std::move(title)),
      message(std::move(message)),
      callbackData(std::move(callbackData)) {}

// The reference points into this notification or into the settings, so it must not outlive the
// text there.
const std::string& Notif::TitleOrDefault() const {
  return title.empty() ? LocalNotificationsSettings::Instance()->notifTitle : title;
}

// A fixed date that has passed gives a negative delay.
Ticks Notif::GetTriggerDelay(ADateService& dates) const {
  return fixedDate ? dates.GetUtcDateAt(date) - dates.UtcNow() : Delay(duration, timeUnit);
}

LocalTime Notif::GetTriggerDate() const {
  if (fixedDate) return date;
  const engine::Clock& clock = engine::App::Current().Clock();
  // The length of calendar months and years depends on where they start, so the local date of now
  // goes into the calculation.
  if (timeUnit == TIME_UNITS::Months || timeUnit == TIME_UNITS::Years) {
    const bool isYears = timeUnit == TIME_UNITS::Years;
    const CalendarDuration calendar(std::min(duration, isYears ? kMostYears : 12 * kMostYears),
                                    isYears ? DateUnit::YEARS : DateUnit::MONTHS);
    const LocalTime now = clock.LocalNow();
    return now +
           std::chrono::milliseconds(calendar.GetDurationInMs(ADateService::GetTimestampMillisecondsForDate(now)));
  }
  // The offset is that of the target moment, not of now. At 12:00 UTC with an offset of one hour,
  // 24 hours ahead gives 14:00 if the offset is two hours by then.
  const engine::UtcTime then = clock.UtcNow() + Delay(duration, timeUnit);
  return LocalTime(then.time_since_epoch() + clock.UtcOffset(then));
}

std::string Notif::ToString() const {
  if (fixedDate) {
    return engine::Format("Date: {0}, Title: {1}, Message: {2}, CallbackData: {3}, Fixed Date: {4}", DateText(date),
                          title, message, callbackData, fixedDate);
  }
  return engine::Format("Duration: {0}, TimeUnit: {1}, Title: {2}, Message: {3}, CallbackData: {4}, Fixed Date: {5}",
                        duration, engine::EnumText(timeUnit), title, message, callbackData, fixedDate);
}

std::string DateText(LocalTime date) {
  // The local time is passed off as UTC, so that its digits are printed without being shifted.
  const std::string text = ToStringInvariantCulture(engine::UtcTime(date.time_since_epoch()));
  return text.substr(0, text.rfind(' '));  // without the zone
}

}  // namespace vantor
