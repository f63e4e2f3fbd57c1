#include "app/arena/Arena.h"

#include <gtest/gtest.h>

#include "app/Types.h"
#include "assets/pools/PoolableAssetReference.h"
#include "core/values/MathHelper.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/launcher/Launcher.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "entities/model/TargetingEvent.h"
#include "loadout/upgrades/UpgradeService.h"
#include "railway/RailwaySearcher.h"
#include "run/train/EntityPlayer.h"
#include "run/train/WagonSpawnerView.h"
#include "settings/configuration/GameConfigDTO.h"
#include "settings/configuration/GameConfigService.h"
#include "world/gameplay/GameplayService.h"
#include "world/spawning/SpawningData.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

// All that fights together, with the content as it is.
class ArenaTest : public testing::Test {
 protected:
  ArenaTest() {
    RegisterEngineTypes();
    RegisterTypes();
    Application::Current().SetDataFolder(_folder);
    Content::Current().Mount(Content::ProjectFolder());
    SceneWorld::Current().SetSource(New<ContentScenes>());
    test.Await(SceneWorld::Current().Load("Arena")->Done());
    test.Seconds(5);
    ServicesManager::Instance().GetService<EventDispatcherService>()->AddListener<TargetingEvent>(
        EventDispatcher::Listener<TargetingEvent>([this](const TargetingEvent& event) {
          if (event.target.Model().Group() != EEntityGroup::ENEMY) return;
          deaths += event.Type == ETargetingEventType::Global_Killed;
          hits += event.Type == ETargetingEventType::Global_Attacked && event.AttackType != EAttackType::Ramming;
        }));
  }
  ~ArenaTest() override {
    for (const LogEntry& entry : test.log) EXPECT_EQ(entry.kind, LogKind::Log) << entry.text;
    std::filesystem::remove_all(_folder);
  }
  EntityController& Train() {
    return *ServicesManager::Instance().GetService<EntityService>()->TryGettingPlayerEntity();
  }
  const std::vector<Ref<WagonView>>& Wagons() {
    return Train().GetEntityComponent<EntityPlayer>()->WagonSpawnerView()->Wagons();
  }
  void Disarm() {
    for (const Ref<WagonView>& wagon : Wagons()) {
      for (const Transform* gun : std::vector(wagon->Transform().Find("Car/Weapon")->Children()))
        DestroyNow(&gun->Owner());
    }
  }

  TestApp test;
  int hits = 0, deaths = 0;

 private:
  std::filesystem::path _folder = std::filesystem::temp_directory_path() / ("arena" + std::to_string(getpid()));
};

TEST_F(ArenaTest, MonstersBiteAndFall) {
  test.Seconds(10);
  EXPECT_LT(Train().GetParameterValue(EntityParameters::CURRENT_HEALTH), 1000);
  EXPECT_GT(deaths, 5);
}

TEST_F(ArenaTest, EveryGunHits) {
  Train().SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
  Disarm();
  Transform* const holder = Wagons().back()->Transform().Find("Car/Weapon");  // where most Burrs are
  const GameConfigDTO& config = ServicesManager::Instance().GetService<GameConfigService>()->GameConfig();
  for (const WeaponConfigDTO& weapon : config.combat.weapons) {
    for (const size_t level : {0, 2, 4}) {  // those between are the same ones
      const auto gun = Content::Current().Load<Template>(weapon.entityIds[level])->Instantiate(holder);
      for (const Ref<EntityView>& view : gun->GetAllInChildren<EntityView>()) view->SetParent(&Train());
      hits = 0;
      for (int i = 0; i < 10 && hits == 0; ++i) test.Seconds(1);
      EXPECT_GT(hits, 0) << weapon.entityIds[level];
      DestroyNow(gun);
      test.Seconds(0.5);
    }
  }
}

