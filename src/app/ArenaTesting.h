/*
 * Fixtures for tests that run the arena scene with its real content. ArenaTest loads the scene and
 * counts hits and deaths of enemies from targeting events. MeasuredArenaTest serves tests that
 * need figures: it takes the Arena component out, stops the train, lets the gun of one wagon fire
 * and adds up the damage that one long-lived target takes. Use comes before Target, since Place
 * measures from the wagon that is last at that moment.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "app/Start.h"
#include "app/arena/Arena.h"
#include "assets/pools/PoolableAssetReference.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/services/GetService.h"
#include "core/values/MathHelper.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "engine/system/Testing.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "entities/model/TargetingEvent.h"
#include "loadout/upgrades/UpgradeService.h"
#include "run/train/EntityPlayer.h"
#include "run/train/WagonSpawnerView.h"

namespace vantor {

// All that fights together, with the content as it is. Whatever else than plain words comes to the log is a failure.
class ArenaTest : public testing::Test {
 protected:
  using P = EntityParameters;

  ArenaTest() {
    engine::Application::Current().SetDataFolder(folder);
    // Content is mounted before the scene is loaded, as the scene source set below reads from it.
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    PrepareScene();
    engine::SceneWorld::Current().SetSource(engine::New<engine::ContentScenes>());
    test.Await(engine::SceneWorld::Current().Load("Arena")->Done());
    test.Seconds(5);
    Get<EventDispatcherService>()->AddListener<TargetingEvent>(
        EventDispatcher::Listener<TargetingEvent>([this](const TargetingEvent& event) {
          if (event.target.Model().Group() != EEntityGroup::ENEMY) return;
          deaths += event.Type == ETargetingEventType::Global_Killed;
          // Ramming is left out, so that a train running over an enemy doesn't pass for a gun that
          // hits.
          hits += event.Type == ETargetingEventType::Global_Attacked && event.AttackType != EAttackType::Ramming;
        }));
  }
  ~ArenaTest() override {
    for (const engine::LogEntry& entry : test.log) EXPECT_EQ(entry.kind, engine::LogKind::Log) << entry.text;
  }

  template <class T>
  static engine::Ref<T> Get() {
    return GetService<T>();
  }
  static EntityController& Train() { return *Get<EntityService>()->TryGettingPlayerEntity(); }
  static const std::vector<engine::Ref<WagonView>>& Wagons() {
    return Train().GetEntityComponent<EntityPlayer>()->WagonSpawnerView()->Wagons();
  }
  static void Disarm() {
    for (const engine::Ref<WagonView>& wagon : Wagons()) {
      // Loops over a copy of the children, because DestroyNow changes the list itself.
      for (const engine::Transform* gun : std::vector(wagon->Transform().Find("Car/Weapon")->Children()))
        DestroyNow(&gun->Owner());
    }
  }
  // As a choice during the run does it.
  void Take(const std::string& id, int levels = 1) {
    Get<UpgradeService>()->AddEntityLevel(id, levels, EUpgradeType::RoguelikeIngame);
    Get<LoadoutService>()->UpdateLoadout(Get<UpgradeService>()->EntityIdToMask(id));
    test.Frames(5);
  }

  engine::TestFolder folder;  // goes after the application, which writes to its end
  engine::TestApp test;
  int hits = 0, deaths = 0;
};

// A train that nobody attacks but those whom the test sends, and one gun that fires.
class MeasuredArenaTest : public ArenaTest {
 protected:
  MeasuredArenaTest() {
    DestroyNow(engine::Ref<engine::Component>(engine::SceneWorld::Current().FindFirst<Arena>(true)));
    Drive(false);
  }
  // Clear runs here while _onTarget still exists; the members go after this body.
  ~MeasuredArenaTest() override { Clear(); }

  void Drive(bool on) { Train().SetParameter(P::MAX_SPEED, on ? 6.5f : 0); }
  void Clear() {
    if (target) target->Model().Parameters().Unsubscribe(P::CURRENT_HEALTH, _onTarget);
    target = nullptr;
    std::vector<engine::Ptr<EntityController>> burrs;
    // The enemies are copied into owning pointers first, since a reset may take a controller out
    // of the list that is being walked.
    for (EntityController& burr : Get<EntityService>()->GetControllers(EEntityGroup::ENEMY)) burrs.emplace_back(&burr);
    for (const auto& burr : burrs) burr->EventDispatcher()->Raise<DoResetEntityEvent>();
  }
  // Couples this wagon on, behind the locomotive. Its gun alone fires.
  const WagonView& Use(const std::string& id, int level = 1) {
    // Take adds levels, so they are reset first: a call with level 3 after one with level 2 gives
    // 3 and not 5.
    for (const WagonConfigDTO& wagon : Get<GameConfigService>()->GameConfig().combat.wagons) {
      Get<UpgradeService>()->ResetEntityLevels(wagon.id);
    }
    // The bluebell is there in any case and the wanted wagon is taken after it, so that
    // Wagons().back() is the one under test.
    if (id != "bluebell") Take("bluebell");
    Take(id, level);
    for (const engine::Ref<WagonView>& wagon : Wagons()) {
      for (const auto& gun : wagon->Transform().Find("Car/Weapon")->Owner().GetAllInChildren<EntityView>()) {
        // Guns of the other wagons get 1, which stuns them, and those of the wanted wagon get 0.
        gun->Controller().SetParameter(P::STUNNED, wagon->WagonId() != id);
      }
    }
    test.Seconds(0.6);  // until it has rolled in
    return *Wagons().back();
  }
  // On the ground, from the gun of the last wagon.
  engine::Vector3 Place(float right, float ahead) {
    const engine::Transform& wagon = Wagons().back()->Transform();
    // The offsets run along the wagon's own axes, so a place stays beside the train wherever the
    // track turns.
    return WithY(wagon.Find("Car/Weapon")->Position(), 0) + wagon.Right() * right + wagon.Forward() * ahead;
  }
  EntityController& Send(const std::string& burr, engine::Vector3 place) {
    const PoolableAssetReference reference{engine::AssetReference(burr)};
    const engine::Ref<engine::SceneObject> object = test.Await(reference.TryGet(place, {}));
    return object->Get<EntityView>()->Controller();
  }
  // One who does nothing but stand there, and lives long.
  void Target(engine::Vector3 place, const std::string& burr = "burrs/Nib") {
    // Removes the former target and other enemies first, so whoever is to stand beside the target
    // must be sent after this call.
    Clear();
    target = engine::Ptr(&Send(burr, place));
    for (const auto& [parameter, value] : {std::pair(P::MAX_SPEED, 0.f), {P::STUNNED, 1.f}, {P::MAX_HEALTH, 1e5f}}) {
      target->SetParameter(parameter, value);
    }
    damage = 0;
    // Subscribed after the parameters are set, so that no change made by the setup gets into
    // damage.
    target->Model().Parameters().Subscribe(P::CURRENT_HEALTH, _onTarget);
  }

  engine::Ptr<EntityController> target;
  float damage = 0;  // that it got from hits

 private:
  const EntityParametersContainer::OnChange _onTarget{[this](const EntityParameterDTO& change) {
    // Damage from effects is left out. A drop from 100 to 66 adds 34, and a rise would be
    // subtracted.
    if (change.sourceInfo.attackType != EAttackType::Effect) damage += change.previousBaseValue - change.baseValue;
  }};
};

}  // namespace vantor
