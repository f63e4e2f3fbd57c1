/*
 * Checks how numbers are written and which texts are read as numbers. The first test sends a table
 * of doubles to text and back, then checks float, NaN and integer writing alone; the second covers
 * unusual spellings, values out of range and texts that must be refused.
 */
#include "engine/base/NumberText.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace engine {
namespace {

TEST(NumberTextTest, WritesTheShortestTextThatReadsBack) {
  const std::pair<double, const char*> doubles[] = {
      {0, "0"},
      {-0.0, "-0"},
      {3, "3"},
      {-60, "-60"},
      {0.1 + 0.2, "0.30000000000000004"},
      {0.0001, "0.0001"},
      {0.00001, "1E-05"},
      {-1.5e-7, "-1.5E-07"},
      {999999999999999, "999999999999999"},
      {1e15, "1E+15"},
      {1234567890123456, "1234567890123456"},
      {1.25e20, "1.25E+20"},
      {5e-324, "5E-324"},
      {std::numeric_limits<double>::max(), "1.7976931348623157E+308"},
      {-INFINITY, "-Infinity"},
  };
  for (const auto& [value, text] : doubles) {
    EXPECT_EQ(NumberText(value), text);
    EXPECT_EQ(ParseDouble(text), value) << text;
  }
  EXPECT_EQ(NumberText(0.1f), "0.1");
  EXPECT_EQ(NumberText(1e7f), "1E+07");
  // Eight digits and exponent 7 stay plain, while 1e7f above has one digit and gets an exponent.
  EXPECT_EQ(NumberText(16777216.0f), "16777216");
  // NaN stays out of the table because it doesn't equal itself.
  EXPECT_EQ(NumberText(std::nan("")), "NaN");
  EXPECT_EQ(NumberText(uint8_t{7}), "7");
}

TEST(NumberTextTest, ReadsOnlyWholeNumbersWithoutLocale) {
  EXPECT_EQ(ParseDouble("+.5"), 0.5);
  EXPECT_EQ(ParseFloat("2e3"), 2000.0f);
  EXPECT_EQ(ParseDouble("-1e999"), -INFINITY);
  EXPECT_EQ(ParseFloat("0.001e-400"), 0.0f);
  // This exponent overflows even the 64-bit integer that IsLarge reads it into.
  EXPECT_EQ(ParseDouble("1e99999999999999999999"), INFINITY);
  EXPECT_TRUE(std::isnan(ParseFloat("NaN").value_or(0)));
  EXPECT_EQ(ParseInteger("-12"), -12);
  EXPECT_EQ(ParseInteger<uint8_t>("256"), std::nullopt);
  for (const char* text : {"", " 1", "1 ", "1,5", "1.5x", "--1", "+-1", "-", ".", "inf", "nan", "0x10", "1e"}) {
    EXPECT_EQ(ParseDouble(text), std::nullopt) << text;
    EXPECT_EQ(ParseInteger(text), std::nullopt) << text;
  }
}

}  // namespace
}  // namespace engine
