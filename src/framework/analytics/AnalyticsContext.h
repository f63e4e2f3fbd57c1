#pragma once

#include <concepts>
#include <initializer_list>
#include <vector>

#include "core/values/ObjectExtension.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

ENGINE_ENUM(MODE, KEEP_EXISTING, KEEP_NEW);

// A value of any kind, as the text that the providers get. An absent value has none.
struct ParameterValue {
  template <class T>
    requires(!std::same_as<T, ParameterValue>)
  ParameterValue(const T& value) : text(ToStringInvariantCulture(value)) {}
  std::optional<std::string> text;
};

struct AnalyticsAttribute {
  static void Describe(engine::TypeBuilder& type);

  std::string key;
  std::string value;
};

using ParametersList = std::vector<AnalyticsAttribute>;

// Adds a parameter at the end. One of the same name goes, unless it has a text and is to be kept. Answers whether the
// list changed; an absent value and a text that is there already change nothing.
bool AddParameter(ParametersList& list, std::string_view key, const ParameterValue& value, MODE mode = MODE::KEEP_NEW);
bool ContainsParameter(const ParametersList& list, std::string_view key);

// Parameters that a caller hands over with an event:
//
//   analytics->SendEvent("shop opened", {{"location", place}, {"coins", 120}});
class AnalyticsContext {
 public:
  struct Entry {
    std::string_view key;
    ParameterValue value;
  };
  static void Describe(engine::TypeBuilder& type);

  AnalyticsContext() = default;
  AnalyticsContext(std::initializer_list<Entry> entries) { Add(entries); }

  // Entries without a name or with an empty text are left out.
  void Add(std::initializer_list<Entry> entries);
  void Add(const AnalyticsContext& context);
  bool AddParameter(std::string_view key, const ParameterValue& value, MODE mode = MODE::KEEP_NEW) {
    return vantor::AddParameter(attributes, key, value, mode);
  }
  std::optional<std::string> operator[](std::string_view key) const;
  // Whether both have the same parameters, in whatever order.
  bool IsSame(const AnalyticsContext& other) const;
  const ParametersList& Attributes() const { return attributes; }

 private:
  ParametersList attributes;
};

}  // namespace vantor
