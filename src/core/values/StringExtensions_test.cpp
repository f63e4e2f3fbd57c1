/*
 * Pins down how numbers, times, enums and colours are turned to and from text. Tables of input and
 * expected output cover the edges: values out of range, rounding, and texts that are no number.
 * The cases are independent of each other and share only the Metal enum.
 */
#include "core/values/StringExtensions.h"

#include <gtest/gtest.h>

#include "core/values/BigIntegerExtensions.h"
#include "core/values/ColorExtensions.h"
#include "core/values/ObjectExtension.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

ENGINE_ENUM(Metal, IRON, GOLD);

namespace {

// TryParse clamps where Parse throws: "300" doesn't fit a uint8_t, so the first gives 255 and the
// second a FormatError.
TEST(StringExtensionsTest, ClampsNumbersBeyondTheRange) {
  EXPECT_EQ(TryParse<uint8_t>("300"), 255);
  EXPECT_EQ(TryParse<uint8_t>(" -5 "), 0);
  EXPECT_EQ(TryParse<int8_t>("-129"), -128);
  EXPECT_EQ(TryParse<int64_t>("99999999999999999999"), std::numeric_limits<int64_t>::max());
  EXPECT_EQ(TryParse<float>("-1e50"), std::numeric_limits<float>::lowest());
  EXPECT_EQ(TryParse<double>("0.25"), 0.25);
  // None of these is a whole number once trimmed, so there is no side to clamp to and the result
  // stays empty. "1.5" isn't cut down to 1.
  for (const char* text : {"abc", "", "-", "1.5", "1 2"}) EXPECT_EQ(TryParse<int>(text), std::nullopt) << text;
  EXPECT_EQ(Parse<int>("12"), 12);
  EXPECT_THROW(Parse<uint8_t>("300"), engine::FormatError);
}

TEST(BigIntegerExtensionsTest, ShortensNumbersOfAnySize) {
  // At most two decimals are left and zeros at their end go. Exact halves go to the even digit:
  // 1.005 gives 1 and 1.015 gives 1.02, while 1.005001 is past the half and gives 1.01. Rounding
  // can also reach the next unit, as 999999 does with 1M.
  const std::pair<std::string, std::string> cases[] = {
      {"999", "999"},
      {"-123456", "-123456"},
      {"1000", "1K"},
      {"1500", "1.5K"},
      {"1234567", "1.23M"},
      {"20000", "20K"},
      {"999999", "1M"},
      {"100000", "100K"},
      {"1005000", "1M"},
      {"1015000", "1.02M"},
      {"1005001", "1.01M"},
      {"9996", "10K"},
      {"1" + std::string(15, '0'), "1aa"},
      {"1" + std::string(168, '0'), "1bz"},
      {"1" + std::string(171, '0'), "1bz"},
  };
  for (const auto& [number, text] : cases) EXPECT_EQ(ShortString(number), text) << number;
  // The second argument counts significant digits, but those before the point are never cut: with
  // 1, 123456 still gives 123K.
  EXPECT_EQ(ShortString(123456789, 5), "123.46M");
  EXPECT_EQ(ShortString(123456, 1), "123K");
}

TEST(BigIntegerExtensionsTest, ReadsTheNearestWholeNumber) {
  // Point and comma both work as the decimal mark, zeros in front are dropped, and -0.2 gives "0"
  // without a sign.
  EXPECT_EQ(ParseBigInt({"12.7", "12,4", "12", "099.5", "-0.2", "-1.5", "7."}),
            (std::vector<std::string>{"13", "12", "12", "100", "0", "-2", "7"}));
  EXPECT_THROW(ParseBigInt("1x"), engine::FormatError);
}

TEST(ObjectExtensionTest, WritesEveryKindTheSameWayEverywhere) {
  using engine::Value;
  EXPECT_EQ(ToStringInvariantCulture(1.5f), "1.5");
  EXPECT_EQ(ToStringInvariantCulture(-3.0), "-3");
  EXPECT_EQ(ToStringInvariantCulture(int16_t{7}), "7");
  EXPECT_EQ(ToStringInvariantCulture(true), "True");
  EXPECT_EQ(ToStringInvariantCulture(Metal::GOLD), "GOLD");
  EXPECT_EQ(ToStringInvariantCulture("text"), "text");
  EXPECT_EQ(ToStringInvariantCulture(std::optional<int>()), std::nullopt);
  EXPECT_EQ(ToStringInvariantCulture(engine::UtcTime(std::chrono::seconds(1797774307))), "12/20/2026 13:45:07 +00:00");
  EXPECT_EQ(ToStringInvariantCulture(Value::Of(false)), "False");
  EXPECT_EQ(ToStringInvariantCulture(Value::Of(1e20)), "1E+20");
  EXPECT_EQ(ToStringInvariantCulture(Value::Of(Metal::IRON)), "IRON");
  EXPECT_EQ(ToStringInvariantCulture(Value()), std::nullopt);
}

TEST(ColorExtensionsTest, NamesHaveStableColours) {
  EXPECT_EQ(GetHashCode(""), 0);
  // Each step multiplies by 31 and adds the next unit: 97 * 31 + 98 = 3105.
  EXPECT_EQ(GetHashCode("ab"), 3105);
  EXPECT_EQ(GetHashCode("\u00e9"), 0xe9);
  // The hash runs over UTF-16 units, not UTF-8 bytes, so a character beyond the basic plane counts
  // as its two surrogates.
  EXPECT_EQ(GetHashCode("\U0001F600"), 0xD83D * 31 + 0xDE00);
  EXPECT_EQ(GetUniqueColor("", 1, 1), (engine::Color{1, 0, 0}));
  const engine::Color color = GetUniqueColor("inventory", 0.6f, 1);
  EXPECT_EQ(std::max({color.r, color.g, color.b}), 1);
  // With saturation 0.6 and value 1 the smallest channel is 1 * (1 - 0.6) = 0.4, whatever hue the
  // name gives.
  EXPECT_NEAR(std::min({color.r, color.g, color.b}), 0.4f, 1e-5);
}

}  // namespace
}  // namespace vantor
