#include "core/json/JSONExtensions.h"

#include <gtest/gtest.h>

#include "core/json/JSONBasedClass.h"
#include "core/values/OrderedMap.h"
#include "engine/types/ValueTypes.h"

namespace vantor {
namespace {

using engine::Value;

TEST(JSONExtensionsTest, ConvertsMaps) {
  JSONObjectClass record;
  record.Init(JSONObject{{"b", 1}});
  const OrderedMap<std::string, JSONNode> nodes{
      {"typ", "JWT"}, {"iat", 1735689600}, {"none", nullptr}, {"record", record}};
  EXPECT_EQ(ConvertToJson(nodes).ToString(), R"({"typ":"JWT","iat":1735689600,"record":{"b":1}})");

  const OrderedMap<std::string, Value> boxed{{"z", Value::Of(1.5f)},
                                             {"y", Value::Of(int64_t{7})},
                                             {"none", Value()},
                                             {"x", Value::Of(true)},
                                             {"text", Value::Of(std::string("t"))}};
  EXPECT_EQ(ConvertToJson(boxed).ToString(), R"({"z":1.5,"y":7,"x":true,"text":"t"})");
  EXPECT_EQ(ConvertToSafeStringJSON(boxed).ToString(), R"({"z":"1.5","y":"7","x":"True","text":"t"})");
}

TEST(JSONExtensionsTest, MergesObjects) {
  const JSONObject objects[] = {{{"a", 1}, {"b", 2}}, {{"c", 3}, {"a", 4}}};
  EXPECT_EQ(Merge(objects).ToString(), R"({"a":4,"b":2,"c":3})");

  const char* target = R"({"a":1,"o":{"x":1},"l":[1,{"p":1}]})";
  const char* source = R"({"a":2,"n":3,"o":{"x":2,"y":3},"l":[5,{"p":2,"q":3},6]})";
  const std::pair<bool, const char*> cases[] = {{false, R"({"a":1,"o":{"x":1,"y":3},"l":[1,{"p":1,"q":3},5,6],"n":3})"},
                                                {true, R"({"a":2,"o":{"x":2,"y":3},"l":[5,{"p":2,"q":3},6],"n":3})"}};
  for (const auto& [overwrite, merged] : cases) {
    const JSONObject to = JSONNode::Parse(target).AsObject();
    EXPECT_EQ(DeepMerge(to, JSONNode::Parse(source).AsObject(), overwrite).ToString(), merged);
  }
}

}  // namespace
}  // namespace vantor
