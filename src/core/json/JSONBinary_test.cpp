#include "core/json/JSONBinary.h"

#include <gtest/gtest.h>

#include "engine/base/Error.h"

namespace vantor {
namespace {

TEST(JSONBinaryTest, WritesAndReads) {
  EXPECT_EQ(Serialize(JSONObject{{"a", true}}), std::string("\x02\x01\0\0\0\x01"
                                                            "a\x06\x01",
                                                            9));
  const JSONNode node =
      JSONNode::Parse(R"({"a":[1.5,"x",false,{}],"long":")" + std::string(300, 'x') + R"(","nested":{"b":-3}})");
  const std::string bytes = Serialize(node);
  EXPECT_EQ(Deserialize(bytes).ToString(), node.ToString());
  EXPECT_EQ(LoadFromBase64(SaveToBase64(node)).ToString(), node.ToString());
  // Cut off anywhere it is refused.
  for (size_t size = 0; size < bytes.size(); ++size) {
    EXPECT_THROW(Deserialize(std::string_view(bytes).substr(0, size)), engine::FormatError) << size;
  }
}

TEST(JSONBinaryTest, RefusesWhatIsNoTree) {
  EXPECT_THROW(LoadFromBase64("*"), engine::FormatError);
  EXPECT_THROW(Deserialize("\x03\xFF\xFF\xFF\xFF\xFF\xFF"), engine::FormatError);
  std::string deep;
  for (int i = 0; i < 100'000; ++i) deep.append("\x01\x01\0\0\0", 5);
  EXPECT_THROW(Deserialize(deep), engine::InvalidOperationError);
  try {
    Deserialize("\x08");
    ADD_FAILURE();
  } catch (const engine::FormatError& error) {
    EXPECT_EQ(error.Message(), "Error deserializing JSON. Unknown tag: Binary");
  }
}

}  // namespace
}  // namespace vantor
