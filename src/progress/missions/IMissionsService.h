#pragma once

#include <string>
#include <string_view>

namespace vantor {

// The service that counts what players do for the missions of the day.
class IMissionsService {
 public:
  virtual void AddProgress(std::string_view missionType, int amount, std::string_view parameter) = 0;

  // The time of the missions, for analytics: this week's Monday, today and tomorrow as "dd/MM/yyyy", and the hours
  // between the last two.
  virtual std::string GetWeekStartingDate() const = 0;
  virtual std::string GetStartingDate() const = 0;
  virtual std::string GetEndingDate() const = 0;
  virtual int GetDuration() const = 0;

 protected:
  ~IMissionsService() = default;
};

}  // namespace vantor
