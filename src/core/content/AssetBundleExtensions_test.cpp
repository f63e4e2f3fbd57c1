/*
 * Mounts a temporary folder with one text file as content and looks up assets in it, both at once
 * and by request. The results show that the answer tells of existence, while the pointer tells
 * whether something was loaded.
 */
#include "core/content/AssetBundleExtensions.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/Testing.h"
#include "engine/system/Testing.h"

namespace vantor {
namespace {

TEST(AssetBundleExtensionsTest, TellsWhetherAnAssetIsThere) {
  const engine::TestFolder folder;
  std::filesystem::create_directories(folder / "texts");
  // The folder "texts" serves as the bundle, and the asset's name leaves out the ending ".txt".
  std::ofstream(folder / "texts/Hello.txt") << "Good morning";
  engine::TestApp test;
  engine::Content::Current().Mount(folder);

  engine::Ptr<engine::TextAsset> text;
  ASSERT_TRUE(TryGetObject("texts", "Hello", text));
  EXPECT_EQ(text->text, "Good morning");
  EXPECT_FALSE(TryGetObject("texts", "Bye", text));
  EXPECT_EQ(text, nullptr);
  engine::Ptr<engine::Template> other;
  // The asset exists but is a text and no template, so the answer is true and the pointer null.
  EXPECT_TRUE(TryGetObject("texts", "Hello", other));
  EXPECT_EQ(other, nullptr);

  engine::Ptr<engine::AssetLoad> request;
  EXPECT_FALSE(TryGetObjectAsync("texts", "Bye", request));
  EXPECT_EQ(request, nullptr);
  EXPECT_TRUE(TryGetObjectAsync("texts", "Hello", request));
  EXPECT_TRUE(test.Await(request->Done()));
}

}  // namespace
}  // namespace vantor
