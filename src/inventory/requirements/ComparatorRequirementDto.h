#pragma once

#include <optional>
#include <string_view>

#include "engine/base/Clock.h"
#include "framework/time/CalendarDuration.h"
#include "inventory/requirements/RequirementDto.h"

namespace vantor {

class ADateService;

ENGINE_ENUM(Comparator, NONE, GREATER_THAN, GREATER_THAN_OR_EQUAL, LESS_THAN, LESS_THAN_OR_EQUAL, EQUAL, NOT_EQUAL,
            CONTAINS, DOES_NOT_CONTAIN);

// Compares what the key stands for with something. In documents the comparator is one of > >= < <= = != contains
// does_not_contain.
struct ComparatorRequirementDto : RequirementDto {
  static void Describe(engine::TypeBuilder& type);
  ComparatorRequirementDto() = default;
  ComparatorRequirementDto(std::string requirementId, std::string requirementType, std::string redirectionId,
                           std::string key, vantor::Comparator comparator);
  vantor::Comparator Comparator() const { return _comparator; }

  std::string key;
  std::string comparator;  // as text

 protected:
  RequirementValidity ComparatorRefusal() const;  // for comparators that mean nothing here
  vantor::Comparator _comparator = vantor::Comparator::NONE;

 private:
  void ParseComparator();
};

struct IntComparatorRequirementDto : ComparatorRequirementDto {
  static void Describe(engine::TypeBuilder& type);
  IntComparatorRequirementDto() = default;
  IntComparatorRequirementDto(std::string requirementId, std::string requirementType, std::string redirectionId,
                              std::string key, vantor::Comparator comparator, int value)
      : ComparatorRequirementDto(std::move(requirementId), std::move(requirementType), std::move(redirectionId),
                                 std::move(key), comparator),
        value(value) {}
  bool IsValid(int quantity) const;
  RequirementValidity GetValidity(int quantity) const { return Answer(IsValid(quantity)); }

  int value = 0;
};

// Here "=" means that the text contains the value, and texts that are the same are neither >= nor <=.
struct StringComparatorRequirementDto : ComparatorRequirementDto {
  static void Describe(engine::TypeBuilder& type);
  StringComparatorRequirementDto() = default;
  StringComparatorRequirementDto(std::string requirementId, std::string requirementType, std::string redirectionId,
                                 std::string key, vantor::Comparator comparator, std::string value)
      : ComparatorRequirementDto(std::move(requirementId), std::move(requirementType), std::move(redirectionId),
                                 std::move(key), comparator),
        value(std::move(value)) {}
  bool IsValid(std::optional<std::string_view> otherValue) const;
  RequirementValidity GetValidity(std::optional<std::string_view> stringValue) const {
    return Answer(IsValid(stringValue));
  }

  std::string value;
};

// Play time counts in whole seconds; < and <= both mean at most the duration, > and >= at least.
struct PlaytimeDurationComparatorRequirementDto : ComparatorRequirementDto {
  static void Describe(engine::TypeBuilder& type);
  // Both in milliseconds, now since 1970.
  RequirementValidity GetValidity(int64_t elapsedPlaytime, int64_t now) const;

  CalendarDuration duration;
};

// Valid in the first part of each cycle, between two dates: "the first 2 days of each week in July". Dates are on the
// record's clock, UTC or local time, and so are the lengths of days, months and years.
struct CalendarDurationComparatorRequirementDto : ComparatorRequirementDto {
  static void Describe(engine::TypeBuilder& type);
  engine::LocalTime StartDate() const { return _startDate; }
  std::optional<engine::LocalTime> EndDate() const { return _endDate; }

  engine::LocalTime OnItsClock(engine::UtcTime date) const;
  RequirementValidity GetValidity(engine::LocalTime firstCycleStart, ADateService& dates) const;

  std::string startDate, endDate;  // ISO 8601: 2025-12-31, 2025-12-31T23:59:59, 2025-12-31T23:59:59+01:00
  CalendarDuration duration, cycle;
  bool isUtc = false;

 private:
  void ParseDates();
  std::optional<engine::LocalTime> ParseDate(const char* name, const std::string& text) const;

  engine::LocalTime _startDate;
  std::optional<engine::LocalTime> _endDate;
};

}  // namespace vantor
