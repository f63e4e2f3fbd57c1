#include <gtest/gtest.h>

#include "app/Types.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/ContentScenes.h"
#include "engine/launcher/Launcher.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "entities/model/EntityService.h"
#include "entities/model/TargetingEvent.h"

namespace vantor {
namespace {

using namespace engine;

// All that fights together, with the content as it is.
TEST(ArenaTest, MonstersBiteAndFall) {
  TestApp test;
  RegisterEngineTypes();
  RegisterTypes();
  const auto folder = std::filesystem::temp_directory_path() / ("arena" + std::to_string(getpid()));
  Application::Current().SetDataFolder(folder);
  Content::Current().Mount(Content::ProjectFolder());
  SceneWorld::Current().SetSource(New<ContentScenes>());
  test.Await(SceneWorld::Current().Load("Arena")->Done());
  test.Seconds(5);
  int deaths = 0;
  const auto bus = ServicesManager::Instance().GetService<EventDispatcherService>();
  bus->AddListener<TargetingEvent>(EventDispatcher::Listener<TargetingEvent>([&](const TargetingEvent& event) {
    deaths += event.Type == ETargetingEventType::Global_Killed && event.target.Model().Group() == EEntityGroup::ENEMY;
  }));
  test.Seconds(10);
  const auto train = ServicesManager::Instance().GetService<EntityService>()->TryGettingPlayerEntity();
  EXPECT_LT(train->GetParameterValue(EntityParameters::CURRENT_HEALTH), 1000);
  EXPECT_GT(deaths, 5);
  for (const LogEntry& entry : test.log) EXPECT_EQ(entry.kind, LogKind::Log) << entry.text;
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace vantor
