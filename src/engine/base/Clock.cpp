/*
 * Reads the machine's time for the game, or plays a clock that moves on demand. The stepped clock
 * derives both of its times from one count of ticks, guarded by a lock because other threads sleep
 * on it until Advance takes the count far enough.
 */
#include "engine/base/Clock.h"

#include <algorithm>
#include <cmath>
#include <ctime>

namespace engine {

namespace {

// Runs on while the machine sleeps, unlike the steady clock.
double SecondsSinceBoot() {
  std::timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

}  // namespace

Ticks Clock::Until(std::chrono::local_days day) const {
  const UtcTime now = UtcNow();
  const auto midnight = [&](UtcTime zoneOf) { return UtcTime(LocalTime(day).time_since_epoch() - UtcOffset(zoneOf)); };
  // The offset of now may not hold at that midnight, so the first guess only serves to look up the
  // offset there. With one hour now and two by then, 23:00 UTC becomes 22:00.
  const UtcTime begin = midnight(midnight(now));
  // If clocks go from UTC-4 to UTC-3 at midnight, the guesses swing between 03:00 and 04:00 UTC;
  // the day begins at 04:00.
  return std::max(begin, midnight(begin)) - now;  // the later where the clocks skip midnight: the day begins at one
}

SystemClock::SystemClock() : _start(SecondsSinceBoot()) {}

double SystemClock::RealTime() const { return SecondsSinceBoot() - _start; }

UtcTime SystemClock::UtcNow() const { return std::chrono::time_point_cast<Ticks>(std::chrono::system_clock::now()); }

std::chrono::seconds SystemClock::UtcOffset(UtcTime at) const {
  // Rounds down also before 1970: half a second before it belongs to second -1.
  const std::time_t time = std::chrono::floor<std::chrono::seconds>(at).time_since_epoch().count();
  tzset();  // else the zone stays that of the first call
  std::tm local{};
  localtime_r(&time, &local);
  return std::chrono::seconds(local.tm_gmtoff);
}

bool SystemClock::SleepThread(double seconds, std::stop_token stop) {
  std::mutex mutex;
  std::condition_variable_any never;
  std::unique_lock lock(mutex);
  // The condition never holds, so a chance wake doesn't end the sleep; only the time or a stop
  // does.
  never.wait_for(lock, stop, std::chrono::duration<double>(seconds), [] { return false; });
  return !stop.stop_requested();
}

SteppedClock::SteppedClock(UtcTime start, std::chrono::seconds utcOffset) : _start(start), _offset(utcOffset) {}

double SteppedClock::RealTime() const {
  std::lock_guard lock(_mutex);
  return static_cast<double>(_elapsed) / 1e7;
}

UtcTime SteppedClock::UtcNow() const {
  std::lock_guard lock(_mutex);
  return _start + Ticks(_elapsed);
}

bool SteppedClock::SleepThread(double seconds, std::stop_token stop) {
  std::unique_lock lock(_mutex);
  const int64_t end = _elapsed + std::llround(seconds * 1e7);
  // Answers whether the time was reached, so a stop that comes after that still gives true.
  return _moved.wait(lock, stop, [&] { return _elapsed >= end; });
}

void SteppedClock::Advance(double seconds) {
  {
    std::lock_guard lock(_mutex);
    _elapsed += std::llround(seconds * 1e7);
  }
  _moved.notify_all();
}

void SteppedClock::SetUtcNow(UtcTime now) {
  std::lock_guard lock(_mutex);
  // Moves the start and leaves the elapsed ticks alone, so RealTime and sleeping threads don't
  // notice the change.
  _start = now - Ticks(_elapsed);
}

}  // namespace engine
