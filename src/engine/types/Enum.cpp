/*
 * Turns the source text of an enum declaration into a table of names and values and converts
 * between the two. The constructor reads the text once and then builds a second list, sorted by
 * name, that points into the first. Lookups by value scan the entries in declared order, lookups
 * by name search the sorted list, and the conversions to and from text rest on these lookups.
 */
#include "engine/types/Enum.h"

#include <algorithm>
#include <cctype>
#include <charconv>

#include "engine/base/Utf8.h"

namespace engine {

namespace {

// Takes an optional sign, decimal or 0x digits and trailing u or l letters. Anything left over
// makes it fail, so 1ull gives 1 but 1x gives nothing.
std::optional<int64_t> Number(std::string_view text) {
  int base = 10;
  const bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);
  if (text.starts_with("0x")) {
    base = 16;
    text.remove_prefix(2);
  }
  while (!text.empty() && (text.back() == 'u' || text.back() == 'U' || text.back() == 'l' || text.back() == 'L')) {
    text.remove_suffix(1);
  }
  uint64_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, base);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  // Negating in unsigned arithmetic wraps without overflow: for -1 all 64 bits are set, which the
  // cast turns into -1.
  return static_cast<int64_t>(negative ? 0 - value : value);
}

// Less than 0, 0 or more, like the letters of a and b without their case.
int CompareIgnoringCase(std::string_view a, std::string_view b) {
  for (size_t i = 0; i < a.size() && i < b.size(); ++i) {
    const int difference =
        std::tolower(static_cast<unsigned char>(a[i])) - std::tolower(static_cast<unsigned char>(b[i]));
    if (difference != 0) return difference;
  }
  return a.size() < b.size() ? -1 : a.size() > b.size();
}

}  // namespace

// The source is the text between the braces of the declaration: names, some with "= value". A value is a number, a
// shift of numbers, or names declared before, joined by "|".
EnumInfo::EnumInfo(std::string_view name, std::string_view source) : _name(name) {
  const auto termValue = [this](std::string_view term) -> int64_t {
    term = Trimmed(term);
    // For 1ull << 40 the left side gives 1 and the right side 40.
    if (const size_t shift = term.find("<<"); shift != std::string_view::npos) {
      return Number(Trimmed(term.substr(0, shift))).value_or(1) << Number(Trimmed(term.substr(shift + 2))).value_or(0);
    }
    if (const auto number = Number(term)) return *number;
    // Finds only entries stored so far, so a name must be declared before it is used; an unknown
    // one counts as 0.
    const auto entry = std::ranges::find(_entries, term, &Entry::name);
    return entry != _entries.end() ? entry->value : 0;
  };
  int64_t next = 0;
  while (!Trimmed(source).empty()) {
    const size_t comma = std::min(source.find(','), source.size());
    std::string_view item = Trimmed(source.substr(0, comma));
    source.remove_prefix(std::min(comma + 1, source.size()));
    if (const size_t equals = item.find('='); equals != std::string_view::npos) {
      std::string_view value = item.substr(equals + 1);
      item = Trimmed(item.substr(0, equals));
      // The terms are combined into next, so the count carried over from the previous entry has to
      // go first.
      next = 0;
      while (!value.empty()) {
        const size_t bar = std::min(value.find('|'), value.size());
        next |= termValue(value.substr(0, bar));
        value.remove_prefix(std::min(bar + 1, value.size()));
      }
    }
    // An entry without a value gets the previous one plus 1: after SUN = 2 comes RAIN with 3.
    _entries.push_back({std::string(item), next++});
  }
  // Pointers are taken only now, because a growing _entries would move its elements. The stable
  // sort keeps names that differ only in case in declared order.
  for (const Entry& entry : _entries) _byName.push_back(&entry);
  std::ranges::stable_sort(_byName,
                           [](const Entry* a, const Entry* b) { return CompareIgnoringCase(a->name, b->name) < 0; });
}

// When several names share a value, the one declared first wins.
const EnumInfo::Entry* EnumInfo::Find(int64_t value) const noexcept {
  const auto entry = std::find_if(_entries.begin(), _entries.end(), [&](const Entry& e) { return e.value == value; });
  return entry != _entries.end() ? &*entry : nullptr;
}

// The binary search ignores case and ends at the first of the names that are equal that way; the
// loop then picks the one with the exact spelling, or simply the first when case doesn't matter.
const EnumInfo::Entry* EnumInfo::Find(std::string_view name, bool ignoreCase) const noexcept {
  auto at =
      std::ranges::partition_point(_byName, [&](const Entry* e) { return CompareIgnoringCase(e->name, name) < 0; });
  for (; at != _byName.end() && CompareIgnoringCase((*at)->name, name) == 0; ++at) {
    if (ignoreCase || (*at)->name == name) return *at;
  }
  return nullptr;
}

std::string EnumInfo::ToText(int64_t value) const {
  const Entry* entry = Find(value);
  return entry != nullptr ? entry->name : std::to_string(value);
}

std::optional<int64_t> EnumInfo::Parse(std::string_view text, bool ignoreCase) const {
  int64_t result = 0;
  // Runs at least once, so an empty text is looked up as an empty item and fails instead of giving
  // 0. One unknown item fails the whole list.
  do {
    const size_t comma = std::min(text.find(','), text.size());
    const std::string_view item = Trimmed(text.substr(0, comma));
    text.remove_prefix(std::min(comma + 1, text.size()));
    if (const Entry* entry = Find(item, ignoreCase)) {
      result |= entry->value;
    } else if (const auto number = item.starts_with("0x") ? std::nullopt : Number(item)) {
      result |= *number;
    } else {
      return std::nullopt;
    }
  } while (!text.empty());
  return result;
}

// Cuts the type out of Clang's function text: "... [T = engine::Weather]" becomes
// "engine.Weather". The anonymous namespace, 23 characters with its colons, must go before the
// colons become dots, or it would no longer be found.
std::string TypeNameIn(std::string_view prettyFunction) {
  constexpr std::string_view kBegin = "[T = ";
  std::string name(prettyFunction.substr(prettyFunction.find(kBegin) + kBegin.size()));
  name.pop_back();
  for (size_t at; (at = name.find("(anonymous namespace)::")) != std::string::npos;) name.erase(at, 23);
  for (size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
  return name;
}

}  // namespace engine
