/*
 * Checks which loads the preloader starts, how many uses it holds and when it gives them up, with
 * a gate that decides when a load ends.
 */
#include "assets/address/AddressableAssetsPreloader.h"

#include <gtest/gtest.h>

#include "assets/address/Testing.h"

namespace vantor {
namespace {

using namespace engine;

class PreloaderTest : public testing::Test {
 protected:
  PreloaderTest() {
    for (const char* name : {"music/One.txt", "music/Two.txt", "Three.txt"}) test.Put(name, "x");
    test.Mount();
  }
  TestAssets test;
  Ptr<AddressableAssetsPreloader> preloader = New<AddressableAssetsPreloader>();
};

TEST_F(PreloaderTest, KeepsTheUnionOfItsAddressesUntilItIsCleared) {
  const auto first = preloader->PreLoadAssetsAsync({"music", "music/One", "nowhere"});
  // "music" already covers "music/One", which is therefore loaded once. The unknown address is
  // tried as well, so that its failure gets logged.
  EXPECT_EQ(test.gate->Waiting(), (std::vector<std::string>{"music/One", "music/Two", "nowhere"}));
  test.gate->Release("music/One");
  test.gate->Fail("nowhere");
  EXPECT_FALSE(first.IsCompleted());
  test.gate->Release("music/Two");
  EXPECT_TRUE(first.IsCompletedSuccessfully());
  bool called = false;
  preloader->PreLoadAssets({"music/One"}, [&] { called = true; });
  // The asset is loaded already, so the callback comes before the call returns.
  EXPECT_TRUE(called);
  preloader->PreLoadAssets({"music/One"}, nullptr);
  EXPECT_TRUE(test.Logged("callback", LogKind::Exception));
  // One use for each of the three calls, including the one whose callback was missing.
  EXPECT_EQ(test.UseCount("music/One"), 3);
  preloader->Clear();
  preloader->Clear();
  EXPECT_EQ(test.UseCount("music/One"), 0);
  EXPECT_TRUE(test.Logged("Loading nowhere failed"));
}

TEST_F(PreloaderTest, WhatStillLoadsGoesOnWithoutItsWaitersAndEndsWithThePreloader) {
  const TaskCompletionSource<> enough;
  const auto waiting = preloader->PreLoadAssetsAsync({"Three"}, enough.GetTask());
  // Ends the waiting while "Three" is still held at the gate.
  enough.SetResult();
  EXPECT_TRUE(waiting.IsCompleted());
  // Starts a load of its own beside the first, and the gate has to be released for each.
  const auto second = preloader->PreLoadAssetsAsync({"Three"});
  test.gate->Release("Three");
  EXPECT_EQ(test.UseCount("Three"), 1);
  // Dropping the last reference clears the preloader while the second load is under way. Its task
  // still ends well, and no use remains.
  preloader = nullptr;
  test.gate->Release("Three");
  EXPECT_TRUE(second.IsCompletedSuccessfully());
  EXPECT_EQ(test.UseCount("Three"), 0);
  EXPECT_FALSE(Content::Current().IsLoaded("Three"));
}

}  // namespace
}  // namespace vantor
