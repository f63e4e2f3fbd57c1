/*
 * Measures in a running arena what perks and companions really do, rather than reading their
 * configs. Most numbers come from Watch(), which follows somebody's health for some seconds and
 * splits the loss into blows and the rest. Small helpers set up a scene for one number each, and
 * the tests compare it with and without the perk. Perks stay from one measurement to the next, so
 * the order of the cases counts.
 */
#include <cmath>

#include "app/ArenaTesting.h"
#include "railway/RailwaySearcher.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {
namespace {

using namespace engine;

class PerksTest : public MeasuredArenaTest {
 protected:
  // What somebody's health goes through.
  struct Toll {
    float blows, blow;  // a second; each of them
    float burning;      // a second: all that isn't a blow
  };
  // Ten blows of 5 and another loss of 40 within 20 seconds give 0.5 blows a second, a blow of 5
  // and a burning of 2. Health that is regained counts as a negative loss, so burning is below
  // zero for somebody who is repaired.
  Toll Watch(EntityController& victim, float seconds) {
    int blows = 0;
    float byBlows = 0, lost = 0;
    // Holds references to the sums above, so it has to be unsubscribed before they go out of
    // scope.
    const EntityParametersContainer::OnChange listener([&](const EntityParameterDTO& change) {
      const float part = change.previousBaseValue - change.baseValue;
      const bool isBlow = change.sourceInfo.attackType != EAttackType::Effect;
      lost += part;
      byBlows += isBlow ? part : 0;
      blows += isBlow;
    });
    victim.Model().Parameters().Subscribe(P::CURRENT_HEALTH, listener);
    test.Seconds(seconds);
    victim.Model().Parameters().Unsubscribe(P::CURRENT_HEALTH, listener);
    // Without a blow the divisor is 1, and the result is 0 rather than a division by zero.
    return {static_cast<float>(blows) / seconds, byBlows / static_cast<float>(std::max(blows, 1)),
            (lost - byBlows) / seconds};
  }

