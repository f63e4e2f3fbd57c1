/*
 * Checks the messages that ZelalyticsController makes of records: which pairs reach the data,
 * which attributes give way when there are too many, and where long ones are cut. The tests build
 * their records through the local MessageOf and read the resulting JSON, with DataOf undoing the
 * Base64.
 */
#include "analytics/inhouse/ZelalyticsController.h"

#include <gtest/gtest.h>

#include "engine/base/Base64.h"

namespace vantor {
namespace {

std::string DataOf(const JSONObject& message) { return engine::FromBase64(message["data"].Value()).value(); }

// Parameters come first and attributes second, in the order of the record's own fields.
JSONObject MessageOf(ParametersList parameters, ParametersList attributes) {
  return ZelalyticsController::GenerateMessageAttributesFromList({std::move(parameters), std::move(attributes)});
}

TEST(ZelalyticsControllerTest, DataHasTheFirstTextOfEachNameAndNothingEmpty) {
  const ParametersList list = {{"a", "1"}, {"custom_b", "2"}, {"c", ""}, {"", "3"}, {"a", "4"}, {"d", "5\n"}};
  const JSONObject message = MessageOf(list, {{"x", "y"}});
  EXPECT_EQ(message["attributes"].ToString(), R"({"x":"y"})");
  // "d" stands first because the list is reversed before it fills the object; "a" is then set to
  // "4" and overwritten with "1".
  EXPECT_EQ(DataOf(message), R"({"d":"5\n","a":"1"})");
  // Without parameters the attributes are the data.
  const JSONObject bare = MessageOf({}, {{"x", "y"}, {"custom_b", "2"}});
  EXPECT_EQ(bare["attributes"].ToString(), R"({"x":"y"})");
  EXPECT_EQ(DataOf(bare), R"({"x":"y"})");
}

TEST(ZelalyticsControllerTest, TooManyAttributesLoseTheLastThatCanGo) {
  ParametersList attributes;
  // 95 and the 5 protected ones make 100, three too many. The search from the end passes over the
  // protected ones and removes "94", "93" and "92".
  for (int i = 0; i < 95; ++i) attributes.push_back({std::to_string(i), "v"});
  for (const char* key : {"id", "name", "date", "user_id", "platform"}) attributes.push_back({key, "v"});
  const JSONObject kept = MessageOf({{"a", "1"}}, attributes)["attributes"].AsObject();
  EXPECT_EQ(kept.Count(), 97);
  EXPECT_TRUE(kept.Has("91") && kept.Has("id") && kept.Has("platform"));
  EXPECT_FALSE(kept.Has("92"));
}

TEST(ZelalyticsControllerTest, LongAttributesEndWithAWholeCharacter) {
  const auto repeat = [](std::string_view text, int times) {
    std::string all;
    for (int i = 0; i < times; ++i) all += text;
    return all;
  };
  const std::string train = "\U0001F682";  // two units
  // "é" takes two bytes but one unit, so 800 of them fit although they are 1600 bytes. 400 trains
  // are exactly 800 units; with an "x" before them the last train has to go.
  const JSONNode attributes = MessageOf({{"a", "1"}}, {{"fits", repeat("é", 800)},
                                                       {"long", repeat("é", 801)},
                                                       {"trains", repeat(train, 400)},
                                                       {"more", "x" + repeat(train, 400)}})["attributes"];
  EXPECT_EQ(attributes["fits"].Value(), repeat("é", 800));
  EXPECT_EQ(attributes["long"].Value(), repeat("é", 800));
  EXPECT_EQ(attributes["trains"].Value(), repeat(train, 400));
  EXPECT_EQ(attributes["more"].Value(), "x" + repeat(train, 399));
  // Names only what was cut, in the order of the attributes.
  EXPECT_EQ(attributes["trimmed_attributes"].Value(), "long;more");
}

}  // namespace
}  // namespace vantor
