/*
 * Checks the number formats, the rich text tags and the list helpers against fixed examples. The
 * tags are also read back by the engine's own RichText, so that writer and reader agree.
 */
#include "core/objects/StringHelper.h"

#include <gtest/gtest.h>

#include "core/values/ContainersHelper.h"
#include "engine/text/RichText.h"

namespace vantor {
namespace {

TEST(StringHelperTest, ShortensNumbers) {
  // 1250 makes 12.5 tenths, which go to the even 12, while 1350 makes 13.5 and goes to 14. With
  // G7, 1234567 billions still show all their digits, but 15000000 have eight and turn into
  // "1.5E+07".
  const std::pair<float, const char*> cases[] = {
      {0, "0"},
      {999, "999"},
      {1000, "1K"},
      {1250, "1.2K"},
      {1350, "1.4K"},
      {1500, "1.5K"},
      {999950, "1000K"},
      {2500000, "2.5M"},
      {-1500, "-1.5K"},
      {3e9f, "3B"},
      {-0.04f, "-0"},
      {12.345f, "12.3"},
      {1.2345678e15f, "1234567B"},
      {1.5e16f, "1.5E+07B"},
  };
  for (const auto& [number, text] : cases) EXPECT_EQ(KMB(number), text);
}

TEST(StringHelperTest, AmountsHaveTheirThousandsApart) {
  const std::pair<int, const char*> cases[] = {{0, "0"}, {999, "999"}, {1240, "1,240"}, {-125360, "-125,360"}};
  for (const auto& [amount, text] : cases) EXPECT_EQ(AmountText(amount), text);
}

TEST(StringHelperTest, TagsAreReadByLabels) {
  // A colour part above 1 is held at FF, as the alpha of 2 shows.
  const std::string text = TextMeshProColor({1, 0, 0.5f, 2}, "5" + TextMeshProIcon("coin"));
  EXPECT_EQ(text, R"(<color=#FF0080FF>5<sprite name="coin" tint="1"/></color>)");
  EXPECT_EQ(TextMeshProIcon("coin", false), R"(<sprite name="coin" tint="0"/>)");
  engine::RichText read;
  read.Read(text, true);
  // The digit and the sprite count as one character each, the tags as none.
  EXPECT_EQ(read.characters.size(), 2u);
  ASSERT_EQ(read.sprites.size(), 1u);
  EXPECT_EQ(read.sprites[0].name, "coin");
}

TEST(ContainersHelperTest, SearchesLists) {
  const std::vector<int> list{3, 8, 5, 8}, none;
  const auto isEven = [](int item) { return item % 2 == 0; };
  const auto isBig = [](int item) { return item > 10; };
  EXPECT_TRUE(ContentEquals(list, std::vector{3, 8, 5, 8}) && ContentEquals(none, none));
  EXPECT_FALSE(ContentEquals(list, std::vector{8, 3, 5, 8}) || ContentEquals(list, none));
  EXPECT_EQ(CountAll(list, isEven), 2);
  EXPECT_EQ(Find(list, isEven), 8);
  // Without a match Find gives the default value of the item type, which can't be told from a 0 in
  // the list; FindIndex gives -1.
  EXPECT_EQ(Find(list, isBig), 0);
  EXPECT_EQ(FindAll(list, isEven), (std::vector{8, 8}));
  EXPECT_EQ(FindIndex(list, isEven), 1);
  EXPECT_EQ(FindIndex(list, isBig), -1);
  // An index outside the list is moved to the nearest end, and an empty list gives the default
  // value.
  EXPECT_EQ(GetSafe(list, -3), 3);
  EXPECT_EQ(GetSafe(list, 2), 5);
  EXPECT_EQ(GetSafe(list, 9), 8);
  EXPECT_EQ(GetSafe(none, 0), 0);
}

}  // namespace
}  // namespace vantor
