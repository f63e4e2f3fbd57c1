/*
 * Builds entities from JSON, lets frames pass and reads what the weapon components did to
 * animators, parameters and positions. One test drives speed, stun and shots of a single enemy;
 * the other adds an enemy later and checks that the guard's components respond to it.
 */
#include <gtest/gtest.h>

#include "engine/motion/Animator.h"
#include "entities/weapons/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

class EntityAnimationSpeedTest : public testing::Test {
 protected:
  // Each test also fails if anything is still logged at its end. The text after << is evaluated
  // only on failure, so an empty log is never indexed.
  ~EntityAnimationSpeedTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }
  TestWeapons test;
};

TEST_F(EntityAnimationSpeedTest, AnimatorsHearOfSpeedStunsAndShots) {
  EntityController& rat = test.Make("Rat", "ENEMY", {}, R"({"type": "vantor.EntityAnimationSpeed"},
      {"type": "vantor.EntityAttackAnimation", "m_attackTypesCount": 3})",
                                    R"(, "children": [{"components": [{"type": "vantor.SimulationPausableAnimator"},
        {"type": "engine.Animator", "graph": {"parameters":
          [{"name": "Speed", "kind": "Float"}, {"name": "Attack"}, {"name": "AttackIndex", "kind": "Int"}],
          "layers": [{"states": [{"name": "Walk"}]}]}}]}])");
  const Ref<Animator> animator = rat.View()->GetInChildren<Animator>();
  rat.SetParameter(P::MAX_SPEED, 10);
  // With a maximum of 10, 5 shows 0.5 and 40 is clamped to 1. -2.5 shows 0.25, since the sign
  // comes from the agent's velocity and not from the parameter.
  for (const auto& [speed, shown] : {std::pair{5.f, 0.5f}, {-2.5f, 0.25f}, {40, 1}, {0, 0}}) {
    rat.SetParameter(P::CURRENT_SPEED, speed);
    test.Frames(2);
    EXPECT_EQ(animator->Float("Speed"), shown);
  }
  rat.SetParameter(P::STUNNED, 1);
  // Several frames in a row, as the pause has to hold and not just begin.
  for (int i = 0; i < 4; ++i) {
    test.Frames();
    EXPECT_EQ(animator->speed, 0);
  }
  rat.SetParameter(P::STUNNED, 0);
  test.Frames(2);
  EXPECT_EQ(animator->speed, 1);

  std::set<int> attacks;
  // The chance that 100 shots miss one given index of three is (2/3)^100, about 2.5e-18.
  for (int i = 0; i < 100; ++i) {
    rat.EventDispatcher()->Raise<ShootEvent>();
    attacks.insert(animator->Int("AttackIndex"));
  }
  EXPECT_EQ(attacks, (std::set{0, 1, 2}));
}

TEST_F(EntityAnimationSpeedTest, TargetsChangeParametersAndCarryShields) {
  const std::string query = R"({"_targetBehaviours": [)" + TestWeapons::StepsFrom("Group _groups=ENEMY") + "]}";
  EntityController& guard =
      test.Make("Guard", "PLAYER", {},
                R"({"type": "vantor.EntityRangeModifier", "_parameter": {"_name": "RANGE"},
                                           "_overrideValue": 7, "_targetBehaviour": )" +
                    query + R"(}, {"type": "vantor.EntityBallisticShield", "_target": )" + query + "}");
  test.Frames(2);
  // Without an enemy the query is empty and the override of 7 doesn't apply.
  EXPECT_EQ(guard.GetParameterValue(P::RANGE), 0);
  EntityController& rat = test.Rat({1, 2, 3});
  test.Frames(2);
  EXPECT_EQ(guard.GetParameterValue(P::RANGE), 7);
  EXPECT_EQ(guard.TargetPosition(), Vector3(1, 2, 3));
  // No frame passes before the check: the shield has become a child of the rat's target transform
  // and moves along with it.
  rat.Transforms().root->SetPosition({4, 5, 6});
  EXPECT_EQ(guard.TargetPosition(), Vector3(4, 5, 6));
}

}  // namespace
}  // namespace vantor
