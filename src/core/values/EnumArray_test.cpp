/*
 * Tests that enum arrays, enum parsing, growing lists and the check for data types keep to their
 * edges. An array has one slot for each enum value, but stored data may bring fewer or more, and
 * then slot access follows the data while the count follows the enumeration. The read-only view is
 * tested through base types, where it has to answer the very same objects.
 */
#include "core/values/EnumArray.h"

#include <gtest/gtest.h>

#include "core/values/EnumParser.h"
#include "core/values/Sparsedlist.h"
#include "core/values/TypeExtensions.h"
#include "engine/types/Describe.h"
#include "engine/types/Records.h"

namespace vantor {

ENGINE_ENUM(Layer, Body, Wheels, Glass);
// Declared out of order and with a negative number, to test the sorting of the keys.
ENGINE_ENUM(Unsorted, Last = -1, Second = 2, First = 0);

namespace {

using Layers = EnumArray<std::string, Layer>;

TEST(EnumArrayTest, HasASlotForEachValue) {
  Layers layers;
  layers[Layer::Wheels] = "steel";
  EXPECT_EQ(layers[1], "steel");
  EXPECT_EQ(layers.IndexOf(""), 0);
  EXPECT_FALSE(layers.Contains("wood"));
  std::string text;
  for (auto [key, value] : layers.Pairs()) text += engine::EnumText(key) + "=" + value + ";";
  EXPECT_EQ(text, "Body=;Wheels=steel;Glass=;");
  layers.Fill("tin");
  EXPECT_EQ(layers[Layer::Glass], "tin");
  EXPECT_THROW(layers[3], engine::IndexOutOfRangeError);
  // Numbers are sorted as unsigned, so -1 becomes the greatest and comes after 0 and 2.
  EXPECT_EQ((EnumArray<int, Unsorted>::Keys()), (std::vector{Unsorted::First, Unsorted::Second, Unsorted::Last}));
}

TEST(EnumArrayTest, TakesStoredSlotsAsTheyAre) {
  auto shorter = engine::FromJson<Layers>(R"({"_data":["a"]})");
  EXPECT_EQ(shorter.Count(), 3);
  EXPECT_EQ(std::distance(shorter.begin(), shorter.end()), 1);
  // Fill goes over all three enum values: slot 0 is written before slot 1 throws, so the change
  // stays half done.
  EXPECT_THROW(shorter.Fill("x"), engine::IndexOutOfRangeError);
  EXPECT_EQ(shorter[0], "x");
  auto longer = engine::FromJson<Layers>(R"({"_data":["a","b","c","d"]})");
  longer.Clear();
  // Clear stops after the three enum values, so the fourth stored item keeps its text and is
  // written out again.
  EXPECT_EQ(longer.IndexOf("d"), 3);
  EXPECT_EQ(engine::ToJson(longer), R"({"_data":["","","","d"]})");
}

TEST(EnumArrayTest, OfADerivedTypeIsReadAsOneOfTheBase) {
  struct Part {
    int weight = 0;
  };
  struct Paint {
    int thickness = 1;
  };
  // Part is the second base, so its address differs from that of the whole; the view must convert
  // each item by its real type instead of casting the array.
  struct PaintedPart : Paint, Part {};
  EnumArray<PaintedPart, Layer> parts;
  parts[Layer::Wheels].weight = 4;
  const IReadOnlyEnumArray<Part, Layer> read = parts;
  EXPECT_EQ(&read[Layer::Wheels], &parts[Layer::Wheels]);
  int weight = 0;
  // Only Wheels has a weight: 4 * 1, with 0 from Body and from Glass.
  for (const auto& [key, part] : read.Pairs()) weight += part.weight * static_cast<int>(key);
  EXPECT_EQ(weight, 4);

  EnumArray<std::shared_ptr<PaintedPart>, Layer> shared;
  shared[Layer::Glass] = std::make_shared<PaintedPart>();
  const IReadOnlyEnumArray<std::shared_ptr<Part>, Layer> readShared = shared;
  EXPECT_EQ(readShared[Layer::Glass], shared[Layer::Glass]);
  EXPECT_EQ(readShared[Layer::Body], nullptr);
}

TEST(EnumParserTest, ReadsNamesAndNumbers) {
  for (const char* text : {"Wheels", "wheels", " WHEELS", "1"})
    EXPECT_EQ(EnumParser<Layer>::TryParse(text), Layer::Wheels);
  EXPECT_EQ(EnumParser<Layer>::Parse("", Layer::Glass), Layer::Glass);
  try {
    EnumParser<Layer>::Parse("Wings");
    FAIL();
  } catch (const engine::ArgumentError& error) {
    EXPECT_EQ(error.Message(), "'Wings' is not a valid value for enum Layer");
  }
}

TEST(SparsedlistTest, GrowsWhereSomethingIsWritten) {
  Sparsedlist<int> list;
  // Reading outside the list answers 0 and doesn't make it grow.
  EXPECT_EQ(list[5] + list[-1] + list.Count(), 0);
  list.Set(2, 7);
  // Set gives 0,0,7; this insert fills up to 0,0,7,0,0,8, and the next one moves everything back
  // by one.
  list.Insert(5, 8);
  list.Insert(0, 9);
  EXPECT_EQ(engine::ToJson(list), R"({"_list":[9,0,0,7,0,0,8]})");
  EXPECT_TRUE(list.Remove(7));
  EXPECT_EQ(list.IndexOf(0), 1);
  // Six items are left after the removal, so 5 is the last index.
  EXPECT_THROW(list.RemoveAt(6), engine::ArgumentOutOfRangeError);
  EXPECT_THROW(list.Set(-1, 0), engine::ArgumentOutOfRangeError);
  EXPECT_THROW(list.Insert(-1, 0), engine::ArgumentOutOfRangeError);
}

TEST(TypeExtensionsTest, KnowsWhatDataCanHold) {
  struct Unknown {};
  static_assert(IsEngineSerialized<std::vector<std::vector<float>>>() && IsEngineSerialized<Layers>());
  static_assert(!IsEngineSerialized<Unknown>() && !IsEngineSerialized<std::vector<Unknown*>>());
}

}  // namespace
}  // namespace vantor
