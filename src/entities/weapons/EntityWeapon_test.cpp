/*
 * Sets up weapons from JSON fragments against rats and checks when they fire, how they turn, where
 * their shots go and what the targets lose. The constructor pools the usual shot, which flies 30
 * metres at 20 metres a second. Time passes through test.Frames and test.Seconds in frames of 0.02
 * seconds, so Shots can turn the ShootEvents of a weapon into a string of moments that is compared
 * exactly.
 */
#include "entities/weapons/EntityWeapon.h"

#include <gtest/gtest.h>

#include "engine/content/Testing.h"
#include "entities/weapons/EntityProjectile.h"
#include "entities/weapons/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

class EntityWeaponTest : public testing::Test {
 protected:
  EntityWeaponTest() {
    test.PutShot("Shot", R"(, "_speed": 20, "_maxDistance": 30, "projectileBehaviourSo":
                            {"type": "vantor.ProjectileBehaviourSO"})" +
                             TestWeapons::Impacts(R"({"type": "vantor.ImpactDamageBehaviourSO"})"));
    test.UsePools({"Shot"});
  }
  ~EntityWeaponTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }
  // When it fires within this time, in hundredths of a second, once for each projectile.
  std::string Shots(EntityController& weapon, double seconds) {
    std::string times;
    const double begin = Time().time;
    const EventDispatcher::Listener<ShootEvent> listener([&](const ShootEvent&) {
      // Less 2, as the first frame already lies 0.02 seconds after the start; so a weapon that
      // fires at once counts as 0.
      const auto time = static_cast<int>(std::lround((Time().time - begin) * 100) - 2);
      times += (times.empty() ? "" : " ") + std::to_string(time);
    });
    weapon.AddListener<ShootEvent>(listener);
    test.Seconds(seconds);
    weapon.RemoveListener<ShootEvent>(listener);
    return times;
  }
  static Transform& Part(EntityController& weapon, const char* path) { return *weapon.Transforms().root->Find(path); }
  TestWeapons test;
};

// Six rounds at two a shot are gone after 20. The reload begins when the next shot is due at 30,
// takes fifty frames up to 130, and the weapon fires a frame later at 132. With a burst of 3 and a
// magazine of 2, the burst breaks off after 20 and a new one begins at 142.
TEST_F(EntityWeaponTest, WhenItFires) {
  test.Rat({0, 0, 25});
  const struct {
    const char *fields, *shots;
  } cases[] = {
      {"", "0 100 200"},
      {R"(, "_fireRate": 2)", "0 50 100 150 200"},
      {R"(, "_fireRate": 3)", "0 34 68 100 134 168 200"},  // whatever the frames are
      {R"(, "_burstLength": 3, "_burstFireRate": 10)", "0 10 20 100 110 120 200 210 220"},
      {R"(, "_burstLength": 0)", "0 100 200"},
      {R"(, "_projectilesPerShot": 2)", "0 0 100 100 200 200"},
      {R"(, "_projectilesPerShot": 0)", ""},
      {R"(, "_range": 24)", ""},
      {R"(, "_minRange": 26)", ""},
      // With a magazine.
      {R"(, "_fireRate": 10, "_magazineSize": 6, "_projectilesPerShot": 2, "_reloadTime": 1)",
       "0 0 10 10 20 20 132 132 142 142 152 152"},
      {R"(, "_fireRate": 10, "_magazineSize": 5, "_projectilesPerShot": 2, "_reloadTime": 1)",
       "0 0 10 10 122 122 132 132"},
      {R"(, "_fireRate": 10, "_magazineSize": 1, "_projectilesPerShot": 2, "_reloadTime": 1)", "0 0 112 112 224 224"},
      {R"(, "_fireRate": 10, "_magazineSize": 2, "_burstLength": 3, "_burstFireRate": 5, "_reloadTime": 1)",
       "0 20 142 162"},
      {R"(, "_fireRate": 1, "_magazineSize": 1, "_ammo": -1)", "0 100 200"},
      {R"(, "_ammo": -2)", ""},
  };
  for (const auto& [fields, shots] : cases) {
    EntityController& weapon = test.Weapon(fields);
    EXPECT_EQ(Shots(weapon, 2.3), shots) << fields;
    // Ends this weapon's life, so that it doesn't fire beside the next one.
    weapon.EventDispatcher()->Raise<DoResetEntityEvent>();
    test.Seconds(0.1);
  }
}

