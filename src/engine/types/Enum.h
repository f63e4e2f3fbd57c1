#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Enumerations that know their names:
//
//   ENGINE_ENUM(ServiceStatus, SUCCESS, FAILURE, IN_PROGRESS = 4);
//
// declares `enum class ServiceStatus : int` and describes it. Values may be given as numbers or shifts (1 << 3). Inside
// a class write ENGINE_NESTED_ENUM; for another underlying type ENGINE_ENUM_AS(Name, uint64_t, ...).
#define ENGINE_ENUM(Name, ...) ENGINE_ENUM_AS(Name, int, __VA_ARGS__)
#define ENGINE_ENUM_AS(Name, Underlying, ...)                            \
  enum class Name : Underlying { __VA_ARGS__ };                          \
  inline const char* EnumSource(Name*) noexcept { return #__VA_ARGS__; } \
  static_assert(true)
#define ENGINE_NESTED_ENUM(Name, ...)                                           \
  enum class Name : int { __VA_ARGS__ };                                        \
  friend inline const char* EnumSource(Name*) noexcept { return #__VA_ARGS__; } \
  static_assert(true)

namespace engine {

class EnumInfo {
 public:
  struct Entry {
    std::string name;
    int64_t value;
  };

  EnumInfo(std::string_view name, std::string_view source);
  EnumInfo(const EnumInfo&) = delete;
  EnumInfo& operator=(const EnumInfo&) = delete;

  const std::string& Name() const noexcept { return _name; }
  // In declared order.
  const std::vector<Entry>& Entries() const noexcept { return _entries; }
  const Entry* Find(int64_t value) const noexcept;
  const Entry* Find(std::string_view name, bool ignoreCase = false) const noexcept;
  // The name of a value; its number when it has none.
  std::string ToText(int64_t value) const;
  // A name, a number or a comma list of names and numbers, whose values are combined; blanks around them don't count.
  std::optional<int64_t> Parse(std::string_view text, bool ignoreCase = false) const;

 private:
  std::string _name;
  std::vector<Entry> _entries;
  std::vector<const Entry*> _byName;  // sorted, whatever their letter case
};

template <class E>
concept DescribedEnum = std::is_enum_v<E> && requires { EnumSource(static_cast<E*>(nullptr)); };

// The type's name as written in C++, with dots: "Zelkor.Ads.AD_TYPE".
std::string TypeNameIn(std::string_view prettyFunction);
template <class T>
std::string TypeNameOf() {
  return TypeNameIn(__PRETTY_FUNCTION__);
}

template <DescribedEnum E>
const EnumInfo& EnumOf() {
  static const EnumInfo info(TypeNameOf<E>(), EnumSource(static_cast<E*>(nullptr)));
  return info;
}

template <DescribedEnum E>
std::string EnumText(E value) {
  return EnumOf<E>().ToText(static_cast<int64_t>(value));
}
template <DescribedEnum E>
std::optional<E> ParseEnum(std::string_view text, bool ignoreCase = false) {
  const auto value = EnumOf<E>().Parse(text, ignoreCase);
  return value ? std::optional<E>(static_cast<E>(*value)) : std::nullopt;
}

}  // namespace engine
