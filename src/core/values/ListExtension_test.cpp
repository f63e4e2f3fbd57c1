/*
 * Tests the list, array and map helpers, mostly by what they do at the edges. Maps are compared as
 * lists of pairs, since the order of their keys is part of what they promise. Picks by index are
 * run past both ends of a short list, and empty lists must either throw or answer defaults,
 * depending on the helper. Shuffles use seeded random numbers, so that their results can be
 * repeated.
 */
#include "core/values/ListExtension.h"

#include <gtest/gtest.h>

#include "core/values/ArrayExtension.h"
#include "core/values/DictionaryExtensions.h"
#include "engine/base/Testing.h"
#include "engine/types/Describe.h"
#include "engine/types/Records.h"

namespace vantor {
namespace {

using Numbers = OrderedMap<std::string, int>;
using Texts = std::vector<std::string>;

// Pairs in the map's own order, so that a comparison checks the order as well as the values.
template <class K, class V>
auto Entries(const OrderedMap<K, V>& map) {
  return std::vector<std::pair<K, V>>(map.begin(), map.end());
}

struct Catalogue {
  static void Describe(engine::TypeBuilder& type) { type.Class<Catalogue>().Field("prices", &Catalogue::prices); }
  Numbers prices;
};

TEST(OrderedMapTest, KeepsTheOrderInWhichKeysCame) {
  Numbers map{{"b", 1}, {"a", 2}, {"c", 3}};
  // This reference has to stay good through the thousand insertions and removals below.
  int& kept = map["c"];
  map.insert_or_assign("b", 4);
  EXPECT_EQ(map.erase("a"), 1u);
  EXPECT_EQ(map.erase("a"), 0u);
  for (int i = 0; i < 1000; ++i) map["x" + std::to_string(i)] = i;
  for (int i = 0; i < 1000; ++i) map.erase("x" + std::to_string(i));
  // A key that was erased and comes again goes to the end, while b, which only got a new value,
  // keeps its place.
  map["a"] = 5;
  const Numbers copy = map;
  // Written after the copy was made: the map must show 7 and the copy still 3.
  kept = 7;
  EXPECT_EQ(Entries(map), (std::vector<std::pair<std::string, int>>{{"b", 4}, {"c", 7}, {"a", 5}}));
  EXPECT_EQ(copy.at("c"), 3);
  EXPECT_THROW(copy.at("d"), engine::KeyNotFoundError);

  const Numbers moved = std::move(map);
  EXPECT_TRUE(map.empty() && !map.contains("b"));
  // The order also has to survive being written to JSON and read back.
  EXPECT_EQ(engine::FromJson<Catalogue>(engine::ToJson(Catalogue{moved})).prices.begin()->first, "b");
}

struct Item {
  std::optional<std::string> id;
  int number;
};

TEST(ListExtensionTest, IndexesAndGroupsByKey) {
  // Has an empty key, an absent one, a repeated one and one that differs only in letter case.
  const std::vector<Item> items{{"a", 1}, {"", 2}, {std::nullopt, 3}, {"b", 4}, {"a", 5}, {"A", 6}};
  std::vector<std::pair<std::string, int>> numbers;
  for (const auto& [id, item] : ToDictionary(items, &Item::id)) numbers.emplace_back(id, item.number);
  // The second a replaces the value but keeps the first one's place. Items 2 and 3 have no key and
  // are left out.
  EXPECT_EQ(numbers, (std::vector<std::pair<std::string, int>>{{"a", 5}, {"b", 4}, {"A", 6}}));

  // A number is never taken as an absent key, so the even items do get their group under 0.
  const auto groups = GroupBy(items, [](const Item& item) { return item.number % 2; });
  EXPECT_EQ(groups.begin()->first, 1);
  EXPECT_EQ(groups.at(1)[2].number, 5);
  EXPECT_EQ(GroupBy(items, &Item::id).at("a").size(), 2u);
}

TEST(ListExtensionTest, PicksByIndex) {
  const Texts list{"0", "1", "2"}, none;
  std::string loop, pingPong, clamped;
  for (int i = 0; i < 9; ++i) {
    loop += LoopElement(list, i);
    // Index 3 is in the second round, which runs backwards: 3 - 1 - 0 = 2, so the last item comes
    // twice.
    pingPong += PingPongElement(list, i);
    // Runs from -3 to 5: four indices give the first item, one the middle and four the last.
    clamped += ClampElement(list, i - 3);
  }
  EXPECT_EQ(loop, "012012012");
  EXPECT_EQ(pingPong, "012210012");
  EXPECT_EQ(clamped, "000012222");
  // -1 % 3 is -1 in C++, so a negative index doesn't loop round but fails the range check.
  EXPECT_THROW(LoopElement(list, -1), engine::ArgumentOutOfRangeError);
  EXPECT_THROW(LoopElement(none, 0), engine::ArgumentOutOfRangeError);
  EXPECT_THROW(PingPongElement(none, 0), engine::ArgumentOutOfRangeError);
  EXPECT_THROW(ClampElement(none, 0), engine::ArgumentOutOfRangeError);
  EXPECT_EQ(GetFirstXItem(list, 2), (Texts{"0", "1"}));
  EXPECT_EQ(GetFirstXItem(list, 9), list);
  EXPECT_EQ(GetFirstXItem(list, -1), none);
}

TEST(ListExtensionTest, ShufflesTheSameWayForTheSameSeed) {
  std::vector<int> sorted(20);
  std::iota(sorted.begin(), sorted.end(), 0);
  engine::Random a(5), b(5);
  auto shuffled = Shuffled(sorted, a);
  EXPECT_EQ(shuffled, Shuffled(sorted, b));
  EXPECT_NE(shuffled, sorted);
  // Sorting again shows that no item was lost or doubled.
  std::sort(shuffled.begin(), shuffled.end());
  EXPECT_EQ(shuffled, sorted);
}

TEST(ListExtensionTest, SumsAndWritesLists) {
  const int most = std::numeric_limits<int>::max();
  const auto self = [](auto value) { return value; };
  // Added as 64 bits and then cut to int: 4294967294 becomes -2.
  EXPECT_EQ(Sum(std::vector{most, most}, self), -2);
  EXPECT_EQ(Sum(std::vector<int64_t>{-1, -2}, self), -3);
  EXPECT_EQ(Sum(std::vector{0.5f, 2.f}, self), 2.5f);
  EXPECT_EQ(Reduce(Texts{"a", "b"}, std::plus(), std::string(">")), ">ab");
  EXPECT_EQ(GetString(Texts{"a", "b"}), "[2]:\n\ta,\n\tb");
  EXPECT_EQ(GetString(std::vector<float>()), "[0]:\n");
}

TEST(ArrayExtensionTest, EmptyOnesAnswerDefaults) {
  const std::vector<int> none, list{3, 4, 4};
  // 3 from the list, and 0 from each of the two empty picks.
  EXPECT_EQ(First(list) + Last(none) + RandomOrDefault(none), 3);
  EXPECT_EQ(IndexOf(list, 4), 1);
  EXPECT_EQ(IndexOf(list, 5), -1);
  EXPECT_EQ(AddRange(none, list), list);
  EXPECT_EQ(Add(none, 3), std::vector{3});
}

TEST(DictionaryExtensionsTest, FirstOrLastValueWins) {
  Numbers map{{"k", 0}};
  Add(map, {{"k", 1}, {"l", 2}});
  EXPECT_EQ(Entries(map), (std::vector<std::pair<std::string, int>>{{"k", 0}, {"l", 2}}));
  Add(map, {{"k", 1}}, true);
  EXPECT_EQ(map.at("k"), 1);
  // Merge adds without replacing, so a keeps the 1 of the first map.
  const auto merged = Merge(std::vector<Numbers>{{{"a", 1}}, {{"a", 2}, {"b", 3}}});
  EXPECT_EQ(Entries(merged), (std::vector<std::pair<std::string, int>>{{"a", 1}, {"b", 3}}));
  // Only the end is compared, as the text begins with the engine's names for the types.
  EXPECT_TRUE(GetString(map).ends_with("> :\nKey : k - Value : 1\nKey : l - Value : 2"));
}

}  // namespace
}  // namespace vantor
