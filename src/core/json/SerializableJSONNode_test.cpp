/*
 * Checks which kind of node a stored text becomes, and that nodes come through a record's JSON
 * unchanged.
 */
#include "core/json/SerializableJSONNode.h"

#include <gtest/gtest.h>

#include "engine/types/Describe.h"
#include "engine/types/Records.h"

namespace vantor {
namespace {

// The cases include blanks and a sign around a number, a capital in a boolean, and a text that
// only begins with a number. No text gives null, whereas an empty one is a string.
TEST(SerializableJSONNodeTest, ReadsTheKindFromTheText) {
  const std::pair<std::optional<std::string>, JSONNODE_TYPE> cases[] = {
      {std::nullopt, JSONNODE_TYPE::NullValue}, {"", JSONNODE_TYPE::String},
      {R"({"a":1})", JSONNODE_TYPE::Object},    {"[1]", JSONNODE_TYPE::Array},
      {" +12 ", JSONNODE_TYPE::Number},         {"1e3", JSONNODE_TYPE::Number},
      {"True", JSONNODE_TYPE::Boolean},         {"12 wagons", JSONNODE_TYPE::String}};
  for (const auto& [text, tag] : cases) {
    EXPECT_EQ(SerializableJSONNode(text).ToJSONNode().Tag(), tag) << text.value_or("none");
  }
}

struct Record {
  static void Describe(engine::TypeBuilder& type) { type.Class<Record>().Field("extra", &Record::extra); }
  SerializableJSONNode extra;
};

TEST(SerializableJSONNodeTest, SurvivesInARecord) {
  for (const JSONNode& node :
       {JSONNode(JSONObject{{"a", JSONArray{1, "x"}}}), JSONNode("two words"), JSONNode(0.5), JSONNode()}) {
    const Record record{SerializableJSONNode::FromJSONNode(node)};
    const auto read = engine::FromJson<Record>(engine::ToJson(record));
    // Nodes are compared by their compact text, so kind and content both count: a string has
    // quotes there.
    EXPECT_EQ(read.extra.ToJSONNode().ToString(), node.ToString());
    EXPECT_EQ(read.extra.IsNull(), node == nullptr);
  }
}

}  // namespace
}  // namespace vantor
