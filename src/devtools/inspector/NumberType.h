#pragma once

#include <optional>

#include "engine/types/Type.h"

namespace vantor {

// What the editor does with numbers, whatever their type is. Values are of that type.
class NumberType {
 public:
  // Throws ArgumentError for a type that has no numbers.
  static const NumberType& Of(const engine::ValueType& type);

  const float lowest, highest;
  const bool wholeNumbers;

  // A number beyond the type's range is taken for its end; none for what is no number.
  virtual std::optional<engine::Value> TryParse(const std::string& text) const = 0;
  // Throws FormatError for what isn't such a value.
  virtual engine::Value Parse(const std::string& text) const = 0;
  virtual float ToFloat(const engine::Value& value) const = 0;
  // Whole numbers go round at the ends of their type.
  virtual engine::Value Sum(const engine::Value& a, const engine::Value& b) const = 0;

 protected:
  NumberType(double low, double high, bool whole);
  ~NumberType() = default;
};

}  // namespace vantor
