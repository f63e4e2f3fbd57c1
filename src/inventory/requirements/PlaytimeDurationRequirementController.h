#pragma once

#include "inventory/requirements/ARequirementController.h"
#include "inventory/requirements/ComparatorRequirementDto.h"

namespace vantor {

class GameTimerService;
class SessionTrackerService;

// Base of types that measure play time since something happened: in this run, or in all.
class APlaytimeDurationRequirementController : public ARequirementController<PlaytimeDurationComparatorRequirementDto> {
 public:
  void OnNewOccurence();  // it happened now
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const PlaytimeDurationComparatorRequirementDto& requirement) override;

 protected:
  // Under which the total play time is stored that the player had then; empty for none.
  virtual std::string LastOccurenceTotalPlaytimeCacheKey() const { return {}; }
  // In milliseconds; none for an unknown key.
  virtual std::optional<int64_t> TryGetTimeElapsedMs(const PlaytimeDurationComparatorRequirementDto& requirement);
  void OnDependenciesInitialized() override;

 private:
  engine::Ref<GameTimerService> _gameTimer;
  engine::Ref<SessionTrackerService> _sessionTracker;
  float _lastOccurencePlaytime = 0;  // of this run, in seconds
  int _lastOccurenceTotalPlaytime = 0;
};

class PlaytimeDurationRequirementController : public APlaytimeDurationRequirementController {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "playtime"; }
};

}  // namespace vantor
