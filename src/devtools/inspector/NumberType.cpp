/*
 * Gives editor code one interface for parsing, adding and converting numbers whose type is known
 * only at run time. Of matches the type against a fixed list and hands out a shared, stateless
 * Number for it, which unpacks and repacks the values.
 */
#include "devtools/inspector/NumberType.h"

#include <algorithm>
#include <limits>

#include "core/values/StringExtensions.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

namespace {

template <class T>
class Number final : public NumberType {
 public:
  Number()
      : NumberType(static_cast<double>(std::numeric_limits<T>::lowest()),
                   static_cast<double>(std::numeric_limits<T>::max()), std::is_integral_v<T>) {}

  std::optional<engine::Value> TryParse(const std::string& text) const override {
    const std::optional<T> value = vantor::TryParse<T>(text);
    return value ? std::optional(engine::Value::Of(*value)) : std::nullopt;
  }
  engine::Value Parse(const std::string& text) const override { return engine::Value::Of(vantor::Parse<T>(text)); }
  // The value must hold exactly T. Large numbers lose precision here: 16777217 becomes 16777216.
  float ToFloat(const engine::Value& value) const override { return static_cast<float>(*value.As<T>()); }
  engine::Value Sum(const engine::Value& a, const engine::Value& b) const override {
    if constexpr (std::is_integral_v<T>) {
      // Adding as uint64_t avoids signed overflow, which is undefined. For int8_t, 127 + 1 gives
      // 128, which the cast back turns into -128.
      return engine::Value::Of(static_cast<T>(static_cast<uint64_t>(*a.As<T>()) + static_cast<uint64_t>(*b.As<T>())));
    } else {
      return engine::Value::Of(*a.As<T>() + *b.As<T>());
    }
  }
};

template <class... T>
const NumberType* Find(const engine::ValueType& type) {
  const NumberType* found = nullptr;
  const auto look = [&]<class N>(std::type_identity<N>) {
    // One object for each N, made once and never moved, so the pointer can be kept.
    static const Number<N> number;
    if (&type == &engine::TypeOf<N>()) found = &number;
  };
  (look(std::type_identity<T>()), ...);
  return found;
}

}  // namespace

// The ends of double don't fit into a float, so they are cut to float's own ends before the cast.
NumberType::NumberType(double low, double high, bool whole)
    : lowest(static_cast<float>(std::max<double>(low, std::numeric_limits<float>::lowest()))),
      highest(static_cast<float>(std::min<double>(high, std::numeric_limits<float>::max()))),
      wholeNumbers(whole) {}

const NumberType& NumberType::Of(const engine::ValueType& type) {
  const NumberType* found =
      Find<int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t, float, double>(type);
  if (found == nullptr) throw engine::ArgumentError(type.Name() + " has no numbers.", "type");
  return *found;
}

}  // namespace vantor
