#pragma once

#include "core/services/Service.h"
#include "engine/base/Clock.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// The device's local time, which can be sped up. Between two moments at which the application gains focus it follows
// the frames, so it stands still within one.
class TimeService : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  engine::LocalTime Now();
  // Since 1970 in local time.
  uint64_t TimestampMillis() { return Since1970<std::chrono::milliseconds>(); }
  int64_t TimestampSeconds() { return Since1970<std::chrono::seconds>(); }
  int64_t DaysFromEpoch() { return Since1970<std::chrono::days>(); }

  // 0:59, 1:1:1
  static std::string FormatTimeShort(int64_t seconds, std::string_view separator);
  // The two largest units: 1d 1h, 1h 0m, 0m 59s.
  static std::string FormatTime(int64_t seconds, std::string_view daysToken, std::string_view hoursToken,
                                std::string_view minutesToken, std::string_view secondsToken);
  // 31/1/1970
  static std::string FormatDateEurope(int64_t timestampSeconds);
  static std::string FormatDateEurope(engine::LocalTime dateTime);

  float timeScale = 1;

 private:
  template <class T>
  int64_t Since1970() {
    return std::chrono::duration_cast<T>(Now().time_since_epoch()).count();
  }
  void FocusChanged(bool focus);

  double _lastSeconds = 0;  // unscaled time of the application at _lastDate
  engine::LocalTime _lastDate;
};

}  // namespace vantor
