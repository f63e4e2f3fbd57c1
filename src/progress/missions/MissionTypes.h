/*
 * Names the kinds of action that connect a tracker's reports to the type of a configured mission.
 * The strings are data, not just labels: configurations contain them, and a mission's type becomes
 * part of its analytics name and id. A kind that gets its first tracker also has to be added to
 * Reported, as nothing derives that list from the constants.
 */
#pragma once

#include <string_view>

namespace vantor {

// What missions can ask for.
struct MissionTypes {
  // Reported with amount 1 and no parameter, so a mission's parameter list doesn't restrict it.
  static constexpr const char* LogInToGame = "LogInToGame";
  static constexpr const char* PlayXStages = "PlayXStages";
  static constexpr const char* FinishChapter = "FinishChapter";
  static constexpr const char* UpgradeTrain = "UpgradeTrain";
  static constexpr const char* DefeatEntities = "DefeatEntities";
  static constexpr const char* UpgradeEquipment = "UpgradeEquipment";
  static constexpr const char* SpendEnergy = "SpendEnergy";
  static constexpr const char* HealEntity = "HealEntity";
  // The parameter tells currencies apart: a mission with the parameters ["gems"] ignores a report
  // about "trainParts".
  static constexpr const char* SpendCurrency = "SpendCurrency";
  static constexpr const char* EarnCurrency = "EarnCurrency";
  static constexpr const char* WatchRewardedVideo = "WatchRewardedVideo";

  // Missions may have these types, too, but nothing in the game reports them yet.
  static constexpr const char* OpenRewardBox = "OpenRewardBox";
  static constexpr const char* BulletDamage = "BulletDamage";
  static constexpr const char* FireDamage = "FireDamage";
  static constexpr const char* FreezeAndChillEnemies = "FreezeAndChillEnemies";
  static constexpr const char* ZapEnemiesElectricAttacks = "ZapEnemiesElectricAttacks";
  static constexpr const char* DefeatFlyingEnemies = "DefeatFlyingEnemies";
  static constexpr const char* BulletDamageInOneStage = "BulletDamageInOneStage";
  static constexpr const char* ExplosiveDamageInOneStage = "ExplosiveDamageInOneStage";
  static constexpr const char* AbilityDamageInOneStage = "AbilityDamageInOneStage";
  static constexpr const char* ZapEnemiesInOneStage = "ZapEnemiesInOneStage";
  static constexpr const char* FrostDamageInOneStage = "FrostDamageInOneStage";
  static constexpr const char* FireDamageInOneStage = "FireDamageInOneStage";
  // A different kind from FinishChapter, which is in Reported while this one is not.
  static constexpr const char* ClearChapter = "ClearChapter";
  static constexpr const char* ObtainCogs = "ObtainCogs";

  // Those that something in the game counts for.
  static constexpr std::string_view Reported[] = {
      LogInToGame, PlayXStages, FinishChapter, UpgradeTrain, DefeatEntities,     UpgradeEquipment,
      SpendEnergy, HealEntity,  SpendCurrency, EarnCurrency, WatchRewardedVideo,
  };
};

}  // namespace vantor
