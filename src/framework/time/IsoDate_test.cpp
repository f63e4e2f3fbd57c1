/*
 * Compares the moments read from many spellings of a date with the expected ones, on a device
 * whose clock is three hours ahead of UTC. Rows with an empty moment are texts that must be
 * refused.
 */
#include "framework/time/IsoDate.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"

namespace vantor {
namespace {

using namespace std::chrono;

TEST(IsoDateTest, ReadsWhatPeopleWriteAndNothingElse) {
  engine::TestApp test{0, std::make_unique<engine::SteppedClock>(sys_days(2030y / 1 / 1), hours(3))};
  // 18:30 UTC, which is 21:30 on the device; the rows with a zone reach the same moment from other
  // offsets, such as 20:30 at +02:00.
  const engine::UtcTime evening = sys_days(2030y / 1 / 5) + hours(18) + minutes(30);
  const struct {
    const char* text;
    std::optional<engine::UtcTime> moment;
  } cases[] = {
      {"2030-01-05", sys_days(2030y / 1 / 5) - hours(3)},
      {"2030-1-5", sys_days(2030y / 1 / 5) - hours(3)},
      {"2030-01-05T21:30", evening},
      {"2030-01-05 18:30:00.000Z", evening},
      {"2030-1-5 8:30Z", evening - hours(10)},
      {"2030-01-05T20:30:00+02:00", evening},
      {"2030-01-05T20:30:00 +0200", evening},
      {"2030-01-05T13:00-0530", evening},
      {"2030-01-05T20:30+02", evening},
      {"2030-01-05T18:30:00.25Z", evening + milliseconds(250)},
      {"", {}},
      {"30-01-05", {}},
      {"2030-02-30", {}},
      {"2030-01-05T24:30", {}},
      {"2030-01-05T20:30+", {}},
      {"2030-01-05T20:30+2", {}},
      {"2030-01-05T20:30+02:", {}},
      {"2030-01-05T20:30+020", {}},
      {"2030-01-05T20:30 o'clock", {}},
      {"2030-01-05T20:30 ", {}},
  };
  for (const auto& each : cases) EXPECT_EQ(ParseIsoMoment(each.text), each.moment) << each.text;
}

}  // namespace
}  // namespace vantor
