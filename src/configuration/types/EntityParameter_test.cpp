/*
 * Checks that parameters are compared by exact name, stored by name and found only if the game
 * declares them, and that a base value notices a new name.
 */
#include "configuration/types/EntityParameter.h"

#include <gtest/gtest.h>

#include "configuration/types/EntityParameterBaseValue.h"
#include "configuration/types/EntityParameters.h"
#include "engine/types/Describe.h"

namespace vantor {
namespace {

struct Holder {
  static void Describe(engine::TypeBuilder& type) { type.Class<Holder>().Field("parameter", &Holder::parameter); }
  EntityParameter parameter;
};

TEST(EntityParameterTest, ParametersOfOneNameAreTheSame) {
  // Built without the permanent flag, yet equal to the game's own: the flag belongs to each object
  // and plays no part in the comparison.
  const EntityParameter own("DAMAGE");
  EXPECT_EQ(own, EntityParameters::DAMAGE);
  EXPECT_EQ(own.Name(), "DAMAGE");
  EXPECT_FALSE(own.Permanent());
  EXPECT_TRUE(EntityParameters::DAMAGE.Permanent());
  // Names differ by case.
  EXPECT_NE(own, EntityParameter("damage"));
  EXPECT_EQ(own.ToString(), "DAMAGE:(" + std::to_string(own.Index()) + ")");

  // No name and an empty name both give the invalid index -1.
  EXPECT_FALSE(EntityParameter().IsValid());
  EXPECT_FALSE(EntityParameter("").IsValid());
  EXPECT_EQ(EntityParameter("").Index(), -1);
}

TEST(EntityParameterTest, OnlyTheGamesOwnAreFoundByName) {
  ASSERT_NE(EntityParameters::Find("PUSHING_RESISTANCE_HIT_FRACTION"), nullptr);
  EXPECT_EQ(*EntityParameters::Find("PUSHING_FORCE"), EntityParameters::PUSHING_FORCE);
  EXPECT_EQ(EntityParameters::Find("attack"), nullptr);
  // Creating a parameter gives its name an index but doesn't add it to the list that Find
  // searches.
  const EntityParameter custom("SPRINKLES");
  EXPECT_EQ(EntityParameters::Find(custom.Name()), nullptr);
}

TEST(EntityParameterTest, IsStoredByName) {
  EXPECT_EQ(engine::FromJson<Holder>(R"({"parameter": {"_name": "RANGE"}})").parameter, EntityParameters::RANGE);
  // The former key must go on being read, while writing uses the new one.
  EXPECT_EQ(engine::FromJson<Holder>(R"({"parameter": {"Name": "RANGE"}})").parameter, EntityParameters::RANGE);
  EXPECT_EQ(engine::ToJson(Holder{EntityParameters::RANGE}), R"({"parameter":{"_name":"RANGE"}})");
}

TEST(EntityParameterTest, ABaseValueFollowsItsName) {
  EntityParameterBaseValue value("RANGE", 20);
  // This first lookup fills the cache, so the one after the JSON shows that a changed name
  // replaces it. The JSON has no Value, so 20 stays.
  EXPECT_EQ(value.Resolved(), EntityParameters::RANGE);
  engine::FromJsonOver(R"({"Parameter": "AMMO"})", value);
  EXPECT_EQ(value.Resolved(), EntityParameters::AMMO);
  EXPECT_EQ(value.Value, 20);
}

}  // namespace
}  // namespace vantor
