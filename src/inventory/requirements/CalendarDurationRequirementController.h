#pragma once

#include "inventory/requirements/ARequirementController.h"
#include "inventory/requirements/ComparatorRequirementDto.h"

namespace vantor {

class SessionTrackerService;

// Base of types that measure calendar time since something happened, such as the last advertisement.
class ACalendarDurationRequirementController : public ARequirementController<CalendarDurationComparatorRequirementDto> {
 public:
  void OnNewOccurence();  // it happened now
  using ARequirementController::GetValidity;
  RequirementValidity GetValidity(const CalendarDurationComparatorRequirementDto& requirement) override;

 protected:
  // Under which the time is stored; empty for none. When it has never happened, it was in 1970.
  virtual std::string LastOccurenceDateCacheKey() const { return {}; }
  virtual engine::LocalTime GetCycleStartDate(const CalendarDurationComparatorRequirementDto& requirement);
  void OnDependenciesInitialized() override;

 private:
  std::optional<engine::UtcTime> _lastOccurenceDate;
};

// Dates, and parts of cycles that begin with the start date.
class CalendarDurationRequirementController : public ACalendarDurationRequirementController {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "calendar"; }
};

class CalendarTimeSinceInstallRequirementController : public ACalendarDurationRequirementController {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "calendar_time_since_install"; }

 protected:
  engine::LocalTime GetCycleStartDate(const CalendarDurationComparatorRequirementDto& requirement) override;
  void OnDependenciesInitialized() override;

 private:
  engine::Ref<SessionTrackerService> _sessionTracker;
};

}  // namespace vantor
