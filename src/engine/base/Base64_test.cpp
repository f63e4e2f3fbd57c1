/*
 * Checks known pairs in both directions, then texts that must be refused.
 */
#include "engine/base/Base64.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Base64Test, WritesAndReads) {
  // The last pair yields the values 62 and 63, the two signs of the alphabet.
  const std::pair<std::string, const char*> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}, {"\xFB\xFF\xFE", "+//+"}};
  for (const auto& [bytes, text] : cases) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
  }
  EXPECT_EQ(FromBase64(" Zm\r\n9v "), "foo");
  // Padding missing, short, too long, in the middle or alone, and foreign letters.
  for (const char* text : {"Zg", "Zg=", "Z===", "Zg==Zg==", "Zm9*", "Zm-_", "===="}) {
    EXPECT_EQ(FromBase64(text), std::nullopt) << text;
  }
}

}  // namespace
}  // namespace engine
