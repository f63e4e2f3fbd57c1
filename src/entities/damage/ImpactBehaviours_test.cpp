/*
 * Tests chains of impact behaviours on entities with health, and the push arithmetic of
 * ImpactHelper. The fixture writes each chain as a JSON asset and loads it through the content
 * system, so field names and type registration are exercised too. Most tests then send one
 * ImpactData through the chain and compare the health that is left. The tables keep the inputs of
 * a case beside its expected result.
 */
#include "entities/damage/ImpactBehaviours.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/types/Describe.h"
#include "entities/damage/ImpactHelper.h"
#include "entities/damage/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

constexpr char kDamage[] = R"({"type": "vantor.ImpactDamageBehaviourSO"})";
std::string Area(const std::string& fields) { return R"({"type": "vantor.ImpactAOEBehaviour", )" + fields + "}"; }

// ImpactBehaviours is a plain field and no asset, so it needs this asset around it to be loaded by
// name.
struct Impacts : DataAsset {
  static void Describe(TypeBuilder& type) {
    type.Class<Impacts>("Test.Impacts").Base<DataAsset>().Field("impacts", &Impacts::impacts);
  }
  ImpactBehaviours impacts;
};

class ImpactBehavioursTest : public testing::Test {
 protected:
  // The type has to be known before Behaviours loads an asset that names it.
  ImpactBehavioursTest() { TypeRegistry::Current().Add<Impacts>(); }
  // Anything logged during a test fails it. The message is built only on failure, so log[0] is not
  // read while the log is empty.
  ~ImpactBehavioursTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }
  // The running number gives each list an asset of its own, so one test can load several.
  Ptr<Impacts> Behaviours(const std::string& list) {
    const std::string name = "Impacts" + std::to_string(_count++);
    test.Put(name + ".asset.json", R"({"type": "Test.Impacts", "impacts": {"_impactBehaviours": [)" + list + "]}}");
    test.Mount();
    return Content::Current().Load<Impacts>(name);
  }
  // A health of 1000 is far above the damage dealt here, so the loss can be read off without
  // anyone running out of health.
  EntityController& Victim(float x, const std::string& group = "ENEMY") {
    EntityController& victim =
        test.Make("Victim", group, {x, 0, 0}, R"({"type": "vantor.EntityHealth", "_health": 1000})");
    return victim;
  }
  TestFight test;
  int _count = 0;
};

TEST_F(ImpactBehavioursTest, WhoIsHurtByWhat) {
  // Half of the damage is left at the edge of 5 metres, so 100 becomes 75 at 2.5 metres and 50 at
  // 5, while 5.01 is already outside.
  constexpr char kEnemies[] = R"("_targetGroups": ["ENEMY"], "_radius": 5, "_damageFallOffMultiplier": 0.5)";
  const struct {
    const char* name;
    std::string behaviours;
    bool hitsFirst;
    std::array<float, 5> damages;  // at 0, 2.5, 5 and 5.01 metres, and of another group
  } cases[] = {
      {"nothing", "", true, {0, 0, 0, 0, 0}},
      {"a shot", kDamage, true, {100, 0, 0, 0, 0}},
      {"a shot into the ground", kDamage, false, {0, 0, 0, 0, 0}},
      {"an explosion", Area(kEnemies) + "," + kDamage, true, {100, 75, 50, 0, 0}},
      {"one on the ground", Area(kEnemies) + "," + kDamage, false, {100, 75, 50, 0, 0}},
      {"a shot, then nobody's explosion", std::string(kDamage) + "," + Area(kEnemies), true, {100, 0, 0, 0, 0}},
      {"a group twice",
       Area(R"("_targetGroups": ["ENEMY", "ENEMY"], "_radius": 1)") + "," + kDamage,
       true,
       {200, 0, 0, 0, 0}},
      {"the others", Area(R"("_targetGroups": ["VEHICLE"], "_radius": 3)") + "," + kDamage, true, {0, 0, 0, 0, 100}},
      {"around others",
       Area(R"("_targetGroups": ["ENEMY"], "_centerGroups": ["VEHICLE"], "_radius": 2)") + "," + kDamage,
       true,
       {100, 100, 0, 0, 0}},
      {"no radius", Area(R"("_targetGroups": ["ENEMY"], "_radius": 0)") + "," + kDamage, true, {100, 0, 0, 0, 0}},
  };
  // Stands at the origin, so the x of a victim is also its distance from the shot.
  EntityController& shot = test.Make("Shot", "DEFAULT", {}, "");
  for (const auto& [name, behaviours, hitsFirst, damages] : cases) {
    SCOPED_TRACE(name);
    // The vehicle at 1 metre is the centre in the case "around others": the enemies at 0 and 2.5
    // are 1 and 1.5 metres from it, within the radius of 2, and the one at 5 is 4 away.
    EntityController* const victims[] = {&Victim(0), &Victim(2.5f), &Victim(5), &Victim(5.01f), &Victim(1, "VEHICLE")};
    Behaviours(behaviours)
        ->impacts.OnImpact({.sourceEntity = &shot,
                            .targetEntity = hitsFirst ? victims[0] : nullptr,
                            .damage = 100,
                            .attackType = EAttackType::Projectile});
    for (size_t i = 0; i < damages.size(); ++i) {
      EXPECT_NEAR(1000 - TestFight::HealthOf(*victims[i]), damages[i], 0.01f) << i;
      victims[i]->EventDispatcher()->Raise<DoResetEntityEvent>();
    }
  }
}

