/*
 * Turns a text into a colour that is the same on every run, and colours into hexadecimal text. The
 * hash of the text picks the hue, while the caller sets saturation and brightness.
 */
#include "core/values/ColorExtensions.h"

#include <fmt/format.h>

#include "engine/base/Utf8.h"

namespace vantor {

// Each UTF-16 unit is one step of hash * 31 + unit, so "ab" gives 97 * 31 + 98 = 3105. The sum is
// unsigned because it may wrap around, which would be undefined for a signed one.
int32_t GetHashCode(std::string_view text) {
  uint32_t hash = 0;
  for (size_t at = 0; at < text.size();) {
    const char32_t character = engine::NextCharacter(text, at);
    if (character < 0x10000) {
      hash = hash * 31 + character;
    } else {  // two units
      const char32_t rest = character - 0x10000;
      hash = (hash * 31 + 0xD800 + (rest >> 10)) * 31 + 0xDC00 + (rest & 0x3FF);
    }
  }
  return static_cast<int32_t>(hash);
}

engine::Color GetUniqueColor(std::string_view text, float saturation, float brightness) {
  constexpr float kBlue = 220 / 360.0f, kSkipped = 50 / 360.0f;
  float hue = static_cast<float>(static_cast<uint32_t>(GetHashCode(text)) / 4294967296.0);
  // Hues from 220 degrees on move up by 50, so none falls between 220 and 270: 350 becomes 400 and
  // wraps to 40.
  if (hue >= kBlue) {
    hue += kSkipped;
    if (hue > 1) hue -= 1;
  }
  const auto channel = [&](float offset) {
    const float distance = std::abs(std::fmod(hue * 6 + offset, 6.0f) - 3);  // 3 at the channel's own hue
    return brightness * (1 - saturation * (1 - engine::Clamp01(distance - 1)));
  };
  return {channel(0), channel(4), channel(2)};
}

std::string ToHexadecimal(engine::Color color, bool withAlpha) {
  // Clamped first, so each channel fits two digits; 0.5 is rounded to 128, or 80.
  const auto byte = [](float channel) { return std::lround(engine::Clamp01(channel) * 255); };
  std::string text = fmt::format("{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b));
  return withAlpha ? text + fmt::format("{:02X}", byte(color.a)) : text;
}

}  // namespace vantor
