#pragma once

#include <string>
#include <string_view>

#include "engine/types/Enum.h"

namespace vantor {

// Ids of one family as keys of the inventory: gems are "currency.gems".
struct PrefixedResourceKey {
  std::string ToInventoryKey(std::string_view id) const { return std::string(prefix).append(id); }
  template <engine::DescribedEnum E>
  std::string ToInventoryKey(E value) const {
    return ToInventoryKey(engine::EnumText(value));
  }

  std::string_view prefix;
};

// Names under which the game stores its own numbers.
struct ResourceKeys {
  // Of the inventory.
  static constexpr const char* trainRoadProgress = "trainRoadProgress";
  static constexpr const char* playerStateDeferredReset = "playerStateDeferredReset";
  static constexpr const char* currentStage = "currentStage";
  static constexpr const char* currentChapter = "currentChapter";
  static constexpr const char* shownStage = "shownStage";
  static constexpr const char* shownChapter = "shownChapter";
  static constexpr const char* resetProgressToken = "resetProgressToken_2.0.4";
  static constexpr const char* weeklyMissionPoints = "weeklyMissionPoints";
  static constexpr const char* dailyMissionPoints = "dailyMissionPoints";
  static constexpr const char* firstTimeOpening = "firstTimeOpening";

  // Kinds of milestones for missions.
  static constexpr const char* weeklyMissionType = "weekly";
  static constexpr const char* dailyMissionType = "daily";

  // Resources of the train road.
  static constexpr const char* healthParameterId = "health";
  static constexpr const char* damageParameterId = "damage";

  // Requirements.
  static constexpr const char* freePartsRequirement = "daily_free_parts_offer_counter";
  static constexpr const char* unlockShopRequirement = "shop_button";
  static constexpr const char* mythicOfferRequirement = "mythic_affordable";
};

}  // namespace vantor
