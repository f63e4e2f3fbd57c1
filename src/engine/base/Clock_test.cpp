#include "engine/base/Clock.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace engine {
namespace {

using namespace std::chrono_literals;

// In the time zone of the environment.
class ZoneClock : public SteppedClock {
 public:
  std::chrono::seconds UtcOffset(UtcTime at) const override { return SystemClock().UtcOffset(at); }
};

TEST(ClockTest, ADayIsCountedDownToWhereverTheClocksAreChanged) {
  const char* const zone = std::getenv("TZ");
  const std::string before = zone != nullptr ? zone : "";
  for (const char* name : {
           "CET-1CEST,M3.5.0,M10.5.0/3", "EST5EDT,M3.2.0,M11.1.0",
           "CLT4CLST,M9.1.0/0,M4.1.0/0",  // from midnight to one, and from midnight back to eleven
           "CST5CDT,M3.2.0/0,M11.1.0/1",  // from midnight to one, and from one back to midnight
       }) {
    SCOPED_TRACE(name);
    setenv("TZ", name, 1);
    ZoneClock clock;
    for (UtcTime now = std::chrono::sys_days(std::chrono::year(2025) / 1 / 1); now < UtcTime(1'767'225'600s);
         now += 59min) {
      clock.SetUtcNow(now);
      const std::chrono::local_days today = clock.Today();
      const Ticks left = clock.Until(today + std::chrono::days(1));
      clock.SetUtcNow(now + left - Ticks(1));
      ASSERT_EQ(clock.Today(), today) << now.time_since_epoch();
      clock.SetUtcNow(now + left);
      ASSERT_EQ(clock.Today(), today + std::chrono::days(1)) << now.time_since_epoch();
    }
  }
  zone != nullptr ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
}

}  // namespace
}  // namespace engine
