/*
 * Pins the exact text that number formats and templates give. The first test runs rows of value,
 * format and expected text through FormatNumber, then formats that must throw FormatError. The
 * second goes through Format, which gives a wrong template back unchanged instead of throwing.
 */
#include "engine/base/Format.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/base/Error.h"

namespace engine {
namespace {

TEST(FormatTest, FormatsNumbers) {
  // A value that rounds to zero takes the third picture, so -0.2 under "+0;(0);none" gives "none".
  // X follows the size of the type: -1 as a 32-bit int gives eight F.
  const struct {
    FormatValue value;
    const char* format;
    const char* text;
  } cases[] = {
      {1234567, "N0", "1,234,567"},
      {-1234.5, "N", "-1,234.50"},
      {999.999, "N2", "1,000.00"},
      {0.125, "F2", "0.13"},  // exact halves go away from zero
      {2.5, "F0", "3"},
      {2.675, "F2", "2.67"},  // the double is a little less than that
      {2.675, "0.00", "2.68"},
      {-0.004, "F2", "0.00"},
      {0.05, "F3", "0.050"},
      {1e21, "F0", "1000000000000000000000"},
      {7, "D3", "007"},
      {-7, "D3", "-007"},
      {255, "x4", "00ff"},
      {-1, "X", "FFFFFFFF"},
      {0.256, "P0", "26 %"},
      {1234.5, "E2", "1.23E+003"},
      {12345, "G2", "1.2E+04"},
      {0.00012345, "G3", "0.000123"},
      {0.000012345, "G3", "1.23E-05"},
      {1.5f, "", "1.5"},
      {0.1f, "0.########", "0.1"},
      {std::numeric_limits<int64_t>::min(), "N0", "-9,223,372,036,854,775,808"},
      {3, "00", "03"},
      {1234567.891, "#,##0.##", "1,234,567.89"},
      {0, "#,##0.##", "0"},
      {0, "#", ""},
      {0.5, "#.00", ".50"},
      {0.04, "0.#", "0"},
      {0.05, "0.##", "0.05"},
      {100, "0.#", "100"},
      {0.375, "0.#%", "37.5%"},
      {1234567, "0,,.0", "1.2"},
      {1234567, "0,.0 'K'", "1234.6 K"},
      {42, "+0;-0;none", "+42"},
      {-42, "+0;(0);none", "(42)"},
      {-0.2, "+0;(0);none", "none"},
      {-3, "\\#0", "-#3"},
      {12, "000,000", "000,012"},
      {NAN, "0.0", "NaN"},
      {"text", "N0", "text"},
  };
  for (const auto& c : cases) EXPECT_EQ(FormatNumber(c.value, c.format), c.text) << c.format;
  // D and X refuse 1.5 because it isn't whole, Q is no format, and the last two ask for too many
  // digits.
  for (const char* format : {"D2", "X", "Q", "F100", "F99999999999"}) {
    EXPECT_THROW(FormatNumber(1.5, format), FormatError) << format;
  }
}

// Width counts characters, not bytes: "é" padded to 3 gets two blanks, though it has two bytes in
// UTF-8.
TEST(FormatTest, FillsTemplatesAndBearsWrongOnes) {
  EXPECT_EQ(Format("{1}: {0:N0} {{{0}}}", 1500, "coins"), "coins: 1,500 {1500}");
  EXPECT_EQ(Format("[{0,8:F2}][{0,-6:0}][{1 , 3}]", 3.14159, std::string("é")), "[    3.14][3     ][  é]");
  EXPECT_EQ(Format("{0} {1}", true, uint64_t{1} << 63), "True 9223372036854775808");
  EXPECT_EQ(Format("100% %s %n"), "100% %s %n");
  for (const char* text :
       {"{0", "}", "{", "{1}", "{-1}", "{x}", "{0:Q}", "{0,99999999}", "{0:{0}}", "{0:", "{0,}", "a {0} }"}) {
    // One fault spoils the whole template: "a {0} }" comes back with even its good place unfilled.
    EXPECT_EQ(Format(text, 1), text);
  }
}

}  // namespace
}  // namespace engine
