/*
 * Writes numbers as short text and builds the rich text tags for sprites and colours.
 */
#include "core/objects/StringHelper.h"

#include <cmath>

#include "core/values/ColorExtensions.h"
#include "engine/base/Format.h"

namespace vantor {

std::string AmountText(int amount) { return engine::FormatNumber(amount, "N0"); }

std::string KMB(float value) {
  struct Unit {
    float size;
    const char* suffix;
  };
  constexpr Unit kUnits[] = {{1e9f, "B"}, {1e6f, "M"}, {1e3f, "K"}, {1, ""}};
  const float absolute = std::abs(value);
  // The unit is chosen before rounding, so 999950 stays in thousands and becomes "1000K".
  const Unit* unit = kUnits;
  while (absolute < unit->size && unit->size > 1) ++unit;
  const float count = absolute / unit->size;
  // Only billions can reach a count of 1000, as smaller units would have given way to the next.
  // Such counts are rounded down to whole ones.
  const std::string number = count >= 1000 ? engine::FormatNumber(std::floor(count), "G7")
                                           : engine::FormatNumber(std::nearbyint(count * 10.0) / 10, "0.#");
  // The sign comes from the value before rounding, so -0.04 gives "-0".
  return (value < 0 ? "-" : "") + number + unit->suffix;
}

std::string TextMeshProIcon(std::string_view iconName, bool tinted) {
  return engine::Format("<sprite name=\"{0}\" tint=\"{1}\"/>", iconName, tinted ? 1 : 0);
}

std::string TextMeshProColor(engine::Color color, std::string_view content) {
  return "<color=#" + ToHexadecimal(color, true) + ">" + std::string(content) + "</color>";
}

}  // namespace vantor
