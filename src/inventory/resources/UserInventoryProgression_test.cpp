/*
 * Follows one inventory through changes, listeners and a round trip by its stored text, including
 * a removal of more than there is.
 */
#include "inventory/resources/UserInventoryProgression.h"

#include <gtest/gtest.h>

namespace vantor {
namespace {

TEST(UserInventoryProgressionTest, TokensComeAndGoAndAreStored) {
  UserInventoryProgression saved;
  saved.Load(R"({"items": [{"resourceId": "gold", "quantity": 3}]})");
  std::vector<std::pair<std::string, int>> heard;
  const auto any =
      saved.RegisterToAnyItemChange([&](const std::string& token, int amount) { heard.emplace_back(token, amount); });
  const auto gold = saved.RegisterToItemChange("gold", [&](int amount) { heard.emplace_back("only gold", amount); });
  // Takes 5 from 3: the count stops at 0, yet both listeners hear -5.
  saved.RemoveToken("gold", 5);
  saved.AddToken("gems", 2);
  EXPECT_EQ(heard, (std::vector<std::pair<std::string, int>>{{"gold", -5}, {"only gold", -5}, {"gems", 2}}));
  // A token that fell to 0 keeps its record, so HasToken still finds it.
  EXPECT_TRUE(saved.HasToken("gold"));
  EXPECT_FALSE(saved.HasToken("silver"));
  EXPECT_TRUE(saved.IsDirty());

  UserInventoryProgression loaded;
  // Serializing also clears the dirty flag, which the next line relies on.
  loaded.Load(saved.GetSerializedData());
  EXPECT_FALSE(saved.IsDirty());
  EXPECT_EQ(loaded.GetTokenCount("gold"), 0);
  EXPECT_EQ(loaded.GetTokenCount("gems"), 2);
}

}  // namespace
}  // namespace vantor
