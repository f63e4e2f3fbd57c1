#pragma once

#include <vector>

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

ENGINE_ENUM(FOCUS_STATE, UNKNOWN, ON, OFF);

// Measures play time: the real time since the application's start, without the time out of focus. All times are in
// seconds, and moments count from the start.
class GameTimerService : public engine::Shared, public IService {
 public:
  static void Describe(engine::TypeBuilder& type);

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  float GetRealtimeSinceReset() const;
  float GetPlaytimeSinceReset() const;
  float GetPlaytimeSinceStartup() const;
  float GetTimeOffFocusSinceReset() const;
  float GetTimeOffFocusSinceStartup() const;

  // As it was at that moment.
  float GetPlaytimeSinceReset(float timeSinceStartup) const;
  float GetPlaytimeSinceStartup(float timeSinceStartup) const;
  float GetCorrespondingTimeAtReset(float timeSinceStartup) const;  // 0 before the first reset
  float GetTimeOffFocusBetween(float timeAtReset, float timeSinceStartup) const;

  // Once for each change. That the application gets the focus at its start is none.
  engine::Event<void(bool hasFocus)> OnFocusChanged;

 private:
  struct OffFocusTimespan {
    float start;
    float end;  // infinite until the focus returns
  };
  void OnAppFocus(bool hasFocus);

  FOCUS_STATE _lastFocusState = FOCUS_STATE::UNKNOWN;
  std::vector<OffFocusTimespan> _offFocusTimespans;
  std::vector<float> _timesAtReset;
  engine::Subscription _appFocus;
};

}  // namespace vantor
