/*
 * Turns comparator records read from documents into typed comparators and dates, and answers
 * whether a quantity, a text or an elapsed time satisfies them. The hooks named in AfterRead fill
 * the protected and private fields from the texts, and the validity methods read those fields, not
 * the texts. Numbers and times all end in one integer comparison, while texts have rules of their
 * own. Answers about time also carry the moment at which they may change, so that they can be
 * asked for again then.
 */
#include "inventory/requirements/ComparatorRequirementDto.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"
#include "framework/time/ADateService.h"
#include "framework/time/IsoDate.h"

namespace vantor {

using engine::LocalTime;
using std::chrono::milliseconds;

namespace {

// Indexed by the number of the Comparator, so the order here must stay that of the enum: ">=" is
// at 2, as is GREATER_THAN_OR_EQUAL. The empty text at 0 makes a record without a comparator a
// known case, NONE, which isn't logged.
constexpr std::string_view kComparatorTexts[] = {"", ">", ">=", "<", "<=", "=", "!=", "contains", "does_not_contain"};

// Of numbers; other comparators are false.
bool Compare(int64_t left, Comparator comparator, int64_t right) {
  switch (comparator) {
    case Comparator::GREATER_THAN:
      return left > right;
    case Comparator::GREATER_THAN_OR_EQUAL:
      return left >= right;
    case Comparator::LESS_THAN:
      return left < right;
    case Comparator::LESS_THAN_OR_EQUAL:
      return left <= right;
    case Comparator::EQUAL:
      return left == right;
    case Comparator::NOT_EQUAL:
      return left != right;
    default:
      return false;
  }
}

// Relies on the order of the enum: what lies between NONE and CONTAINS compares numbers. A new
// comparator has to be placed on the proper side of CONTAINS.
bool IsForNumbers(Comparator comparator) { return comparator != Comparator::NONE && comparator < Comparator::CONTAINS; }

}  // namespace

// --- comparators ---

void ComparatorRequirementDto::Describe(engine::TypeBuilder& type) {
  // Documents fill only the text, so without the hook the typed comparator would stay NONE.
  type.Class<ComparatorRequirementDto>("Zelkor.Requirements.ComparatorRequirementDto")
      .Base<RequirementDto>()
      .Field("key", &ComparatorRequirementDto::key)
      .Field("comparator", &ComparatorRequirementDto::comparator)
      .AfterRead(&ComparatorRequirementDto::ParseComparator);
}

// Built in code, a record skips the hook, so the text is derived from the enum to keep the two in
// agreement. The enum is written with its namespace because the method of the same name hides it
// inside the class.
ComparatorRequirementDto::ComparatorRequirementDto(std::string requirementId, std::string requirementType,
                                                   std::string redirectionId, std::string key,
                                                   vantor::Comparator comparator)
    : RequirementDto(std::move(requirementId), std::move(requirementType), std::move(redirectionId)),
      key(std::move(key)),
      comparator(kComparatorTexts[static_cast<size_t>(comparator)]),
      _comparator(comparator) {}

// The position in the table is the value of the enum: "does_not_contain" is found at 8, which is
// DOES_NOT_CONTAIN. An unknown text becomes NONE, and only that is logged.
void ComparatorRequirementDto::ParseComparator() {
  const auto* found = std::ranges::find(kComparatorTexts, comparator);
  const bool isKnown = found != std::end(kComparatorTexts);
  _comparator = isKnown ? static_cast<vantor::Comparator>(found - kComparatorTexts) : vantor::Comparator::NONE;
  if (!isKnown) ZelLog::Error("Failed to parse comparator: " + comparator);
}

RequirementValidity ComparatorRequirementDto::ComparatorRefusal() const {
  if (_comparator == vantor::Comparator::NONE) return Refusal("none_comparator_in_" + requirementId);
  return Refusal(engine::Format("unknown_comparator_{0}_in_{1}", engine::EnumText(_comparator), requirementId));
}

void IntComparatorRequirementDto::Describe(engine::TypeBuilder& type) {
  type.Class<IntComparatorRequirementDto>("Zelkor.Requirements.IntComparatorRequirementDto")
      .Base<ComparatorRequirementDto>()
      .Field("value", &IntComparatorRequirementDto::value);
}

// The quantity stands on the left: with ">=" and a value of 3, a quantity of 3 passes and 2
// doesn't. NONE and the comparators for texts give false.
bool IntComparatorRequirementDto::IsValid(int quantity) const { return Compare(quantity, _comparator, value); }

void StringComparatorRequirementDto::Describe(engine::TypeBuilder& type) {
  type.Class<StringComparatorRequirementDto>("Zelkor.Requirements.StringComparatorRequirementDto")
      .Base<ComparatorRequirementDto>()
      .Field("value", &StringComparatorRequirementDto::value);
}

bool StringComparatorRequirementDto::IsValid(std::optional<std::string_view> otherValue) const {
  // A missing text contains nothing, so it passes NOT_EQUAL and DOES_NOT_CONTAIN and fails the
  // other comparators.
  const bool contains = otherValue && otherValue->find(value) != std::string_view::npos;
  switch (_comparator) {
    case vantor::Comparator::EQUAL:
    case vantor::Comparator::CONTAINS:
      return contains;
    case vantor::Comparator::NOT_EQUAL:
    case vantor::Comparator::DOES_NOT_CONTAIN:
      return !contains;
    case vantor::Comparator::GREATER_THAN:
    case vantor::Comparator::GREATER_THAN_OR_EQUAL:
      // Texts are ordered character by character, not as numbers: "10" comes before "9".
      return otherValue && *otherValue > value;
    case vantor::Comparator::LESS_THAN:
    case vantor::Comparator::LESS_THAN_OR_EQUAL:
      return otherValue && *otherValue < value;
    case vantor::Comparator::NONE:
      break;
  }
  ZelLog::Error("Unexpected comparator : " + comparator + " for requirement " + requirementId + " of type " +
                requirementType);
  return false;
}

// --- times ---

void PlaytimeDurationComparatorRequirementDto::Describe(engine::TypeBuilder& type) {
  type.Class<PlaytimeDurationComparatorRequirementDto>("Zelkor.Requirements.PlaytimeDurationComparatorRequirementDto")
      .Base<ComparatorRequirementDto>()
      .Field("duration", &PlaytimeDurationComparatorRequirementDto::duration);
}

RequirementValidity PlaytimeDurationComparatorRequirementDto::GetValidity(int64_t elapsedPlaytime, int64_t now) const {
  if (!IsForNumbers(_comparator)) return ComparatorRefusal();
  // Comparing 0 with what remains is the same as comparing the elapsed time with the duration.
  // With 60000 ms and 45000 played, 15000 remain: "<=" holds as 0 <= 15000, ">=" doesn't, and the
  // change is due 15000 ms from now.
  const int64_t remaining = duration.GetDurationInMs(now) - elapsedPlaytime;
  // When nothing remains, the next second of play time still makes a difference.
  const int64_t change = remaining > 0 ? now + remaining : remaining == 0 ? now + 1000 : -1;
  const bool isStrict = _comparator == vantor::Comparator::GREATER_THAN || _comparator == vantor::Comparator::LESS_THAN;
  return Answer(Compare(0, _comparator, remaining) || (isStrict && remaining == 0), change);
}

void CalendarDurationComparatorRequirementDto::Describe(engine::TypeBuilder& type) {
  using This = CalendarDurationComparatorRequirementDto;
  type.Class<This>("Zelkor.Requirements.CalendarDurationComparatorRequirementDto")
      .Base<ComparatorRequirementDto>()
      .Field("startDate", &This::startDate)
      .Field("endDate", &This::endDate)
      .Field("duration", &This::duration)
      .Field("cycle", &This::cycle)
      .Field("isUtc", &This::isUtc)
      .AfterRead(&This::ParseDates);
}

// Has to run after ParseComparator, which would otherwise overwrite the default set here. The
// default also replaces a comparator that couldn't be parsed, since that is NONE too.
void CalendarDurationComparatorRequirementDto::ParseDates() {
  if (_comparator == vantor::Comparator::NONE) _comparator = vantor::Comparator::LESS_THAN_OR_EQUAL;
  // Without a readable start date the record starts in 1970; without a readable end date it has no
  // end.
  _startDate = ParseDate("startDate", startDate).value_or(LocalTime());
  _endDate = ParseDate("endDate", endDate);
}

std::optional<LocalTime> CalendarDurationComparatorRequirementDto::ParseDate(const char* name,
                                                                             const std::string& text) const {
  if (text.empty()) return std::nullopt;
  const auto date = ParseIsoDate(text, isUtc);
  if (!date) ZelLog::Error(std::string("Couldn't parse ") + name + ": " + text + " in " + requirementId);
  return date;
}

// Local time uses the offset in force at the given date, not today's, so dates on either side of a
// clock change each get their own. With an offset of one hour, 12:00 UTC becomes 13:00.
LocalTime CalendarDurationComparatorRequirementDto::OnItsClock(engine::UtcTime date) const {
  const auto offset = isUtc ? std::chrono::seconds(0) : engine::App::Current().Clock().UtcOffset(date);
  return LocalTime(date.time_since_epoch() + offset);
}

RequirementValidity CalendarDurationComparatorRequirementDto::GetValidity(LocalTime firstCycleStart,
                                                                          ADateService& dates) const {
  // Cut to whole milliseconds, the unit of all the arithmetic below.
  const LocalTime now =
      std::chrono::floor<milliseconds>(isUtc ? LocalTime(dates.UtcNow().time_since_epoch()) : dates.Now());
  // Changes are worked out on the record's clock but reported as UTC timestamps. A UTC record's
  // time already is one; a local time must be converted first.
  const auto answer = [&](bool isValid, LocalTime change) {
    return Answer(isValid, isUtc ? ADateService::GetTimestampMillisecondsForDate(change)
                                 : ADateService::GetTimestampMillisecondsForDateUtc(dates.GetUtcDateAt(change)));
  };
  // The dates go before the comparator, so outside them even a comparator that isn't for numbers
  // gets a plain false. The end date itself still counts, and after it no change is announced;
  // before the start, the change is the start.
  if (_endDate && now > *_endDate) return Answer(false);
  if (now < _startDate) return answer(false, _startDate);
  if (!IsForNumbers(_comparator)) return ComparatorRefusal();

  // Without a cycle, all the time since this start is one single stretch.
  LocalTime cycleStart = firstCycleStart;
  std::optional<LocalTime> change;
  if (cycle.Unit() != DateUnit::NONE && cycle.Quantity() > 0) {
    // Months and years count by their numbers: one that begins later than on its first day may still be to come.
    const int current = cycle.GetLastCycleStartDate(now, firstCycleStart) > now ? -1 : 0;
    // The change is first set to the start of the next cycle. If the start reported for now is 15
    // March and now is 10 March, the cycle before it is the running one, and 15 March is the next.
    cycleStart = cycle.GetLastCycleStartDate(now, firstCycleStart, current);
    change = cycle.GetLastCycleStartDate(now, firstCycleStart, current + 1);
  }
  const int64_t start = ADateService::GetTimestampMillisecondsForDate(cycleStart);
  const int64_t elapsed = ADateService::GetTimestampMillisecondsForDate(now) - start;
  // The duration is measured from the start of the cycle. For 2 days of 24 hours, 12 hours in,
  // 172800000 - 43200000 = 129600000 ms remain, so the change is due in 36 hours.
  const int64_t remaining = duration.GetDurationInMs(start) - elapsed;
  // At the very end of the duration, and of the whole, the answer changes with the next moment.
  const LocalTime soon = now + milliseconds(1);
  // While the duration runs, its end replaces the next cycle's start as the change. Once it is
  // over, the next cycle's start stays.
  if (remaining >= 0) change = std::max(now + milliseconds(remaining), soon);
  if (_endDate && (!change || *_endDate < *change)) change = std::max(*_endDate, soon);

  // Unlike with play time, the strict comparators stay strict: when exactly 0 remains, "<=" holds
  // and "<" doesn't.
  const bool isValid = Compare(0, _comparator, remaining);
  return change ? answer(isValid, *change) : Answer(isValid);
}

}  // namespace vantor