TEST_F(EntityWeaponTest, StunnedWeaponsRest) {
  test.Rat({0, 0, 25});
  EntityController& weapon = test.Weapon(R"(, "_fireRate": 10)");
  weapon.SetParameter(P::STUNNED, 1);
  EXPECT_EQ(Shots(weapon, 0.5), "");
  weapon.SetParameter(P::STUNNED, 0);
  // Shots missed while stunned aren't made up for: the weapon fires at once, then every 0.1
  // seconds as usual.
  EXPECT_EQ(Shots(weapon, 0.15), "0 10");
}

TEST_F(EntityWeaponTest, TurnsBeforeItFires) {
  EntityController& rat = test.Rat({20, -20, 0});
  EntityController& weapon =
      test.Weapon(R"(, "_rotationSpeed": 90, "_angleToTarget": 2, "_minVerticalAngle": -10, "_targetDelay": 0.5)");
  // The rat is 90 degrees aside. At 1.8 degrees a frame, 49 frames turn the body by 88.2 and leave
  // 1.8, under the limit of 2; the 49th frame counts as 96.
  EXPECT_EQ(Shots(weapon, 1.2), "96");
  EXPECT_NEAR(Part(weapon, "Body").EulerAngles().y, 90, 0.1f);
  EXPECT_NEAR(Part(weapon, "Body/Muzzle").EulerAngles().x, 10, 0.1f);
  rat.EventDispatcher()->Raise<DoResetEntityEvent>();
  // The last search was at about 1.0 seconds and the next is due at about 1.5, so the weapon still
  // holds the lost target.
  test.Seconds(0.3);
  EXPECT_NEAR(Part(weapon, "Body").EulerAngles().y, 90, 0.1f);  // it aims where the target was
  // By now a search has found nothing, and turning back by 90 degrees takes one second of the two.
  test.Seconds(2);
  EXPECT_NEAR(Part(weapon, "Body").Forward().z, 1, 0.001f);
}

TEST_F(EntityWeaponTest, SteepShotsNeedLessAim) {
  test.Rat({2.8f, 0, 20});  // 8 degrees aside
  EXPECT_EQ(Shots(test.Weapon(R"(, "_rotationSpeed": 0)"), 0.5), "");
  // Both directions are raised to 60 degrees, where 8 degrees of heading are only about 4 between
  // them, less than the default limit of 5.
  EXPECT_EQ(Shots(test.Weapon(R"(, "_rotationSpeed": 0, "_minVerticalAngle": 60)"), 0.5), "0");
}

TEST_F(EntityWeaponTest, ShotsSpreadAndHitWithTheWeaponsDamage) {
  EntityController& rat = test.Rat({0, 0, 10});
  // At 0.5 shots a second the next salvo would come after 2 seconds, so only one is counted.
  EntityController& weapon = test.Weapon(R"(, "_projectilesPerShot": 40, "_spreadAngle": 20, "_fireRate": 0.5)",
                                         "EntityWeapon", R"(, {"type": "vantor.EntityAttackToDamageInjector"})");
  weapon.SetParameter(P::DAMAGE, 10);
  weapon.SetParameter(P::ATTACK, 150);
  test.Frames(3);
  float left = 0, right = 0;
  int count = 0;
  for (EntityController& shot : test.entities->GetControllers(EntityControllerRequest().ConfigId("Shot"))) {
    const Vector3 forward = shot.Transforms().root->Forward();
    const float angle = std::atan2(forward.x, forward.z) * kDegrees;
    left = std::min(left, angle);
    right = std::max(right, angle);
    ++count;
    // A damage of 10 with an attack of 150 gives 15, so the attack acts as a percentage.
    EXPECT_EQ(shot.GetParameterValue(P::DAMAGE), 15);
  }
  EXPECT_EQ(count, 40);
  EXPECT_TRUE(-10.01f <= left && left < -5 && 5 < right && right <= 10.01f) << left << " " << right;
  test.Seconds(1);
  const float lost = 1000 - TestFight::HealthOf(rat);
  EXPECT_GT(lost, 0);
  // Some of the spread shots miss, so the loss is less than all forty hits, yet a whole number of
  // them.
  EXPECT_LT(lost, 40 * 15);
  EXPECT_NEAR(std::fmod(lost, 15.f), 0, 0.01f);
}

