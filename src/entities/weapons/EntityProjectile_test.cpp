/*
 * Fires shots with authored behaviours at rats and checks how long they live and whom they hurt.
 * Each test composes a shot from JSON fragments; Fire takes it from its pool and gives it a damage
 * of 10, and LifeOf steps frames until it is disabled. Damage is read as what a rat has lost of
 * its 1000 health. The last test runs two weapons against a crowd and counts allocations.
 */
#include "entities/weapons/EntityProjectile.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/collision/Body.h"
#include "entities/weapons/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

constexpr char kDamage[] = R"({"type": "vantor.ImpactDamageBehaviourSO"})";
constexpr char kStraight[] = R"(, "_speed": 10, "projectileBehaviourSo": {"type": "vantor.ProjectileBehaviourSO"})";
constexpr char kHoming[] = R"(, "_speed": 10, "_maxDistance": 40, "projectileBehaviourSo":
  {"type": "vantor.HomingProjectileBehaviour", "_rotationSpeed": 180})";
// The fields go inside the behaviour's object, which stays open until the last brace. So a
// _maxDistance given here belongs to the beam, while one added after kStraight belongs to the
// projectile.
std::string Beam(const char* fields) {
  return std::string(R"(, "projectileBehaviourSo": {"type": "vantor.RaycastProjectileBehaviour", "_layerMask": [0],
    "_animationCurve": [[0, 0], [1, 1]])") +
         fields + "}";
}

class EntityProjectileTest : public testing::Test {
 protected:
  // An empty log is part of each test. The message is evaluated only on failure, so log[0] isn't
  // touched while the log is empty.
  ~EntityProjectileTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }
  // From the origin forward.
  EntityController& Fire(const std::string& fields, const std::string& name = "Shot") {
    test.PutShot(name, fields);
    test.UsePools({name});
    const PoolableAssetReference reference{AssetReference(name)};
    EntityController& shot = test.Await(reference.TryGet({}, {}))->Get<EntityView>()->Controller();
    shot.SetParameter(P::DAMAGE, 10);
    return shot;
  }
  // Seconds until the shot is back in its pool; 9 if it flies for ever.
  double LifeOf(EntityController& shot) {
    const double begin = Time().time;
    while (shot.Enabled() && Time().time < begin + 9) test.Frames();
    return shot.Enabled() ? 9 : Time().time - begin;
  }
  static float Lost(EntityController& rat) { return 1000 - TestFight::HealthOf(rat); }
  TestWeapons test;
};

// Shots that fly to a rat 10 metres ahead, and one 20 metres ahead.
struct FlightCase {
  const char* name;
  std::string fields;
  double life;
  float near, far;
};
class FlightTest : public EntityProjectileTest, public testing::WithParamInterface<FlightCase> {};

// The near side of the first rat is reached after about 9.5 metres, 0.95 seconds at speed 10. A
// _deathDelay of 0.5 makes that 1.45 without a second hit, and a _maxDistance of 5 ends the flight
// after 0.5 seconds, before any rat.
TEST_P(FlightTest, Flight) {
  const auto& [name, fields, life, near, far] = GetParam();
  EntityController &first = test.Rat({0, 0, 10}), &second = test.Rat({0, 0, 20});
  EntityController& shot = Fire(fields);
  EXPECT_NEAR(LifeOf(shot), life, 0.09);
  EXPECT_EQ(Lost(first), near);
  EXPECT_EQ(Lost(second), far);
  // The object is used again, so its body must not carry the speed of this flight into the next
  // one.
  EXPECT_EQ(shot.View()->Get<Body>()->Velocity(), kZero);
}

using W = TestWeapons;
const std::string kPassing = R"(, "_triggerBehaviours": {"_impactBehaviours": [)" + std::string(kDamage) + "]}";
INSTANTIATE_TEST_SUITE_P(
    All, FlightTest,
    testing::Values(FlightCase{"Straight", kStraight + W::Impacts(kDamage), 0.95, 10, 0},
                    FlightCase{"WithoutImpacts", kStraight, 0.95, 0, 0},
                    FlightCase{"ThatStaysForAMoment", kStraight + W::Impacts(kDamage) + R"(, "_deathDelay": 0.5)", 1.45,
                               10, 0},
                    FlightCase{"TooShort", std::string(kStraight) + R"(, "_maxDistance": 5)", 0.5, 0, 0},
                    FlightCase{"AtOnce", R"(, "_autoImpact": true)" + W::Impacts(kDamage), 0.03, 0, 0},
                    FlightCase{"Beam", Beam("") + W::Impacts(kDamage), 0.12, 10, 0},
                    FlightCase{"ShortBeam", Beam(R"(, "_maxDistance": 5)") + W::Impacts(kDamage), 1.02, 0, 0},
                    FlightCase{"HomingWithoutTarget", std::string(kHoming), 0.95, 0, 0}),
    [](const auto& info) { return std::string(info.param.name); });

