/*
 * Checks the search for classes, the making of instances and the short names on two small
 * families, rules and settings. Each test that needs the registry fills it after creating its own
 * TestApp, and the order in Add matters, because results come back in it. Some rules can't be made
 * on purpose, to tell the forgiving way of making instances from the strict one.
 */
#include "core/types/TypeReflection.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"
#include "engine/content/DataAsset.h"
#include "engine/types/Describe.h"

using namespace engine;

namespace vantor {

using engine::Shared, engine::TypeBuilder;

class IRule {
 public:
  virtual ~IRule() = default;
  virtual std::string Id() const = 0;
};
// Leaves Id without a body and so stays abstract: it is registered, but no instance of it is
// attempted.
class Rule : public Shared, public IRule {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Rule>().Base<IRule>(); }
};

// The number becomes the Id, which shows in the results which class was made.
template <int kind>
class RuleOf : public Rule {
 public:
  // The `template` keyword is needed because the type before it depends on the template parameter.
  static void Describe(TypeBuilder& type) { type.Class<RuleOf>().template Base<Rule>(); }
  std::string Id() const override { return std::to_string(kind); }
};
class FailingRule : public RuleOf<3> {
 public:
  static void Describe(TypeBuilder& type) { type.Class<FailingRule>().Base<RuleOf<3>>(); }
  FailingRule() { throw engine::InvalidOperationError("No rule today."); }
};
// Its only constructor wants an argument, so it can't be made from its description alone.
class RuleWithArgument : public RuleOf<4> {
 public:
  static void Describe(TypeBuilder& type) { type.Class<RuleWithArgument>().Base<RuleOf<4>>(); }
  explicit RuleWithArgument(int) {}
};
// Has nothing to do with IRule and mustn't turn up among the rules. Inner serves the test of names
// with an outer class.
class Bystander : public Shared {
 public:
  struct Inner {
    static void Describe(TypeBuilder& type) { type.Class<Inner>(); }
  };
  static void Describe(TypeBuilder& type) { type.Class<Bystander>(); }
};

class Settings : public engine::DataAsset {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Settings>().Base<DataAsset>(); }
};
template <int kind>
class SettingsOf : public Settings {
 public:
  static void Describe(TypeBuilder& type) { type.Class<SettingsOf>().template Base<Settings>(); }
};

TEST(TypeReflectionTest, MakesOneOfEachThatCanBeMade) {
  engine::TestApp test;
  // The two that fail stand between RuleOf<1> and RuleOf<2>, so finding the latter shows that a
  // failure doesn't end the loop.
  engine::TypeRegistry::Current()
      .Add<Rule, RuleOf<1>, FailingRule, RuleWithArgument, Bystander, RuleOf<2>, Bystander::Inner>();
  const auto rules = GetInstances<IRule>();
  ASSERT_EQ(rules.size(), 2u);
  EXPECT_EQ(rules[0]->Id() + rules[1]->Id(), "12");
  // One entry for each class that failed; the abstract Rule is passed over without one.
  ASSERT_EQ(test.log.size(), 2u);
  EXPECT_TRUE(test.Logged("No rule today.", engine::LogKind::Exception));
  EXPECT_TRUE(test.Logged("RuleWithArgument can't be made", engine::LogKind::Exception));
  EXPECT_NE(GetInstances<IRule>()[0], rules[0]);
  // Here the exception of FailingRule, the first that can't be made, reaches the caller.
  EXPECT_THROW(GetClassesThatImplementsInterface<IRule>(), engine::InvalidOperationError);
  EXPECT_EQ(GetClassesThatInheritFrom<Bystander>().size(), 1u);  // the class itself counts

  // RuleOf<9> isn't registered and only stands for its template. The two found are FailingRule and
  // RuleWithArgument, whose direct bases are RuleOf<3> and RuleOf<4>.
  EXPECT_EQ(GetTypesThatImplementsGenericClass(engine::TypeInfoOf<RuleOf<9>>()).size(), 2u);
  EXPECT_TRUE(IsSubclassOfRawGeneric(engine::TypeInfoOf<FailingRule>(), engine::TypeInfoOf<RuleOf<9>>()));
  // Rule is the base of the template, and the search goes upwards from it.
  EXPECT_FALSE(IsSubclassOfRawGeneric(engine::TypeInfoOf<Rule>(), engine::TypeInfoOf<RuleOf<9>>()));
}

TEST(TypeReflectionTest, GivesAnAssetForEachClass) {
  engine::TestApp test;
  engine::TypeRegistry::Current().Add<Settings, SettingsOf<1>, SettingsOf<2>>();
  const Ptr<engine::DataAsset> first = engine::New<SettingsOf<1>>();
  // Settings is left out as the base itself and SettingsOf<1> because the caller has one, which
  // leaves SettingsOf<2>.
  const auto assets = GetScriptableInstances(engine::TypeInfoOf<Settings>(), {first});
  ASSERT_EQ(assets.size(), 1u);
  EXPECT_TRUE(engine::As<SettingsOf<2>>(assets[0]));
}

TEST(TypeReflectionTest, SimpleNames) {
  EXPECT_EQ(GetSimpleName(engine::TypeInfoOf<Bystander::Inner>()), "Inner");
  EXPECT_EQ(GetSimpleName(engine::TypeOf<std::vector<Bystander::Inner>>()), "List<Inner>");
  EXPECT_EQ(GetSimpleName(engine::TypeOf<float>()), "float");
}

}  // namespace vantor
