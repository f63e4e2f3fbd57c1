/*
 * Turns colours into JSON text and back, with clear standing for empty text in both directions.
 */
#include "shop/offers/ColorText.h"

#include "core/log/ZelLog.h"
#include "core/values/ColorExtensions.h"
#include "engine/types/Json.h"

namespace engine {

using vantor::ColorText;

bool ValueTypeFor<ColorText>::Read(void* value, const JsonValue& from, ReadContext& context) const {
  Color& color = static_cast<ColorText*>(value)->color;
  // Set before parsing, because empty text returns early and would otherwise keep the old value.
  color = kClear;
  const std::string text(from.TextOr(""));
  if (text.empty() || TypeOf<Color>().Read(&color, from, context)) return true;
  vantor::ZelLog::Error("Failed to parse color from string: " + text);
  return false;
}

void ValueTypeFor<ColorText>::Write(const void* value, JsonWriter& to) const {
  const Color color = static_cast<const ColorText*>(value)->color;
  to.Text(color == kClear ? "" : "#" + vantor::ToHexadecimal(color, true));
}

}  // namespace engine
