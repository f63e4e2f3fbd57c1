/*
 * Checks how the saved items get, keep and lose their places, and that a save survives being
 * written and read again. One progression is loaded from text, changed step by step and then
 * loaded into a second one.
 */
#include "loadout/items/LoadoutProgression.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"

namespace vantor {
namespace {

// Leaves order at 0, so that the places seen below come from SetItem.
LoadoutItem At(const char* id, int level) { return {.id = id, .persistentLevel = level}; }

TEST(LoadoutProgressionTest, WhatIsNewGoesToTheEndAndWhatIsLostLeavesItsPlace) {
  engine::TestApp test;
  LoadoutProgression saved;
  // The first "van" is replaced, yet its order 9 remains the highest, so "lamp" gets 10.
  saved.LoadData(R"({"_items": {"_items": [
    {"id": "van", "unlocked": true, "persistentLevel": 1, "order": 9},
    {"id": "tea", "persistentLevel": 1, "order": 4},
    {"id": "van", "unlocked": true, "persistentLevel": 2, "order": 3}]}})");
  EXPECT_EQ(saved.GetItem("van").persistentLevel, 2) << "the later one counts";
  const auto store = [&](const LoadoutItem& item) {
    saved.SetItem(item);
    return saved.GetItem(item.id).order;
  };
  saved.SetItem(saved.GetItem("tea"));
  // Equal to the blank item that GetItem makes for an unknown id.
  saved.SetItem(At("none", 0));
  EXPECT_FALSE(saved.IsDirty()) << "nothing has changed";
  const int first = store(At("lamp", 1));
  EXPECT_EQ(first, 10);
  // The order has to be passed along: an owned item would otherwise move to 0.
  EXPECT_EQ(store({.id = "lamp", .persistentLevel = 2, .order = first}), first);
  EXPECT_TRUE(saved.IsDirty());
  EXPECT_EQ(store(At("lamp", 0)), -1);
  EXPECT_EQ(store(At("oil", 1)), 11) << "places aren't given again";

  LoadoutProgression loaded;
  loaded.LoadData(saved.GetSerializedData());
  EXPECT_EQ(loaded.GetItem("oil"), saved.GetItem("oil"));
  // 2 for "van", 1 for "tea", 1 for "oil" and 0 for the lost "lamp".
  EXPECT_EQ(loaded.GetOwnedUpgradesCount(), 4);
  EXPECT_NE(saved.GetSerializedData().find(R"("_items":{"_items":[{"id":"van","unlocked":true,"persistentLevel":2,)"),
            std::string::npos);
}

}  // namespace
}  // namespace vantor