TEST_F(ArenaTest, EverybodyStandsStillInAPause) {
  const auto bodies = [] {
    std::vector<std::pair<Vector3, Vector3>> places;
    for (EntityController& burr :
         ServicesManager::Instance().GetService<EntityService>()->GetControllers(EEntityGroup::ENEMY)) {
      if (Transform* body = burr.Transforms().root->Find("Look/Body")) {
        places.emplace_back(burr.Transforms().root->Position(), body->LocalPosition());
      }
    }
    return places;
  };
  test.Seconds(3);
  const auto pause = ServicesManager::Instance().GetService<SimulationService>()->Pause();
  test.Frames();
  const auto before = bodies();
  EXPECT_GT(before.size(), 5u);
  test.Seconds(0.3);
  EXPECT_EQ(bodies(), before);
  pause->Dispose();
  test.Seconds(0.3);
  EXPECT_NE(bodies(), before);
}

TEST_F(ArenaTest, WhatIsInTheWayCostsSpeed) {
  Disarm();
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
    test.Seconds(4);
    const float ahead = train.GetParameterValue(P::CURRENT_POSITION) + 3;
    const Vector3 place = RailwaySearcher(RailwaysController::Current()).SearchPoint(ahead).EvaluatePosition();
    const PoolableAssetReference reference{AssetReference(what)};
    const Ptr<EntityController> thing(&test.Await(reference.TryGet(place, {}))->Get<EntityView>()->Controller());
    thing->Model().Parameters().Subscribe(P::CURRENT_HEALTH, onThing);
    lost = 0;
    isRammed = false;
    float speed = 0;
    for (int i = 0; i < 200 && !isRammed; ++i) {
      speed = train.GetParameterValue(P::CURRENT_SPEED);
      test.Frames();
    }
    thing->Model().Parameters().Unsubscribe(P::CURRENT_HEALTH, onThing);
    EXPECT_TRUE(isRammed) << what;
    EXPECT_NEAR(train.GetParameterValue(P::CURRENT_SPEED) / speed, speedLeft, 0.05f) << what;
    EXPECT_EQ(lost, cost) << what;
  }
  train.Model().Parameters().Unsubscribe(P::CURRENT_HEALTH, onTrain);
}

TEST_F(ArenaTest, PerksDoWhatTheirCardsSay) {
  const auto entities = ServicesManager::Instance().GetService<EntityService>();
  const auto upgrades = ServicesManager::Instance().GetService<UpgradeService>();
  struct Case {
    const char* perk;
    EntityControllerRequest who;
    EntityParameter parameter;
    float factor;  // at its third level
  };
  const EntityControllerRequest clipper = EntityControllerRequest().ConfigId("clipper"), train(EEntityGroup::PLAYER);
  const Case cases[] = {
      {"doubleEspresso", clipper, P::FIRE_RATE, 1.36f},
      {"heavyPost", clipper, P::DAMAGE, 1.36f},
      {"spyglass", clipper, P::RANGE, 1.36f},
      {"twoForOne", clipper, P::PROJECTILES_PER_SHOT, 4},
      {"rivets", train, P::DAMAGE_MULTIPLIER, 0.73f},
      {"sharpPlough", train, P::DAMAGE, 2.5f},
      {"warmBoiler", EEntityGroup::ENERGY, P::AMOUNT_PER_SECOND, 1.75f},
      {"coldFeet", EEntityGroup::ENEMY, P::FIRE_RATE, 0.85f},
      {"tipJar", EEntityGroup::ENEMY, P::REWARD_CHANCE, 1.9f},
      {"bigGame", EntityTag("big"), P::DAMAGE_MULTIPLIER, 1.45f},
  };
  for (const Case& c : cases) upgrades->AddEntityLevel(c.perk, 3, EUpgradeType::RoguelikeIngame);
  ServicesManager::Instance().GetService<LoadoutService>()->UpdateLoadout(ELoadoutMask::PERK);
  Content::Current().Load<Template>("burrs/Clod")->Instantiate();
  test.Frames(5);
  for (const Case& c : cases) {
    int found = 0;
    for (EntityController& entity : entities->GetControllers(c.who)) {
      const float before = entity.GetParameterValue(c.parameter, EEntityParameterMode::Base);
      if (before == 0) continue;  // such as the bite of a log
      EXPECT_NEAR(entity.GetParameterValue(c.parameter) / before, c.factor, 0.01f) << c.perk << ", " << entity.Id();
      ++found;
    }
    EXPECT_GT(found, 0) << c.perk;
  }
}

