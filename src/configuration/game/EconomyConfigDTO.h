#pragma once

#include "configuration/game/ConfigRows.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

// A step of the train road, in road order.
struct TrainRoadConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  int cost = 0;
  std::string rewardId;
};

// A lasting bonus to a parameter of all entities that have one of the tags.
struct TrainRoadResourceConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string name;
  std::string description;
  int priority = 0;
  std::string spriteId;
  int baseValue = 0;
  std::string linkedParameter;
  std::vector<std::string> entityTags;
  std::string upgradeType;
  float powerMultiplier = 0;
};

// One thing that a reward gives. The lines of one id are one reward.
struct RewardsConfigDTO {
  static void Describe(engine::TypeBuilder& type);
  // A line outside every list, with an id of its own, for rewards that developers try out.
  static RewardsConfigDTO CreateDebug(std::string parameter1, std::string parameter2, std::string parameter3,
                                      std::string parameter4);

  std::string id;
  std::string group;  // name of a reward group, which tells what the parameters mean
  std::string parameter1;
  std::string parameter2;
  std::string parameter3;
  std::string parameter4;
  std::string randomizationGroup;  // one of the lines that share it is drawn; empty for a line that is always given
  float weight = 0;
};

// The box in which a reward is shown.
struct RewardBoxesConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string rewardId;
  std::string name;  // empty for a box that needs none
  std::string closedBoxIconId;
  std::string openedBoxIconId;
};

struct CurrencyConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  int priority = 0;
  std::string name;
  std::string description;
  std::string iconId;
};

struct MissionConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string category;
  std::string type;
  std::vector<std::string> parameters;  // when there are any, only these count
  int minChapter = 0;                   // counted from 1
  int maxChapter = 0;
  std::string description;
  int completionAmount = 0;
};

struct MissionCategoriesConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  int missionAmount = 0;  // so many are offered at once
  int rewardAmount = 0;   // points for each
};

struct MissionRewardConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string type;  // "daily" or "weekly"
  int requiredPoints = 0;
  std::string rewardId;
};

struct TutorialRequirementsDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string tutorialId;
  std::string requirementId;
};

// What the player has of a resource at the start of each day.
struct ScheduledResetparameterDTO {
  static void Describe(engine::TypeBuilder& type);

  std::string parameterId;
  int amount = 0;
};

// Look-ups answer none when there is no such row.
struct EconomyConfigDTO {
  static void Describe(engine::TypeBuilder& type);

  const TrainRoadConfigDTO* GetTrainRoadById(std::string_view id) const { return GetById(trainRoad, id); }
  const TrainRoadResourceConfigDTO* GetTrainRoadResourceById(std::string_view id) const {
    return GetById(trainRoadResources, id);
  }
  const RewardBoxesConfigDTO* GetRewardBoxById(std::string_view id) const {
    return GetById(rewardBoxes, id, &RewardBoxesConfigDTO::rewardId);
  }
  const CurrencyConfigDTO* GetCurrencyById(std::string_view id) const { return GetById(currencies, id); }
  const MissionConfigDTO* GetMissionById(std::string_view id) const { return GetById(missions, id); }
  const MissionCategoriesConfigDTO* GetMissionCategoriesById(std::string_view id) const {
    return GetById(missionCategories, id);
  }
  const MissionRewardConfigDTO* GetMissionRewardById(std::string_view id) const { return GetById(missionRewards, id); }

  std::vector<TrainRoadConfigDTO> trainRoad;
  std::vector<TrainRoadResourceConfigDTO> trainRoadResources;
  std::vector<RewardsConfigDTO> rewards;
  std::vector<RewardBoxesConfigDTO> rewardBoxes;
  std::vector<CurrencyConfigDTO> currencies;
  std::vector<MissionConfigDTO> missions;
  std::vector<MissionCategoriesConfigDTO> missionCategories;
  std::vector<MissionRewardConfigDTO> missionRewards;
  std::vector<TutorialRequirementsDTO> tutorialRequirements;
  std::vector<ScheduledResetparameterDTO> scheduledResetParameters;
};

}  // namespace vantor
