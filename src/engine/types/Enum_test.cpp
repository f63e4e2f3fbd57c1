/*
 * Checks that described enums know their names and values, and that parsing takes names, numbers
 * and lists but refuses unknown or empty text.
 */
#include "engine/types/Enum.h"

#include <gtest/gtest.h>

namespace engine {

// RAIN has no value of its own and continues from SUN with 3.
ENGINE_ENUM(Weather, NONE, SUN = 2, RAIN, STORM = -1);
ENGINE_ENUM_AS(Layers, uint64_t, LOW = 1, HIGH = 1ull << 40, BOTH = LOW | HIGH);

namespace {

TEST(EnumTest, KnowsNamesAndValuesInDeclaredOrder) {
  const EnumInfo& info = EnumOf<Weather>();
  EXPECT_EQ(info.Name(), "engine.Weather");
  ASSERT_EQ(info.Entries().size(), 4u);
  EXPECT_EQ(info.Entries()[2].name, "RAIN");
  EXPECT_EQ(info.Entries()[2].value, 3);
  EXPECT_EQ(EnumText(Weather::STORM), "STORM");
  EXPECT_EQ(EnumText(static_cast<Weather>(9)), "9");
  // The shift and the names joined by a bar are worked out from the declaration's text.
  EXPECT_EQ(EnumOf<Layers>().Find("BOTH")->value, (int64_t{1} << 40) + 1);
}

TEST(EnumTest, ParsesNamesNumbersAndLists) {
  EXPECT_EQ(ParseEnum<Weather>(" RAIN "), Weather::RAIN);
  EXPECT_EQ(ParseEnum<Weather>("-1"), Weather::STORM);
  // Case counts unless the caller says otherwise.
  EXPECT_EQ(ParseEnum<Weather>("rain"), std::nullopt);
  EXPECT_EQ(ParseEnum<Weather>("rain", true), Weather::RAIN);
  EXPECT_EQ(ParseEnum<Layers>("LOW, HIGH"), Layers::BOTH);
  EXPECT_EQ(ParseEnum<Layers>("LOW, MIDDLE"), std::nullopt);
  EXPECT_EQ(ParseEnum<Weather>(""), std::nullopt);
}

}  // namespace
}  // namespace engine
