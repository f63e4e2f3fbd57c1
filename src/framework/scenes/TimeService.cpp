/*
 * Keeps a local date that moves on by unscaled frame time instead of reading the clock at each
 * call. FocusChanged takes a base from the clock, and Now adds the time passed since, multiplied
 * by timeScale. AsyncInit has to run before Now, since it sets the first base. The formatters are
 * static and use none of this state.
 */
#include "framework/scenes/TimeService.h"

#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"
#include "framework/time/TimeServiceHelper.h"

namespace vantor {

using engine::Format;

void TimeService::Describe(engine::TypeBuilder& type) {
  type.Class<TimeService>("Zelkor.Utils.TimeService").Base<IService>();
}

engine::Task<ServiceInitializationResponse> TimeService::AsyncInit() {
  FocusChanged(true);
  // Removing the handler first keeps a second start from adding it twice.
  ResetService();
  engine::App::Current().FocusChanged.Add(this, &TimeService::FocusChanged);
  co_return ServiceInitializationResponse::Success;
}

void TimeService::ResetService() { engine::App::Current().FocusChanged.Remove(this, &TimeService::FocusChanged); }

void TimeService::FocusChanged(bool focus) {
  if (!focus) return;
  // A lead gained through timeScale is lost here, so the date can go back.
  _lastSeconds = engine::Time().unscaledTime;
  _lastDate = engine::App::Current().Clock().LocalNow();
}

engine::LocalTime TimeService::Now() {
  const double seconds = engine::Time().unscaledTime;
  if (seconds > _lastSeconds) {
    // The current timeScale counts for the whole stretch since the last call: 3 seconds at 2 add
    // 6.
    const std::chrono::duration<double> passed((seconds - std::exchange(_lastSeconds, seconds)) * timeScale);
    _lastDate += std::chrono::round<engine::Ticks>(passed);
  }
  return _lastDate;
}

std::string TimeService::FormatTimeShort(int64_t seconds, std::string_view separator) {
  const int64_t hours = seconds / 3600, minutes = seconds % 3600 / 60;
  return hours > 0 ? Format("{0}{3}{1}{3}{2}", hours, minutes, seconds % 60, separator)
                   : Format("{0}{2}{1}", minutes, seconds % 60, separator);
}

std::string TimeService::FormatTime(int64_t seconds, std::string_view daysToken, std::string_view hoursToken,
                                    std::string_view minutesToken, std::string_view secondsToken) {
  // Qualified, since the member of the same name hides the free function.
  return vantor::FormatTime(seconds, {daysToken, hoursToken, minutesToken, secondsToken});
}

std::string TimeService::FormatDateEurope(int64_t timestampSeconds) {
  return FormatDateEurope(engine::LocalTime(std::chrono::seconds(timestampSeconds)));
}
std::string TimeService::FormatDateEurope(engine::LocalTime dateTime) {
  // Rounds down before 1970 too: second -1 falls on 31/12/1969.
  const std::chrono::year_month_day date(std::chrono::floor<std::chrono::days>(dateTime));
  return Format("{0}/{1}/{2}", unsigned(date.day()), unsigned(date.month()), int(date.year()));
}

}  // namespace vantor
