#include <gtest/gtest.h>

#include "app/Types.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/launcher/Launcher.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "entities/model/EntityService.h"
#include "entities/model/EntityView.h"
#include "entities/model/TargetingEvent.h"
#include "settings/configuration/GameConfigDTO.h"
#include "settings/configuration/GameConfigService.h"

namespace vantor {
namespace {

using namespace engine;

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
  std::vector<Ref<SceneObject>> holders;
  for (const auto& weapon : SceneWorld::Current().FindAll<EntityView>()) {
    if (weapon->Controller().Id() == "clipper" || weapon->Controller().Id() == "mortar") {
      holders.emplace_back(&weapon->Transform().Parent()->Owner());
      DestroyNow(&weapon->Owner());
    }
  }
  ASSERT_EQ(holders.size(), 2);
  const GameConfigDTO& config = ServicesManager::Instance().GetService<GameConfigService>()->GameConfig();
  for (const WeaponConfigDTO& weapon : config.combat.weapons) {
    for (const size_t level : {0, 2, 4}) {  // those between are the same ones
      const auto gun =
          Content::Current().Load<Template>(weapon.entityIds[level])->Instantiate(&holders[0]->Transform());
      for (const Ref<EntityView>& view : gun->GetAllInChildren<EntityView>()) view->SetParent(&Train());
      hits = 0;
      for (int i = 0; i < 10 && hits == 0; ++i) test.Seconds(1);
      EXPECT_GT(hits, 0) << weapon.entityIds[level];
      DestroyNow(gun);
      test.Seconds(0.5);
    }
  }
}

}  // namespace
}  // namespace vantor
