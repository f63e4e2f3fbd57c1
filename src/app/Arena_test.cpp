/*
 * Plays the arena in simulated time and judges it from outside, by health, positions, speeds and
 * counted events. The ArenaTest cases take the arena with the enemies it brings; the
 * MeasuredArenaTest cases send in chosen ones and compare the outcome with expected numbers. Many
 * waits are part of a check: they give a wagon time to roll in, a shot time to land or a stun time
 * to end, so a changed duration can change what is tested.
 */
#include "app/ArenaTesting.h"
#include "core/services/GetService.h"
#include "railway/RailwaySearcher.h"
#include "world/gameplay/GameplayService.h"
#include "world/spawning/SpawningData.h"

namespace vantor {
namespace {

using namespace engine;

TEST_F(ArenaTest, MonstersBiteAndFall) {
  test.Seconds(10);
  EXPECT_LT(Train().GetParameterValue(EntityParameters::CURRENT_HEALTH), 1000);
  EXPECT_GT(deaths, 5);
}

TEST_F(ArenaTest, EveryGunHits) {
  // The loop gives each weapon up to 30 seconds of play, which the train has to outlive. Its own
  // guns go as well, so that hits come from the gun under test.
  Train().SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
  Disarm();
  Transform* const holder = Wagons().back()->Transform().Find("Car/Weapon");  // where most Burrs are
  const GameConfigDTO& config = GetService<GameConfigService>()->GameConfig();
  for (const WeaponConfigDTO& weapon : config.combat.weapons) {
    for (const size_t level : {0, 2, 4}) {  // those between are the same ones
      const auto gun = Content::Current().Load<Template>(weapon.entityIds[level])->Instantiate(holder);
      // A gun built by hand lacks the link to the train that the guns of wagons have, so it is set
      // here.
      for (const Ref<EntityView>& view : gun->GetAllInChildren<EntityView>()) view->SetParent(&Train());
      hits = 0;
      // Stops at the first second with a hit and gives up after ten.
      for (int i = 0; i < 10 && hits == 0; ++i) test.Seconds(1);
      EXPECT_GT(hits, 0) << weapon.entityIds[level];
      DestroyNow(gun);
      // Shots still under way get time to end before hits is set back for the next gun.
      test.Seconds(0.5);
    }
  }
}

TEST_F(ArenaTest, EverybodyStandsStillInAPause) {
  // Takes the place of the root and that of the body within it, so both walking and the movement
  // of the figure have to stop. Enemies without such a body are left out.
  const auto bodies = [] {
    std::vector<std::pair<Vector3, Vector3>> places;
    for (EntityController& burr : GetService<EntityService>()->GetControllers(EEntityGroup::ENEMY)) {
      if (Transform* body = burr.Transforms().root->Find("Look/Body")) {
        places.emplace_back(burr.Transforms().root->Position(), body->LocalPosition());
      }
    }
    return places;
  };
  test.Seconds(3);
  const auto pause = GetService<SimulationService>()->Pause();
  test.Frames();
  const auto before = bodies();
  // Without enemies the comparisons below would prove nothing.
  EXPECT_GT(before.size(), 5u);
  test.Seconds(0.3);
  EXPECT_EQ(bodies(), before);
  pause->Dispose();
  test.Seconds(0.3);
  EXPECT_NE(bodies(), before);
}

TEST_F(MeasuredArenaTest, WhatIsInTheWayCostsSpeed) {
  Clear();  // whoever else is run over spares the next one
  Disarm();
  Drive(true);
  // The speed is a share of that just before the impact: at 6.5 a Clod leaves about 4.55 and a
  // Bramble 1.3.
  const struct {
    const char* what;
    float speed;  // what is left of it
    int health;   // what it costs
  } cases[] = {{"burrs/Nib", 1, 0}, {"burrs/Clod", 0.7f, 0}, {"obstacles/Bramble", 0.2f, 30}};
  EntityController& train = Train();
  int lost = 0;
  bool isRammed = false;
  using OnChange = EntityParametersContainer::OnChange;
  const OnChange onTrain([&](const EntityParameterDTO& change) {
    if (change.sourceInfo.attackType != EAttackType::Ramming) return;
    lost += static_cast<int>(std::lround(change.previousBaseValue - change.baseValue));
  });
  const OnChange onThing(
      [&](const EntityParameterDTO& change) { isRammed |= change.sourceInfo.attackType == EAttackType::Ramming; });
  train.Model().Parameters().Subscribe(P::CURRENT_HEALTH, onTrain);
  for (const auto& [what, speedLeft, cost] : cases) {
    // Gives the train time to regain its speed after the impact before.
    test.Seconds(4);
    const float ahead = train.GetParameterValue(P::CURRENT_POSITION) + 4;
    // The point is looked up on the rails, 4 ahead of the train, so that the thing lies in its way
    // on a curve too.
    const Vector3 place = RailwaySearcher(RailwaysController::Current()).SearchPoint(ahead).EvaluatePosition();
    const PoolableAssetReference reference{AssetReference(what)};
    const Ptr<EntityController> thing(&test.Await(reference.TryGet(place, {}))->Get<EntityView>()->Controller());
    thing->Model().Parameters().Subscribe(P::CURRENT_HEALTH, onThing);
    lost = 0;
    isRammed = false;
    float speed = 0;
    for (int i = 0; i < 200 && !isRammed; ++i) {
      // Read before the frame runs, so when the impact ends the loop, speed still holds the value
      // from before it.
      speed = train.GetParameterValue(P::CURRENT_SPEED);
      test.Frames();
    }
    thing->Model().Parameters().Unsubscribe(P::CURRENT_HEALTH, onThing);
    EXPECT_TRUE(isRammed) << what;
    EXPECT_NEAR(train.GetParameterValue(P::CURRENT_SPEED) / speed, speedLeft, 0.05f) << what;
    EXPECT_EQ(lost, cost) << what;
  }
  // The handlers are locals of this test and have to be unsubscribed before they go.
  train.Model().Parameters().Unsubscribe(P::CURRENT_HEALTH, onTrain);
}

TEST_F(ArenaTest, AWagonIsCoupledOnWhileTheTrainDrives) {
  const auto upgrades = GetService<UpgradeService>();
  const auto loadout = GetService<LoadoutService>();
  for (const char* id : {"teaCar", "dynamoCar", "sorbetCar"}) upgrades->ResetEntityLevels(id);
  loadout->UpdateLoadout(ELoadoutMask::WAGON);
  test.Frames(3);
  // A reference to the live list, not a copy: it grows from 3 to 4 when the new wagon is coupled
  // on. The distance function below reads wagons[3] and may be called only after that.
  const std::vector<Ref<WagonView>>& wagons = Train().GetEntityComponent<EntityPlayer>()->WagonSpawnerView()->Wagons();
  ASSERT_EQ(wagons.size(), 3);
  const auto distance = [&] {
    return (wagons[2]->Transform().Position() - wagons[3]->Transform().Position()).Length();
  };

  auto pause = GetService<SimulationService>()->Pause();  // as the offer's popup does
  const Vector3 place = wagons[0]->Transform().Position();
  upgrades->AddEntityLevel("dynamoCar", 1, EUpgradeType::RoguelikeIngame);
  loadout->UpdateLoadout(ELoadoutMask::WAGON);
  test.Frames(5);
  ASSERT_EQ(wagons.size(), 4);
  EXPECT_EQ(wagons[0]->Transform().Position(), place);
  // 5.6 is the spacing of coupled wagons and 8 the gap from which the new one starts, 13.6 in all.
  // The pause must hold it there; after ten seconds of driving the gap has to be closed.
  EXPECT_NEAR(distance(), 5.6f + 8, 0.1f);  // it rolls in when the run goes on

  int shots = 0;
  for (const auto& entity : wagons[3]->Owner().GetAllInChildren<EntityView>()) {
    // Other views in the wagon may belong to something else than its gun, so only the coil's shots
    // count.
    if (entity->Controller().Id() != "coil") continue;
    entity->Controller().AddListener<ShootEvent>([&](const ShootEvent&) { ++shots; });
  }
  pause->Dispose();
  test.Seconds(10);
  EXPECT_GT(shots, 0);
  EXPECT_GT((wagons[0]->Transform().Position() - place).Length(), 20);
  EXPECT_NEAR(distance(), 5.6f, 0.2f);  // couplings have some play
}

TEST_F(ArenaTest, TheTrainComesBackWithAllItsWagons) {
  test.Seconds(5);
  const size_t count = Wagons().size();
  const float place = Train().GetParameterValue(EntityParameters::CURRENT_POSITION);
  // The reset takes the train out of play, and SpawnPlayer has to bring it back where it was on
  // the track, with full health and the same number of wagons.
  Train().EventDispatcher()->Raise<DoResetEntityEvent>();
  test.Frames(5);
  GetService<GameplayService>()->SpawnPlayer();
  test.Frames(5);
  EXPECT_NEAR(Train().GetParameterValue(EntityParameters::CURRENT_POSITION), place, 1);
  EXPECT_EQ(Train().GetParameterValue(EntityParameters::CURRENT_HEALTH), 1000);
  EXPECT_EQ(Wagons().size(), count);
  for (const Ref<WagonView>& wagon : Wagons()) {
    const auto gun = wagon->Transform().Find("Car/Weapon")->Owner().GetInChildren<EntityView>();
    ASSERT_TRUE(gun);
    EXPECT_EQ(gun->Parent().Get(), &Train());
  }
}

TEST_F(MeasuredArenaTest, WagonsHitAsHardAsTheirLevels) {
  // The factors are for levels 1 to 5 and scale damage divided by pause. A bluebell of level 3 is
  // expected to do 10 / 0.3 * 1.7, about 56.7 a second.
  constexpr float kLevels[] = {1, 1.3f, 1.7f, 2.15f, 2.8f}, kSeconds = 12;
  const struct {
    const char* wagon;
    float damage, pause, distance;
  } cases[] = {{"bluebell", 10, 0.3f, 18},  {"parcelVan", 34, 2, 26},    {"teaCar", 5.5f, 0.25f, 7},
               {"dynamoCar", 13, 1.2f, 11}, {"sorbetCar", 10, 0.5f, 15}, {"lampCar", 62, 1.8f, 32}};
  for (const auto& c : cases) {
    for (int level = 1; level <= 5; ++level) {
      Use(c.wagon, level);
      Target(Place(c.distance, 0));
      test.Seconds(2);
      // What was dealt in the first two seconds, while the gun turned to its target, doesn't
      // count.
      damage = 0;
      test.Seconds(kSeconds);
      const float expected = c.damage / c.pause * kLevels[level - 1];
      // The slow guns set the tolerance: a lampCar fires about 6.7 times in 12 seconds, so one
      // shot is 15 percent.
      EXPECT_NEAR(damage / kSeconds / expected, 1, 0.2f) << c.wagon << " " << level;  // a shot more or less
    }
  }
}

TEST_F(MeasuredArenaTest, ASpyglassLetsAllGunsHitFarther) {
  // Use resets the levels of wagons alone, so the spyglass taken here once lasts through the whole
  // loop.
  GetService<UpgradeService>()->AddEntityLevel("spyglass", 3, EUpgradeType::RoguelikeIngame);
  GetService<LoadoutService>()->UpdateLoadout(ELoadoutMask::PERK);
  const std::pair<const char*, float> ranges[] = {{"bluebell", 20},  {"parcelVan", 28}, {"teaCar", 8.5f},
                                                  {"dynamoCar", 12}, {"sorbetCar", 16}, {"lampCar", 34}};
  for (const auto& [wagon, range] : ranges) {
    for (const int level : {1, 3, 5}) {
      Use(wagon, level);
      // The target stands 28 percent beyond the listed range, for a bluebell at 25.6 instead of
      // 20, so without the perk's gain it would be out of reach.
      Target(Place(range * 1.28f, 0));
      test.Seconds(5);
      EXPECT_GT(damage, 0) << wagon << " " << level;
    }
  }
}

TEST_F(MeasuredArenaTest, SteamScaldsAllOnItsWay) {
  Use("teaCar", 1);
  Target(Place(7, 0));
  // Sent after Target, which would have cleared it away. It stands still between gun and target,
  // and as damage counts the target alone, the steam must have passed through it at least ten
  // times.
  Send("burrs/Clod", Place(2.5f, 0)).SetParameter(P::MAX_SPEED, 0);
  test.Seconds(4);
  EXPECT_GT(damage, 5.5f * 10);
}

// Shots fly over the ground, which the train leaves behind.
TEST_F(MeasuredArenaTest, ADrivingTrainHitsAndIsHit) {
  Drive(true);
  Use("teaCar", 1);
  test.Seconds(3);
  Target(Place(2.2f, 6));
  for (int i = 0; i < 250; ++i) {
    test.Frames();
    // The train drives on, so the target is put back beside it after each frame and the offset
    // from the gun stays the same.
    target->Transforms().root->SetPosition(Place(2.2f, 6));
  }
  EXPECT_GT(damage, 5.5f * 15);

  Use("toolVan", 1);
  Clear();
  Send("burrs/Quill", Place(0, -14));
  float lost = 0;
  // Adds up losses and ignores gains, so healing can't hide a hit.
  const EntityParametersContainer::OnChange onTrain(
      [&](const EntityParameterDTO& change) { lost += std::max(change.previousBaseValue - change.baseValue, 0.f); });
  Train().Model().Parameters().Subscribe(P::CURRENT_HEALTH, onTrain);
  test.Seconds(15);
  Train().Model().Parameters().Unsubscribe(P::CURRENT_HEALTH, onTrain);
  EXPECT_GE(lost, 5 * 3);
}

TEST_F(MeasuredArenaTest, TheWhistleBlowsBurrsAway) {
  Use("toolVan", 1);
  Clear();
  EntityController& nib = Send("burrs/Nib", Place(8, 0));
  nib.SetParameter(P::MAX_HEALTH, 100);
  test.Seconds(0.3);
  // Both points are brought to the ground, so being lifted doesn't count as being blown away.
  const auto distance = [&] { return Distance(WithY(nib.TargetPosition(), 0), Place(0, 0)); };
  const float before = distance();
  GetService<GameplayService>()->SpawnEntity(SpawningData().Tag("spawner_player").EntityId("abilities/FullWhistle"));
  // The stun has to last beyond 1.4 seconds and be over by 1.8; two seconds later the Nib must
  // have come back near the train.
  test.Seconds(1.4);
  EXPECT_GT(distance(), before + 1);
  EXPECT_GT(nib.GetParameterValue(P::STUNNED), 0);
  test.Seconds(0.4);
  EXPECT_EQ(nib.GetParameterValue(P::STUNNED), 0);
  test.Seconds(2);
  EXPECT_LT(distance(), 4);
}

TEST_F(MeasuredArenaTest, WhoHasBurstComesBackSmall) {
  // Without guns on the train, the Fizzbud lives until it bursts.
  Disarm();
  const Ref<Transform> body = Send("burrs/Fizzbud", Place(3, 0)).Transforms().root;
  const auto size = [&] { return body->Find("Look/Cap")->LocalScale().x; };
  // Ends when the object is switched off, or after 300 frames. Its cap is then still swollen,
  // which the next check makes sure of.
  for (int i = 0; i < 300 && body->Owner().IsActive(); ++i) test.Frames();
  EXPECT_GT(size(), 1.7f);
  // The pool must hand out the very same object; with a fresh one, the size of 1 below would say
  // nothing about the reset.
  ASSERT_EQ(Send("burrs/Fizzbud", Place(20, 0)).Transforms().root, body);
  test.Frames(2);
  EXPECT_EQ(size(), 1);
}

}  // namespace
}  // namespace vantor