  Toll Clip(const char* burr) {
    Use("bluebell");
    Target(Place(8, 0), burr);
    test.Seconds(1);
    return Watch(*target, 20);
  }
  Toll Nibble() {
    Use("bluebell");
    Clear();
    // Enough health to outlast the 40 seconds of measuring; a burr that falls would lower the
    // number of blows.
    Send("burrs/Nib", Place(3, 0)).SetParameter(P::MAX_HEALTH, 1e5f);
    test.Seconds(2);
    // Set before Watch() listens, so it isn't taken for a loss, and each measurement begins with
    // the same health.
    Train().SetParameter(P::CURRENT_HEALTH, 500);
    return Watch(Train(), 40);
  }
  // How near somebody has to come.
  float Reach() {
    Use("dynamoCar");
    float distance = 20;
    // The target comes 0.05 nearer with each frame until it is hurt for the first time.
    for (Target(Place(distance, 0)); damage == 0; test.Frames()) {
      target->Transforms().root->SetPosition(Place(distance -= 0.05f, 0));
    }
    // The weapon sits above the ground, so the reach is the slanted line: 8 along the ground and 6
    // up would be 10.
    return std::hypot(distance, Wagons().back()->Transform().Find("Car/Weapon")->Position().y);
  }
  float Ram() {
    Use("toolVan");
    Drive(true);
    test.Seconds(3);
    // Measured along the rails, so that the burr stands in the way also where they bend.
    const float ahead = Train().GetParameterValue(P::CURRENT_POSITION) + 3;
    Target(RailwaySearcher(RailwaysController::Current()).SearchPoint(ahead).EvaluatePosition(), "burrs/Clod");
    const float blow = Watch(*target, 0.7f).blow;
    Drive(false);
    // The train gets time to stop, so that the next Ram() begins like this one.
    test.Seconds(3);
    return blow;
  }
  float Steam() {
    EntityController& energy = *Get<EntityService>()->GetController(EEntityGroup::ENERGY);
    energy.SetParameter(P::AMOUNT, 0);
    test.Seconds(4);
    // The store was emptied first, so a quarter of what is in it after four seconds is the gain of
    // one second.
    return energy.GetParameterValue(P::AMOUNT) / 4;
  }
  float ChanceOfParts() {
    Target(Place(8, 0));
    test.Frames(3);
    return target->GetParameterValue(P::REWARD_CHANCE);
  }
};

// Each perk keeps its last level while the next ones are measured.
TEST_F(PerksTest, DoWhatTheirCardsSay) {
  const struct {
    const char* perk;
    std::function<float()> measure;
    float perLevel;  // a part of what it was without
    float more = 0;  // or this much
  } cases[] = {
      {"doubleEspresso", [&] { return Clip("burrs/Nib").blows; }, 0.12f},
      {"heavyPost", [&] { return Clip("burrs/Nib").blow; }, 0.12f},
      {"spyglass", [&] { return Reach(); }, 0.12f},
      {"rivets", [&] { return Nibble().blow; }, -0.09f},
      {"oilCan", [&] { return -Nibble().burning; }, 0, 1.5f},
      {"sharpPlough", [&] { return Ram(); }, 0.5f},
      {"warmBoiler", [&] { return Steam(); }, 0.25f},
      {"hotSauce", [&] { return Clip("burrs/Nib").burning; }, 0, 12},
      {"coldFeet", [&] { return Nibble().blows; }, -0.05f},
      {"twoForOne", [&] { return Clip("burrs/Nib").blows; }, 1},
      {"bigGame", [&] { return Clip("burrs/Clod").blow; }, 0.15f},
      {"tipJar", [&] { return ChanceOfParts(); }, 0.3f},
  };
  const float hit = Clip("burrs/Nib").blow;
  for (const auto& [perk, measure, perLevel, more] : cases) {
    // Measured anew for each perk, since those before it are still at work: twoForOne starts from
    // the rate that doubleEspresso has already raised.
    const float without = measure();
    for (int level = 1; level <= 3; ++level) {
      Take(perk);
      // Levels add up and don't multiply: a blow of 10 with heavyPost at level 3 becomes 10 * (1 +
      // 0.12 * 3) = 13.6, and may be off by 0.2.
      const float expected = without * (1 + perLevel * static_cast<float>(level)) + more * static_cast<float>(level);
      EXPECT_NEAR(measure(), expected, 0.015f * expected) << perk << " " << level;
    }
  }
  // 1.36 are the three levels of heavyPost alone. bigGame is at level 3 too, but must not count
  // against a Nib.
  EXPECT_NEAR(Clip("burrs/Nib").blow, hit * 1.36f, 0.1f);  // no Big Game
  Train().SetParameter(P::ATTACK, 200);
  // In the table three levels add 36 a second. With the attack at 200 it has to be 72, which a
  // fixed sum would miss.
  EXPECT_NEAR(Clip("burrs/Nib").burning, 72, 1) << "Hot Sauce burns with a part of the attack";
}

TEST_F(PerksTest, ReachWhoComesLaterAndEndWithTheirRun) {
  const auto expectEffects = [&](float ofGuns, float ofTrain) {
    const EntityControllers guns = Get<EntityService>()->GetControllers(EntityTag("weapon"));
    EXPECT_EQ(guns.Count(), 6u);
    for (EntityController& gun : guns) {
      // Compared with each gun's own base value, so guns of different kinds can share one expected
      // factor.
      const float rate = gun.GetParameterValue(P::FIRE_RATE, EEntityParameterMode::Base);
      EXPECT_NEAR(gun.GetParameterValue(P::FIRE_RATE) / rate, ofGuns, 0.001f) << gun.Id();
    }
    EXPECT_NEAR(Train().GetParameterValue(P::DAMAGE_MULTIPLIER), ofTrain, 0.001f);
  };
  const auto comeBack = [&] {
    Train().EventDispatcher()->Raise<DoResetEntityEvent>();
    test.Frames(10);
    Get<GameplayService>()->SpawnPlayer();
    test.Frames(10);
  };
  Take("doubleEspresso", 2);
  Take("rivets", 2);
  // Comes after doubleEspresso, so its gun shows whether newcomers get the faster rate: 1 + 2 *
  // 0.12 = 1.24. For rivets it is 1 - 2 * 0.09 = 0.82.
  Take("sorbetCar", 2);  // has another gun then
  expectEffects(1.24f, 0.82f);
  comeBack();
  expectEffects(1.24f, 0.82f);
  Get<UpgradeService>()->ResetEntityLevels("doubleEspresso");
  Get<UpgradeService>()->ResetEntityLevels("rivets");
  // The effects are checked after the train has come back. sorbetCar keeps its level, so there are
  // still six guns to look at.
  comeBack();
  expectEffects(1, 1);
}

// Lent by gear with an attack of 10, and at work at once.
TEST_F(PerksTest, CompanionsHelp) {
  const struct {
    const char *companion, *burr;
    float damage, speed;  // a second; what is left of it
  } cases[] = {{"biscuit", "burrs/Clod", 8.8f, 1},
               {"pidge", "burrs/Driftle", 10.6f, 1},
               {"auntTilda", "burrs/Clod", 10.8f, 1},
               {"glimmer", "burrs/Nib", 0, 0.7f}};
  Use("toolVan");
  Clear();
  Train().SetParameter(P::INDESTRUCTIBLE, 1);
  for (const auto& [id, burr, strength, speed] : cases) {
    ImpactRecalculationRequested gear;
    const auto& companions = Get<GameConfigService>()->GameConfig().combat.spawnables;
    // The id has to be in the config, as what is found is dereferenced at once.
    gear.spawnables = {{&*std::ranges::find(companions, id, &SpawnableConfigDTO::id), {{P::ATTACK, 10}}}};
    Get<EventDispatcherService>()->Raise(gear);
    test.Seconds(2);
    EntityController* const companion = Get<EntityService>()->GetController(EntityTags::spawneable);
    ASSERT_TRUE(companion) << id;
    EntityController& victim = Send(burr, WithY(companion->TargetPosition(), 0) + kForward * 4);
    victim.SetParameter(P::MAX_HEALTH, 1e5f);
    test.Seconds(2);
    const Toll toll = Watch(victim, 20);
    const float ownSpeed = victim.GetParameterValue(P::MAX_SPEED, EEntityParameterMode::Base);
    // Only blows count here, not burning. The tolerance is a fifth of the expected damage, so
    // glimmer, with 0, must not strike at all.
    EXPECT_NEAR(toll.blows * toll.blow, strength, 0.2f * strength) << id;
    EXPECT_NEAR(victim.GetParameterValue(P::MAX_SPEED) / ownSpeed, speed, 0.01f) << id;
    Clear();
  }
}

}  // namespace
}  // namespace vantor