TEST_F(EntityProjectileTest, WhatItPassesThrough) {
  EntityController &first = test.Rat({0, 0, 5}), &second = test.Rat({0, 0, 8});
  // As triggers the rats don't stop the shot: it hurts both through _triggerBehaviours and ends
  // after its 12 metres, 1.2 seconds at speed 10.
  for (EntityController* rat : {&first, &second}) rat->View()->Get<SphereCollider>()->SetTrigger(true);
  EntityController& shot = Fire(kStraight + kPassing + R"(, "_maxDistance": 12)");
  EXPECT_NEAR(LifeOf(shot), 1.2, 0.05);
  EXPECT_EQ(Lost(first), 10);
  EXPECT_EQ(Lost(second), 10);
}

TEST_F(EntityProjectileTest, HomingShots) {
  EntityController& rat = test.Rat({10, 0, 10});
  EntityController& shot = Fire(kHoming + W::Impacts(kDamage));
  shot.Raise(DoSetTargetEntityEvent{rat, {}});
  test.Seconds(0.5);
  rat.Transforms().root->SetPosition({15, 0, 10});
  // Half a second is gone. A miss would fly about 3.5 seconds more to use up its 40 metres, so an
  // end before 3 must come from the hit.
  EXPECT_LT(LifeOf(shot), 3);
  EXPECT_EQ(Lost(rat), 10);
}

// Such a shot flies to the place, and on.
TEST_F(EntityProjectileTest, HomingShotsWhoseTargetIsGone) {
  EntityController& shot = Fire(kHoming);
  shot.Raise(DoSetTargetEntityEvent{nullptr, {10, 0, 10}});
  float nearest = 99;
  const double begin = Time().time;
  while (shot.Enabled() && Time().time < begin + 9) {
    test.Frames();
    nearest = std::min(nearest, Distance(shot.TargetPosition(), Vector3(10, 0, 10)));
  }
  EXPECT_LT(nearest, 1);
  // 40 metres at speed 10 take about 4 seconds, so reaching the place doesn't end the flight.
  EXPECT_NEAR(Time().time - begin, 4.3, 0.4);
}

TEST_F(EntityProjectileTest, BeamsAreAsLongAsTheirWay) {
  EntityController& shot = Fire(Beam(R"(, "_scaleBasedOnDistance": true)"));
  test.Frames(2);
  EXPECT_EQ(shot.Transforms().root->LocalScale().z, 100);
  test.Rat({0, 0, 40.5f});
  test.Frames(2);
  // The centre is at 40.5 metres, but the beam ends at the rat's near side, half a metre before
  // it.
  EXPECT_NEAR(shot.Transforms().root->LocalScale().z, 40, 0.01f);
}

// Births and deaths are part of it.
TEST_F(EntityProjectileTest, ASteadyFightAllocatesNothing) {
  test.PutShot("Shot", kStraight + W::Impacts(R"({"type": "vantor.ImpactAOEBehaviour", "_targetGroups": ["ENEMY"],
    "_radius": 3}, )" + std::string(kDamage)));
  test.Put("Bones.template.json", TestFight::Authored("Bones", "DEFAULT", R"({"type": "vantor.PoolableEntity"},
             {"type": "vantor.EntityHealth", "_health": 10, "_drainRate": 2})"));
  test.Put("Rat.template.json",
           TestFight::Authored("Rat", "ENEMY", R"({"type": "vantor.PoolableEntity"}, {"type": "engine.SphereCollider"},
             {"type": "vantor.EntityHealth", "_health": 30, "_deathVFX": {"_prefab": "Bones"}})"));
  test.UsePools({"Shot", "Rat", "Bones"});
  test.Weapon(R"(, "_fireRate": 10, "_projectilesPerShot": 2, "_magazineSize": 20, "_reloadTime": 0.2)")
      .SetParameter(P::DAMAGE, 10);
  test.Weapon(R"(, "_fireRate": 3, "_maxTargets": 3, "_damageDelay": 0.1)", "EntityMeleeWeapon")
      .SetParameter(P::DAMAGE, 10);
  const PoolableAssetReference rats{AssetReference("Rat")};
  int births = 0;
  const auto fight = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      const size_t count = test.entities->GetControllers(EEntityGroup::ENEMY).Count();
      // Fills the crowd up to five, each new rat at an x of its number less 2: with three left,
      // the new ones stand at 1 and 2.
      for (size_t missing = count; missing < 5; ++missing) {
        rats.Spawn({static_cast<float>(missing) - 2, 0, 8}, {});
        ++births;
      }
      test.Frames();
    }
  };
  // The first frames may allocate while pools and buffers grow; only what follows must do without.
  fight(400);
  births = 0;
  EXPECT_EQ(CountAllocations([&] { fight(200); }), 0u);
  // Without deaths and new rats the zero would prove little.
  EXPECT_GT(births, 10);
}

}  // namespace
}  // namespace vantor
