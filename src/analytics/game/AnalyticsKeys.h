/*
 * Holds text constants that stand for three kinds of thing: names of events, names of parameters
 * and a few fixed values such as COMPLETE or items. The constants are free to be renamed in code,
 * but a changed text changes what the providers receive. Each one is a plain const char*, so ==
 * between a key and another pointer compares addresses; compare them as strings.
 */
#pragma once

namespace vantor {

// The names of the game's own events, of their parameters, and of what is counted for them. Providers deliver them as
// they stand here.
struct AnalyticsKeys {
  using Key = const char*;

  static constexpr Key StartGame = "start_game";
  static constexpr Key AttackLevel = "attack_level";
  static constexpr Key HealthLevel = "health_level";
  static constexpr Key ProgressionType = "progression_type";
  static constexpr Key ProgressionName = "progression_name";
  static constexpr Key TimesPlayed = "times_played";
  static constexpr Key LevelId = "level_id";
  static constexpr Key StageId = "stage_id";
  // Counted from zero, unlike the stage: the very first stage is told as stage_id=1 with
  // world_id=0.
  static constexpr Key WorldId = "world_id";
  static constexpr Key SlotLevel = "slot_level";
  static constexpr Key EndGame = "end_game";
  static constexpr Key Status = "status";
  static constexpr Key PercentageProgression = "pct_progression";
  static constexpr Key AbilitiesCounts = "abilities_counts";
  static constexpr Key UpgradesChosen = "upgrades_chosen";
  static constexpr Key Resurrection = "resurrection";
  static constexpr Key UpgradesOffered = "upgrades_offered";
  // Told for a rewarded button in general; which one it was stands in rv_placement_name.
  static constexpr Key RerollPressed = "rv_button_pressed";
  static constexpr Key UpgradeType = "upgrade_type";
  static constexpr Key Category = "category";
  static constexpr Key Slot = "slot";
  // Its meaning depends on the event: the category, pet, in element_received, but the rarity,
  // rare, in element_equipped.
  static constexpr Key Type = "type";
  static constexpr Key Level = "level";
  static constexpr Key ElementName = "element_name";
  static constexpr Key Source = "source";
  static constexpr Key ElementUpgraded = "element_upgraded";
  static constexpr Key ContentCompleted = "content_completed";
  static constexpr Key StepId = "step_id";
  static constexpr Key GranularProgression = "granular_progression";
  static constexpr Key CompleteStatus = "COMPLETE";
  static constexpr Key FailStatus = "FAIL";
  static constexpr Key PlacementName = "rv_placement_name";
  static constexpr Key ManaLeft = "mana_left";
  static constexpr Key RaceTimer = "race_timer";
  static constexpr Key ElementEquipped = "element_equipped";
  static constexpr Key ElementUnlocked = "element_unlocked";
  static constexpr Key ElementReceived = "element_received";
  // Names an event, and the same text is also a parameter of tournament_update, where it holds a
  // day.
  static constexpr Key MissionStart = "mission_start";
  static constexpr Key MissionEnd = "mission_end";
  static constexpr Key MissionId = "mission_id";
  static constexpr Key IndexId = "index_id";
  static constexpr Key MissionType = "mission_type";
  static constexpr Key UpgradeAvailable = "upgrade_available";
  static constexpr Key AbilityUsed = "ability_used";
  static constexpr Key CostValue = "cost_value";
  static constexpr Key ResourceBalance = "resource_balance";
  static constexpr Key AbilitiesSelected = "abilities_selected";
  static constexpr Key AbilitiesAvailable = "abilities_available";
  static constexpr Key ManaCapReached = "mana_cap_reached";
  static constexpr Key DuplicateReward = "duplicate_reward";
  static constexpr Key InventoryUpdate = "inventory_update";
  static constexpr Key SourceItems = "items";
  // A list in brackets of rarity and id, as in [common_cat], or Empty for a slot without gear.
  static constexpr Key ItemSelected = "item_selected";
  static constexpr Key ItemAvailable = "item_available";

  // What the inventory counts for them. The settings document names these as untracked.
  static constexpr Key CurrentStageAttempts = "currentStageAttempts";
  // Seconds played, counted up to 3600. The count is saved under this text, so another text would
  // lose what players have gathered.
  static constexpr Key AdjustEventTimer = "adjustEventTimer";
  static constexpr Key ContentEnded = "contentEnded";
  // Keeps a stage that was told from being told again after a restart.
  static constexpr Key PreviousGranularProgression = "previousGranularProgression";

  static constexpr Key TournamentUpdate = "tournament_update";
  static constexpr Key TournamentId = "tournament_id";
  static constexpr Key StepName = "step_name";
  // In hours: a mission that ends the day after it starts has 24.
  static constexpr Key Duration = "duration";
  static constexpr Key MissionName = "mission_name";
  static constexpr Key RewardsValues = "rewards_values";
  static constexpr Key Description = "description";
  static constexpr Key MissionGoal = "mission_goal";
  static constexpr Key TotalPowerLevel = "total_power_level";
  static constexpr Key PowerLevelBreakdown = "power_level_breakdown";
};

}  // namespace vantor
