#pragma once

#include "framework/analytics/AnalyticsObject.h"
#include "inventory/requirements/Testing.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "shop/ads/AdsService.h"

namespace vantor {

// Goes after the game, which writes to its end.
struct AdsFolder {
  ~AdsFolder() { std::filesystem::remove_all(path); }
  const std::filesystem::path path = std::filesystem::temp_directory_path() / ("ads" + std::to_string(getpid()));
};

// One run of the game without a network, with all that ads are about and the templates of content/. There is no
// provider yet.
struct AdsGame : AdsFolder, RequirementsGame {
  explicit AdsGame(std::string document)
      : RequirementsGame(path,
                         std::make_unique<engine::SteppedClock>(std::chrono::sys_days(std::chrono::year(2026) / 2 / 1)),
                         std::move(document)) {
    inventory = Serve<PlayerInventoryService>(test);
    ads = Serve<AdsService>(test);
    analytics->OnEvent.Add([this](const engine::Ptr<UserEvent>& event) { events.push_back(event); });
    Begin();
  }
  // The names of the events since the last call that contain the text.
  std::string TakeEvents(std::string_view text) {
    test.Frames();
    std::string names;
    for (const auto& event : std::exchange(events, {})) {
      if (event->Key().find(text) == std::string::npos) continue;
      names += (names.empty() ? "" : ", ") + event->Key();
    }
    return names;
  }

  engine::Ref<PlayerInventoryService> inventory;
  engine::Ref<AdsService> ads;
  std::vector<engine::Ptr<UserEvent>> events;
};

}  // namespace vantor