// The fire takes 20 and the hit 10, so 1000 becomes 970: an active effect on the health neither
// swallows the hit nor counts twice.
TEST_F(ImpactBehavioursTest, ABurningOneIsHurtAsMuch) {
  const auto behaviours = Behaviours(kDamage);
  EntityController &gun = test.Make("Gun", "DEFAULT", {}, ""), &victim = Victim(1);
  victim.Model().Effects().AddEffect(
      New<Effect>(EffectDefinition::Create(EffectId::CreateCustom(), "fire")
                      .Modifier(ParameterModifierDefinition().Target(P::CURRENT_HEALTH).Add(-20)),
                  gun));
  victim.Model().UpdateEffects(0);
  behaviours->impacts.OnImpact({.sourceEntity = &gun, .targetEntity = &victim, .damage = 10});
  EXPECT_EQ(TestFight::HealthOf(victim), 970);
}

// A mine that hits whoever hits it.
TEST_F(ImpactBehavioursTest, AnImpactCanCauseItselfAgain) {
  const auto behaviours = Behaviours(Area(R"("_targetGroups": ["ENEMY"], "_radius": 9)") + "," + kDamage);
  EntityController &mine = test.Make("Mine", "DEFAULT", {}, ""), &first = Victim(1), &second = Victim(2);
  // Lets only the first change of health strike back; without the limit the nested hits would go
  // on causing each other.
  int left = 1;
  first.Model().Parameters().Subscribe(P::CURRENT_HEALTH, [&](const EntityParameterDTO&) {
    if (left-- > 0) behaviours->impacts.OnImpact({.sourceEntity = &mine, .damage = 10});
  });
  // The hit on the first victim sets off a second run through the same behaviours, which takes 10
  // from both. The outer run then goes on with its own list, so each of them loses 20.
  behaviours->impacts.OnImpact({.sourceEntity = &mine, .damage = 10});
  EXPECT_EQ(TestFight::HealthOf(first), 980);
  EXPECT_EQ(TestFight::HealthOf(second), 980);
  // Lets the buffers reach their size once more without nesting, so the next call can be expected
  // to allocate nothing.
  behaviours->impacts.OnImpact({.sourceEntity = &mine, .damage = 10});
  EXPECT_EQ(CountAllocations([&] { behaviours->impacts.OnImpact({.sourceEntity = &mine, .damage = 10}); }), 0u);
}

