/*
 * Sets up a small game for tests of progress. ProgressGame starts the services in a fixed order
 * and keeps references to those that tests use most. TestMissions stands in for the missions
 * service: it writes down the reports and answers with fixed dates.
 */
#pragma once

#include <filesystem>

#include "backend/online/OnlineCheckerService.h"
#include "backend/online/PingProxyService.h"
#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "configuration/remote/Testing.h"
#include "core/async/MainThreadExecutor.h"
#include "core/log/Testing.h"
#include "engine/base/Format.h"
#include "engine/content/Content.h"
#include "engine/system/Application.h"
#include "engine/system/Testing.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/events/EventDispatcherService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "player/store/DataCache.h"
#include "progress/missions/IMissionsService.h"

namespace vantor {

// Notes what it is told.
class TestMissions : public engine::Shared, public IService, public IMissionsService {
 public:
  static void Describe(engine::TypeBuilder& type) { type.Class<TestMissions>().Base<IService>(); }
  engine::Task<ServiceInitializationResponse> AsyncInit() override { co_return ServiceInitializationResponse::Success; }
  void ResetService() override {}

  void AddProgress(std::string_view missionType, int amount, std::string_view parameter) override {
    // Each report ends with a semicolon, so several can be compared as one string, in the order in
    // which they came: "DefeatEntities 2 nib;".
    told += engine::Format("{0} {1} {2};", missionType, amount, parameter);
  }
  // The fixed days fit the interface: a Monday, the Thursday of that week and the Friday after it,
  // with 24 hours between the last two. Expected analytics ids contain the second, so changing it
  // breaks those tests.
  std::string GetWeekStartingDate() const override { return "04/03/2024"; }
  std::string GetStartingDate() const override { return "07/03/2024"; }
  std::string GetEndingDate() const override { return "08/03/2024"; }
  int GetDuration() const override { return 24; }

  // Empties the notes as well, so the next call returns only what came in between.
  std::string Take() { return std::exchange(told, {}); }
  std::string told;
};

// One start of the game without a network, with what all progress is about. The document replaces what it names of the
// shipped configuration.
struct ProgressGame {
  explicit ProgressGame(const std::filesystem::path& folder, std::string document = "{}") {
    // Set before any service starts, so that what they store belongs to the folder of this test.
    engine::Application::Current().SetDataFolder(folder);
    engine::Content::Current().Mount(engine::Content::ProjectFolder());
    LogEverything();
    // The document has to be served before GameConfigService starts below, or it could not shape
    // the configuration.
    ServeDocument(test, std::move(document));
    Serve<MainThreadExecutor>(test);
    bus = Serve<EventDispatcherService>(test);
    local = Serve<DataCacheLocal>(test);
    Serve<DataCache>(test);
    Serve<AnalyticsService>(test);
    Serve<PingProxyService>(test);
    Serve<OnlineCheckerService>(test);
    inventory = Serve<PlayerInventoryService>(test);
    config = &Serve<GameConfigService>(test)->GameConfig();
    // Drops what was logged during the start, so a test finds only its own messages.
    test.log.clear();
  }

  // Declared first, so it is made before the references below and destroyed after them.
  engine::TestApp test{0.1};
  engine::Ref<EventDispatcherService> bus;
  engine::Ref<DataCacheLocal> local;
  engine::Ref<PlayerInventoryService> inventory;
  // Points into the configuration held by GameConfigService and isn't owned here. MissionInfo
  // keeps references into it, too, so it has to outlive them.
  const GameConfigDTO* config;
};

}  // namespace vantor