TEST_F(ArenaTest, AWagonIsCoupledOnWhileTheTrainDrives) {
  const auto upgrades = ServicesManager::Instance().GetService<UpgradeService>();
  const auto loadout = ServicesManager::Instance().GetService<LoadoutService>();
  for (const char* id : {"teaCar", "dynamoCar", "sorbetCar"}) upgrades->ResetEntityLevels(id);
  loadout->UpdateLoadout(ELoadoutMask::WAGON);
  test.Frames(3);
  const std::vector<Ref<WagonView>>& wagons = Train().GetEntityComponent<EntityPlayer>()->WagonSpawnerView()->Wagons();
  ASSERT_EQ(wagons.size(), 3);
  const auto distance = [&] {
    return (wagons[2]->Transform().Position() - wagons[3]->Transform().Position()).Length();
  };

  auto pause = ServicesManager::Instance().GetService<SimulationService>()->Pause();  // as the offer's popup does
  const Vector3 place = wagons[0]->Transform().Position();
  upgrades->AddEntityLevel("dynamoCar", 1, EUpgradeType::RoguelikeIngame);
  loadout->UpdateLoadout(ELoadoutMask::WAGON);
  test.Frames(5);
  ASSERT_EQ(wagons.size(), 4);
  EXPECT_EQ(wagons[0]->Transform().Position(), place);
  EXPECT_NEAR(distance(), 5.6f, 0.1f);

  int shots = 0;
  for (const auto& entity : wagons[3]->Owner().GetAllInChildren<EntityView>()) {
    if (entity->Controller().Id() != "coil") continue;
    entity->Controller().AddListener<ShootEvent>([&](const ShootEvent&) { ++shots; });
  }
  pause->Dispose();
  test.Seconds(10);
  EXPECT_GT(shots, 0);
  EXPECT_GT((wagons[0]->Transform().Position() - place).Length(), 20);
  EXPECT_NEAR(distance(), 5.6f, 0.1f);
}

TEST_F(ArenaTest, TheTrainComesBackWithAllItsWagons) {
  const size_t count = Wagons().size();
  const float place = Train().GetParameterValue(EntityParameters::CURRENT_POSITION);
  Train().EventDispatcher()->Raise<DoResetEntityEvent>();
  ServicesManager::Instance().GetService<GameplayService>()->SpawnPlayer();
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

// A train that nobody attacks but those whom the test sends, and one gun that fires.
class MeasuredArenaTest : public ArenaTest {
 protected:
  MeasuredArenaTest() {
    DestroyNow(Ref<Component>(SceneWorld::Current().FindFirst<Arena>(true)));
    Drive(false);
  }
  ~MeasuredArenaTest() override { Clear(); }

  void Drive(bool on) { Train().SetParameter(P::MAX_SPEED, on ? 6.5f : 0); }
  void Clear() {
    if (target) target->Model().Parameters().Unsubscribe(P::CURRENT_HEALTH, _onTarget);
    target = nullptr;
    std::vector<Ptr<EntityController>> burrs;
    for (EntityController& burr : Entities()->GetControllers(EEntityGroup::ENEMY)) burrs.emplace_back(&burr);
    for (const auto& burr : burrs) burr->EventDispatcher()->Raise<DoResetEntityEvent>();
  }
  // Couples this wagon on, behind the locomotive. Its gun alone fires.
  const WagonView& Use(const std::string& id, int level) {
    const auto upgrades = ServicesManager::Instance().GetService<UpgradeService>();
    const CombatConfigDTO& combat = ServicesManager::Instance().GetService<GameConfigService>()->GameConfig().combat;
    for (const WagonConfigDTO& wagon : combat.wagons) upgrades->ResetEntityLevels(wagon.id);
    if (id != "bluebell") upgrades->AddEntityLevel("bluebell", 1, EUpgradeType::RoguelikeIngame);
    upgrades->AddEntityLevel(id, level, EUpgradeType::RoguelikeIngame);
    ServicesManager::Instance().GetService<LoadoutService>()->UpdateLoadout(ELoadoutMask::WAGON);
    test.Frames(5);
    for (const Ref<WagonView>& wagon : Wagons()) {
      for (const auto& gun : wagon->Transform().Find("Car/Weapon")->Owner().GetAllInChildren<EntityView>()) {
        gun->Controller().SetParameter(P::STUNNED, wagon->WagonId() != id);
      }
    }
    return *Wagons().back();
  }
  // On the ground, from the gun of the last wagon.
  Vector3 Place(float right, float ahead) {
    const Transform& wagon = Wagons().back()->Transform();
    return WithY(wagon.Find("Car/Weapon")->Position(), 0) + wagon.Right() * right + wagon.Forward() * ahead;
  }
  EntityController& Send(const char* burr, Vector3 place) {
    const PoolableAssetReference reference{AssetReference(burr)};
    return test.Await(reference.TryGet(place, {}))->Get<EntityView>()->Controller();
  }
  // One who does nothing but stand there, and lives long.
  void Target(Vector3 place) {
    Clear();
    target = Ptr(&Send("burrs/Nib", place));
    for (const auto& [parameter, value] : {std::pair(P::MAX_SPEED, 0.f), {P::STUNNED, 1.f}, {P::MAX_HEALTH, 1e5f}}) {
      target->SetParameter(parameter, value);
    }
    damage = 0;
    target->Model().Parameters().Subscribe(P::CURRENT_HEALTH, _onTarget);
  }
  static Ref<EntityService> Entities() { return ServicesManager::Instance().GetService<EntityService>(); }

  Ptr<EntityController> target;
  float damage = 0;  // that it got from hits

 private:
  const EntityParametersContainer::OnChange _onTarget{[this](const EntityParameterDTO& change) {
    if (change.sourceInfo.attackType != EAttackType::Effect) damage += change.previousBaseValue - change.baseValue;
  }};
};

TEST_F(MeasuredArenaTest, WagonsHitAsHardAsTheirLevels) {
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
      damage = 0;
      test.Seconds(kSeconds);
      const float expected = c.damage / c.pause * kLevels[level - 1];
      EXPECT_NEAR(damage / kSeconds / expected, 1, 0.2f) << c.wagon << " " << level;  // a shot more or less
    }
  }
}

