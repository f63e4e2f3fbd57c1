#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Clock.h"
#include "engine/types/Enum.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

ENGINE_ENUM(DateUnit, NONE, MILLISECONDS, DAYS, WEEKS, MONTHS, YEARS);

// So many units of the calendar, as remote documents write it: {"unit": "weeks", "quantity": 2}. Hours, minutes and
// seconds are understood too, and count as milliseconds.
class CalendarDuration {
 public:
  static void Describe(engine::TypeBuilder& type);
  CalendarDuration() = default;
  CalendarDuration(int quantity, DateUnit unit) : unit(engine::EnumText(unit)), quantity(quantity) {}

  DateUnit Unit() const { return Read().unit; }
  int64_t Quantity() const { return Read().quantity; }

  // How long it is when it begins at this moment, in milliseconds. The moment is in milliseconds since 1970.
  int64_t GetDurationInMs(int64_t startTimestamp) const;

  // Cycles of this length follow one another from the start date on; without one from 1970, weeks from its first
  // Monday. Answers when the cycle began in which `now` lies, or the one so many cycles later. The dates are all of one
  // clock, local time or UTC.
  engine::LocalTime GetLastCycleStartDate(engine::LocalTime now, std::optional<engine::LocalTime> startDate = {},
                                          int offsetCycles = 0) const;

 private:
  struct Amount {
    DateUnit unit = DateUnit::NONE;
    int64_t quantity = 0;
    bool isKnown = true;
  };
  Amount Read() const;
  void TellUnknownUnit();

  std::string unit;
  int quantity = 0;
};

}  // namespace vantor
