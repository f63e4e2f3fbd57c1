/*
 * Tests that names get steady numbers in the order of first use, that wrong questions only reach
 * the log, and that threads agree on the numbers.
 */
#include "core/values/KeyToIndexMapper.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Testing.h"

namespace vantor {
namespace {

TEST(KeyToIndexMapperTest, NumbersNamesInTheOrderOfFirstUse) {
  // Each type has its own numbering, which lasts as long as the process. Types local to the test
  // keep other tests from taking numbers here.
  struct Stats {};
  struct Others {};
  using Mapper = KeyToIndexMapper<Stats>;
  EXPECT_EQ(Mapper::NameToIndex("Speed"), 0);
  EXPECT_EQ(Mapper::NameToIndex("Armor"), 1);
  EXPECT_EQ(Mapper::NameToIndex("Speed"), 0);
  // Letter case counts, so this is a new name.
  EXPECT_EQ(Mapper::NameToIndex("speed"), 2);
  EXPECT_EQ(Mapper::Count(), 3);
  EXPECT_EQ(Mapper::IndexToName(1), "Armor");
  EXPECT_EQ(KeyToIndexMapper<Others>::NameToIndex("Armor"), 0);
}

TEST(KeyToIndexMapperTest, WrongNamesAndIndicesAreToldAndChangeNothing) {
  engine::TestApp test;
  KeyIndices indices;
  indices.NameToIndex("Speed");
  EXPECT_EQ(indices.NameToIndex(""), -1);
  EXPECT_TRUE(test.Logged("Mapper: Name is null or empty", engine::LogKind::Error));
  // With one name known, these are the nearest indices outside on either side.
  for (const int index : {-1, 1}) {
    test.log.clear();
    EXPECT_EQ(indices.IndexToName(index), "");
    EXPECT_TRUE(test.Logged("Mapper: Index is out of range", engine::LogKind::Error));
  }
  // Neither the empty name nor the wrong indices have added an entry.
  EXPECT_EQ(indices.Count(), 1);
}

TEST(KeyToIndexMapperTest, ThreadsThatAskForTheSameNamesGetTheSameIndices) {
  KeyIndices indices;
  const auto ask = [&indices](int(&found)[500]) {
    for (int i = 0; i < 500; ++i) found[i] = indices.NameToIndex("name" + std::to_string(i));
  };
  int here[500], there[500];
  std::thread other([&] { ask(there); });
  ask(here);
  other.join();
  // Whichever thread asks first for a name sets its number, so the numbers may differ from i but
  // must be equal in both lists.
  EXPECT_TRUE(std::equal(here, here + 500, there));
  EXPECT_EQ(indices.Count(), 500);
}

}  // namespace
}  // namespace vantor
