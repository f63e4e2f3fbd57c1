/*
 * Checks how parameters replace each other, how events are named and numbered, and what their
 * texts look like. The object tests make a TestApp first, because the event constructors read the
 * current App and its preferences. Lists are compared as one text, so their order is checked too.
 */
#include "framework/analytics/AnalyticsObject.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "framework/analytics/StringHarmonization.h"

namespace vantor {
namespace {

std::string TextOf(const ParametersList& list) {
  std::string text;
  // Each entry ends in a space, also the last, which the expected texts must include.
  for (const auto& [key, value] : list) text += key + "=" + value + " ";
  return text;
}

TEST(AnalyticsContextTest, AParameterReplacesWhatHasItsName) {
  ParametersList list;
  EXPECT_TRUE(AddParameter(list, "level", 3));
  EXPECT_TRUE(AddParameter(list, "Level", 0.5f));
  // The number 3 was stored as the text "3", so this is no change.
  EXPECT_FALSE(AddParameter(list, "level", "3"));
  EXPECT_FALSE(AddParameter(list, "level", 4, MODE::KEEP_EXISTING));
  EXPECT_FALSE(AddParameter(list, "level", std::optional<std::string>()));
  // The free function accepts an empty text, while the context below leaves such an entry out.
  EXPECT_TRUE(AddParameter(list, "place", ""));
  EXPECT_EQ(TextOf(list), "level=3 Level=0.5 place= ");
  EXPECT_TRUE(AddParameter(list, "level", 4));
  // An empty text does not count as something to keep, so the new value wins even in this mode.
  EXPECT_TRUE(AddParameter(list, "place", true, MODE::KEEP_EXISTING));
  EXPECT_EQ(TextOf(list), "Level=0.5 level=4 place=True ");

  AnalyticsContext context{{"level", 4}, {"", 1}, {"place", ""}, {"place", true}, {"Level", 0.5}};
  EXPECT_EQ(TextOf(context.Attributes()), "level=4 place=True Level=0.5 ");
  EXPECT_EQ(context["place"], "True");
  EXPECT_EQ(context["Place"], std::nullopt);
  EXPECT_TRUE(context.IsSame({{"Level", 0.5}, {"level", 4}, {"place", true}}));
  EXPECT_FALSE(context.IsSame({{"Level", 0.5}, {"level", 5}, {"place", true}}));
}

TEST(AnalyticsObjectTest, NamesAreInLowerSnakeCase) {
  EXPECT_EQ(ToLowerSnakeCase("Open Menu-2"), "open_menu-2");
  engine::TestApp test;
  UserEvent event("Level End", 2, {{"Score", 1}, {"score", 2}});
  event.Attributes().push_back({"Country", "FR"});
  event.Normalize(true);
  EXPECT_EQ(event.Key(), "level_end");
  // Both scores remain, since they had different names when the context was built.
  EXPECT_TRUE(TextOf(event.Parameters()).starts_with("score=1 score=2 occurence=1 system_session_id="));
  EXPECT_TRUE(TextOf(event.Parameters()).ends_with(" is_fresh_install=True id=" + event.Id() + " "));
  EXPECT_EQ(TextOf(event.Attributes()), "Country=FR ");

  const auto clone = event.Clone();
  EXPECT_EQ(clone->Id(), event.Id());
  EXPECT_TRUE(clone->HasBeenNormalized());
  EXPECT_EQ(TextOf(clone->Parameters()), TextOf(event.Parameters()));
  EXPECT_TRUE(clone->Attributes().empty());

  const UserEvent second("Level End", 1, {});
  // The clone in between was not counted, so this is the second occurrence.
  EXPECT_TRUE(TextOf(second.Parameters()).starts_with("occurence=2 "));
  EXPECT_NE(second.Id(), event.Id());
}

TEST(AnalyticsObjectTest, TellsWhatItIs) {
  engine::TestApp test;
  const IapRevenueEvent purchase({.unitPrice = 0.99, .quantity = 2, .currency = "EUR"}, {});
  // The price is a double that was narrowed to float, hence the comparison with a tolerance.
  EXPECT_FLOAT_EQ(purchase.EventValue(), 1.98f);
  EXPECT_EQ(purchase.ToString(),
            "IapRevenueEvent with eventName \"succeed purchase\", revenue \"1.98\", currency \"EUR\", real time since "
            "startup \"0\" and parameters [" +
                purchase.GetParametersString() + "].");
  UserProperties properties;
  // Properties carry the counter but none of the session's parameters, which only user events add.
  EXPECT_EQ(properties.ToString(), "UserProperties with values : \"{occurence:1}\".");
}

}  // namespace
}  // namespace vantor
