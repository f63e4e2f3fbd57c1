/*
 * Runs the local date service in a test app with a stepped clock. It checks the dates added to an
 * analytics event, and that a new time zone of the device counts only once the focus has come
 * back.
 */
#include "backend/clock/LocalDateService.h"

#include <gtest/gtest.h>

#include "core/services/Testing.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {
namespace {

using namespace std::chrono_literals;

TEST(LocalDateServiceTest, TakesTheDevicesClockWithTheFocusAndTellsAnalytics) {
  const engine::UtcTime noon = std::chrono::sys_days(std::chrono::year(2026) / 1 / 1) + 12h;
  engine::TestApp test(0.5, std::make_unique<engine::SteppedClock>(noon, 2h));
  auto& device = static_cast<engine::SteppedClock&>(test.app.Clock());
  Serve<DataCacheLocal>(test);
  const auto analytics = Serve<AnalyticsService>(test);
  const auto clock = Serve<LocalDateService>(test);

  const auto event = engine::New<UserEvent>("test", 1.0f, AnalyticsContext());
  // Three seconds pass between the event and its normalizing, yet the dates expected below are
  // those of its creation: noon in UTC, and 14:00 with the offset of two hours.
  test.Seconds(3);
  analytics->NormalizeEvent(*event);
  std::string dates;
  for (const auto& [key, value] : event->Parameters()) {
    if (key.ends_with("date")) dates += key + " " + value + "\n";
  }
  EXPECT_EQ(dates, "date 2026-01-01T12:00:00.0000\nlocal_date 2026-01-01T14:00:00.0000\n");

  device.SetUtcOffset(3h);
  // To the service it is still 14:00:03, though the device's offset is three hours by now. After
  // the focus returns it is 15:00:03, with an hour less to go.
  EXPECT_EQ(clock->GetSecondsLeftToday(), 10 * 3600 - 3);
  test.app.SetFocus(false);
  test.app.SetFocus(true);
  EXPECT_EQ(clock->GetSecondsLeftToday(), 9 * 3600 - 3);
}

}  // namespace
}  // namespace vantor
