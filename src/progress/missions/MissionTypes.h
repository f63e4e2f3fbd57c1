#pragma once

#include <string_view>

namespace vantor {

// What missions can ask for.
struct MissionTypes {
  static constexpr const char* LogInToGame = "LogInToGame";
  static constexpr const char* PlayXStages = "PlayXStages";
  static constexpr const char* FinishChapter = "FinishChapter";
  static constexpr const char* UpgradeTrain = "UpgradeTrain";
  static constexpr const char* DefeatEntities = "DefeatEntities";
  static constexpr const char* UpgradeEquipment = "UpgradeEquipment";
  static constexpr const char* SpendEnergy = "SpendEnergy";
  static constexpr const char* HealEntity = "HealEntity";
  static constexpr const char* SpendCurrency = "SpendCurrency";
  static constexpr const char* EarnCurrency = "EarnCurrency";
  static constexpr const char* WatchRewardedVideo = "WatchRewardedVideo";

  // Nothing in the game counts for a mission of another type.
  static bool IsReported(std::string_view type);
};

}  // namespace vantor
