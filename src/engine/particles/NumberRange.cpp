/*
 * Reads a range from a number or a list of two and writes it as a list, so that 3 comes back as
 * [3, 3].
 */
#include "engine/particles/NumberRange.h"

#include "engine/types/Json.h"

namespace engine {

bool ValueTypeFor<NumberRange>::Read(void* value, const JsonValue& from, ReadContext& context) const {
  const auto min = from.IsArray() ? from[0].Double() : from.Double();
  const auto max = from.IsArray() ? from[1].Double() : min;
  // The size is checked as well, since [1, 2, 3] also begins with two numbers.
  if (!min || !max || (from.IsArray() && from.Size() != 2)) {
    context.Problem(from, "A range is a number, or a list of the least and the greatest.");
    return false;
  }
  *static_cast<NumberRange*>(value) = {static_cast<float>(*min), static_cast<float>(*max)};
  return true;
}

void ValueTypeFor<NumberRange>::Write(const void* value, JsonWriter& to) const {
  const auto& range = *static_cast<const NumberRange*>(value);
  to.BeginArray();
  to.Float(range.min);
  to.Float(range.max);
  to.EndArray();
}

}  // namespace engine
