#pragma once

#include "inventory/requirements/ARequirementController.h"
#include "inventory/requirements/ComparatorRequirementDto.h"

namespace vantor {

class GamePlayCountersService;

// Base of types that count finished games since something happened. The keys are "won", "lost" and "total".
class AGameCounterRequirementController : public ARequirementController<IntComparatorRequirementDto> {
 public:
  void ResetCounter();  // it happened now
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const IntComparatorRequirementDto& requirement) override;
  void Dispose() override;

 protected:
  virtual std::string CounterId() const = 0;
  void OnDependenciesInitialized() override;

 private:
  engine::Ref<GamePlayCountersService> _counters;
};

// Whether the last game was "won" or "lost"; comparator and value don't matter.
class LastGameStatusRequirementController : public ARequirementController<IntComparatorRequirementDto> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "last_game_status"; }
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const IntComparatorRequirementDto& requirement) override;
  void Dispose() override;

 protected:
  void OnDependenciesInitialized() override;

 private:
  engine::Ref<GamePlayCountersService> _counters;
  engine::Subscription _statusChanged;
};

}  // namespace vantor