TEST_F(MeasuredArenaTest, ASpyglassLetsAllGunsHitFarther) {
  ServicesManager::Instance().GetService<UpgradeService>()->AddEntityLevel("spyglass", 3,
                                                                           EUpgradeType::RoguelikeIngame);
  ServicesManager::Instance().GetService<LoadoutService>()->UpdateLoadout(ELoadoutMask::PERK);
  const std::pair<const char*, float> ranges[] = {{"bluebell", 20},  {"parcelVan", 28}, {"teaCar", 8.5f},
                                                  {"dynamoCar", 12}, {"sorbetCar", 16}, {"lampCar", 34}};
  for (const auto& [wagon, range] : ranges) {
    for (const int level : {1, 3, 5}) {
      Use(wagon, level);
      Target(Place(range * 1.28f, 0));
      test.Seconds(5);
      EXPECT_GT(damage, 0) << wagon << " " << level;
    }
  }
}

// Shots fly over the ground, which the train leaves behind.
TEST_F(MeasuredArenaTest, ADrivingTrainHitsAndIsHit) {
  Drive(true);
  Use("teaCar", 1);
  test.Seconds(3);
  Target(Place(2.2f, 6));
  for (int i = 0; i < 250; ++i) {
    test.Frames();
    target->Transforms().root->SetPosition(Place(2.2f, 6));
  }
  EXPECT_GT(damage, 5.5f * 15);

  Use("toolVan", 1);
  Clear();
  Send("burrs/Quill", Place(0, -14));
  float lost = 0;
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
  const auto distance = [&] { return Distance(WithY(nib.TargetPosition(), 0), Place(0, 0)); };
  const float before = distance();
  ServicesManager::Instance().GetService<GameplayService>()->SpawnEntity(
      SpawningData().Tag("spawner_player").EntityId("abilities/FullWhistle"));
  test.Seconds(1.4);
  EXPECT_GT(distance(), before + 1);
  EXPECT_GT(nib.GetParameterValue(P::STUNNED), 0);
  test.Seconds(0.4);
  EXPECT_EQ(nib.GetParameterValue(P::STUNNED), 0);
  test.Seconds(2);
  EXPECT_LT(distance(), 4);
}

}  // namespace
}  // namespace vantor