// A shot that takes its time leaves from where it was fired, to whom it was fired at.
TEST_F(EntityWeaponTest, LateShots) {
  EntityController& rat = test.Rat({0, 0, 10});
  test.PutShot("Late", "");
  const auto gate = New<HeldLoads>();
  AssetLoader::Current().SetGate(gate);
  EntityController& weapon = test.Weapon(R"(, "_projectileEntity": {"_prefab": "Late"})");
  weapon.SetParameter(P::DAMAGE, 10);
  // The weapon fires here, but the gate holds the load of its projectile.
  test.Frames(3);
  weapon.Transforms().root->SetPosition({50, 0, 0});
  rat.Transforms().root->SetPosition({-50, 0, 0});
  ASSERT_TRUE(gate->Release("Late"));
  test.Frames(3);
  EntityController* shot = test.entities->GetController(EntityControllerRequest().ConfigId("Late"));
  ASSERT_NE(shot, nullptr);
  EXPECT_EQ(shot->TargetPosition(), kZero);
  EXPECT_EQ(shot->GetParameterValue(P::DAMAGE), 10);
  const auto projectile = shot->GetEntityComponent<EntityProjectile>();
  EXPECT_EQ(projectile->TargetObject(), &rat);
  EXPECT_EQ(projectile->TargetPosition(), Vector3(0, 0, 10));
}

TEST_F(EntityWeaponTest, SomeDieOfTheirShot) {
  test.Rat({0, 0, 10});
  EntityController& weapon =
      test.Weapon(R"(, "_dieAfterShoot": true)", "EntityWeapon", R"(, {"type": "vantor.EntityHealth", "_health": 10})");
  // A versioned handle tells that this life has ended, even if the controller itself is used
  // again.
  const VersionedEntityController life = weapon;
  test.Frames(3);
  EXPECT_TRUE(life.IsOutdated());
}

TEST_F(EntityWeaponTest, MeleeWeapons) {
  const struct {
    const char* fields;
    float at0, at1;  // what a rat has lost at the blow, and a second later
    int struck;
  } cases[] = {
      {"", 10, 10, 1},
      {R"(, "_maxTargets": 2)", 10, 10, 2},
      {R"(, "_damageDelay": 0.5)", 0, 10, 1},
      {R"(, "_maxTargets": 9, "_damageDelay": 0.5)", 0, 10, 3},
  };
  for (const auto& [fields, at0, at1, struck] : cases) {
    SCOPED_TRACE(fields);
    EntityController* const rats[] = {&test.Rat({0, 0, 1}), &test.Rat({0, 0, 2}), &test.Rat({0, 0, 3})};
    // One blow in ten seconds, so what a rat loses comes from a single one.
    EntityController& weapon = test.Weapon(std::string(R"(, "_fireRate": 0.1)") + fields, "EntityMeleeWeapon");
    weapon.SetParameter(P::DAMAGE, 10);
    test.Frames(2);
    EXPECT_EQ(1000 - TestFight::HealthOf(*rats[0]), at0);
    // Changed after the blow: a delayed hit must still cost 10, the damage at the moment of the
    // blow.
    weapon.SetParameter(P::DAMAGE, 99);
    test.Seconds(1);
    int count = 0;
    for (EntityController* rat : rats) {
      const float lost = 1000 - TestFight::HealthOf(*rat);
      EXPECT_TRUE(lost == 0 || lost == at1) << lost;
      count += lost > 0;
      rat->EventDispatcher()->Raise<DoResetEntityEvent>();
    }
    EXPECT_EQ(count, struck);
    weapon.EventDispatcher()->Raise<DoResetEntityEvent>();
    test.Frames(2);
  }
}

}  // namespace
}  // namespace vantor
