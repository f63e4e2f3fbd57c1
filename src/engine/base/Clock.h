#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <stop_token>

namespace engine {

// Points in time are counted in ticks of 100 ns since 1970-01-01 UTC.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
using UtcTime = std::chrono::sys_time<Ticks>;
using LocalTime = std::chrono::local_time<Ticks>;

// The one source of time. Every timed wait of the program follows it, those of other threads included, so that tests
// can replace it. It runs on while the application is out of focus.
class Clock {
 public:
  virtual ~Clock() = default;
  // Seconds since start; live, also within a frame. Goes on while the machine sleeps.
  virtual double RealTime() const = 0;
  virtual UtcTime UtcNow() const = 0;
  // Local time minus UTC at that moment.
  virtual std::chrono::seconds UtcOffset(UtcTime at) const = 0;
  // Called when a frame begins, with the fixed step of the launcher or 0.
  virtual void BeginFrame(double step) {}
  // Blocks a thread other than the main one. False when `stop` ended the wait.
  virtual bool SleepThread(double seconds, std::stop_token stop) = 0;

  LocalTime LocalNow() const {
    const UtcTime now = UtcNow();
    return LocalTime(now.time_since_epoch() + UtcOffset(now));
  }
  std::chrono::local_days Today() const { return std::chrono::floor<std::chrono::days>(LocalNow()); }
  // Real time until that day begins, also when the clocks are changed before. Negative for one that has begun.
  Ticks Until(std::chrono::local_days day) const;
};

class SystemClock : public Clock {
 public:
  SystemClock();
  double RealTime() const override;
  UtcTime UtcNow() const override;
  std::chrono::seconds UtcOffset(UtcTime at) const override;
  bool SleepThread(double seconds, std::stop_token stop) override;

 private:
  double _start;
};

// Moves only when told: by the fixed step of each frame, or by Advance.
class SteppedClock : public Clock {
 public:
  explicit SteppedClock(UtcTime start = UtcTime(std::chrono::seconds(1'750'000'000)),
                        std::chrono::seconds utcOffset = {});
  double RealTime() const override;
  UtcTime UtcNow() const override;
  std::chrono::seconds UtcOffset(UtcTime at) const override { return _offset; }
  void BeginFrame(double step) override { Advance(step); }
  bool SleepThread(double seconds, std::stop_token stop) override;

  void Advance(double seconds);
  void SetUtcNow(UtcTime now);
  void SetUtcOffset(std::chrono::seconds offset) { _offset = offset; }

 private:
  mutable std::mutex _mutex;
  std::condition_variable_any _moved;
  int64_t _elapsed = 0;  // ticks, so that many small steps add up exactly
  UtcTime _start;
  std::chrono::seconds _offset;
};

}  // namespace engine