TEST_F(ImpactBehavioursTest, EverybodyAroundIsHurtThoughTheFirstDestroysTheSource) {
  const auto behaviours = Behaviours(Area(R"("_targetGroups": ["ENEMY"], "_radius": 9)") + "," + kDamage);
  EntityController &mine = test.Make("Mine", "DEFAULT", {}, ""), &first = Victim(1), &second = Victim(2);
  // The source goes away while the damage step is still going through its list. The loss of 10 on
  // the second victim shows that the rest of the list is worked off all the same.
  first.Model().Parameters().Subscribe(
      P::CURRENT_HEALTH, [&](const EntityParameterDTO&) { DestroyNow(Ref<SceneObject>(&mine.View()->Owner())); });
  behaviours->impacts.OnImpact({.sourceEntity = &mine, .damage = 10});
  EXPECT_EQ(TestFight::HealthOf(second), 990);
}

TEST(ImpactHelperTest, Strength) {
  // A hit of 10 against 5 * 0.5 gives 4, and a ram against 5 * 1 gives 2. No resistance lets the
  // whole 10 through. A hit fraction of -1 stops hits but leaves rams at 2, and a negative force
  // keeps its sign.
  const struct {
    float force, resistance, hit, ram;
    ImpactType type;
    float strength;
  } cases[] = {
      {10, 5, 0.5f, 1, ImpactType::Hit, 4},  {10, 5, 0.5f, 1, ImpactType::Ram, 2},
      {10, 0, 0.5f, 1, ImpactType::Hit, 10}, {10, -1, 0.5f, 1, ImpactType::Hit, 0},
      {10, 5, -1, 1, ImpactType::Hit, 0},    {10, 5, -1, 1, ImpactType::Ram, 2},
      {0, 5, 0.5f, 1, ImpactType::Hit, 0},   {-10, 5, 1, 1, ImpactType::Hit, -2},
  };
  for (const auto& [force, resistance, hit, ram, type, strength] : cases) {
    EXPECT_FLOAT_EQ(ImpactHelper::GetHittingStrengthFraction(force, resistance, hit, ram, type), strength);
  }
}

// What is pushed looks forward.
TEST_F(ImpactBehavioursTest, PushesChangeTheSpeed) {
  // The direction is the way the blow travels, so one from ahead points against the train.
  constexpr Vector3 kFromAhead{0, 0, -1}, kFromBehind{0, 0, 1};
  // The train is given no resistance, and the force acts in full: 0.3 takes 10 down to 7. A force
  // of 0.98 stops at 2, a tenth of the highest speed, and leaves a train already at 1 alone. A
  // force of -3 takes 3 off from ahead and nothing from behind.
  const struct {
    float speed, force, angle;
    Vector3 direction;
    float result;
  } cases[] = {
      {10, 0.3f, 180, kFromAhead, 7},  {10, 0.98f, 180, kFromAhead, 2}, {1, 0.98f, 180, kFromAhead, 1},
      {10, 5, 180, kFromBehind, 2},    {5, -3, 180, kFromAhead, 2},     {5, -3, 180, kFromBehind, 5},
      {10, 0.3f, 90, kFromBehind, 10}, {10, 0.3f, 90, {1, 0, -2}, 7},   {10, 0, 180, kFromAhead, 10},
  };
  EntityController& rock = test.Make("Rock", "DEFAULT", {}, "");
  for (const auto& [speed, force, angle, direction, result] : cases) {
    // A new train for each row, so no speed carries over from the row before.
    EntityController& train = test.Make(
        "Train", "PLAYER", {},
        R"({"type": "vantor.EntityImpactDecelerator", "_allowedImpactAngle": )" + std::to_string(angle) + "}");
    train.SetParameter(P::CURRENT_SPEED, speed);
    train.SetParameter(P::MAX_SPEED, 20);
    rock.SetParameter(P::PUSHING_FORCE, force);
    ImpactHelper::SendImpactEvent(rock, train, ImpactType::Ram, {}, direction);
    EXPECT_FLOAT_EQ(train.GetParameterValue(P::CURRENT_SPEED), result) << speed << " " << force;
  }
}

}  // namespace
}  // namespace vantor
