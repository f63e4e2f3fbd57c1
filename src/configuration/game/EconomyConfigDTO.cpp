/*
 * Describes the economy records by giving each listed member a name and, where its text has to
 * follow a rule, options. An Option belongs to the Field just before it, so a Field put in between
 * would take the option over. The configuration checks walk these descriptions: the names make up
 * the paths in their messages, and the options tell which ids, rows, addresses, parameters and
 * tags to verify. CreateDebug is apart from this and builds a reward line in code.
 */
#include "configuration/game/EconomyConfigDTO.h"

#include "engine/base/Uuid.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::TypeBuilder;

// The reward may not be empty, as RowOf stands without Optional. The cost is a number, which the
// walk over texts passes by, so Check::Run tests it separately.
void TrainRoadConfigDTO::Describe(TypeBuilder& type) {
  type.Class<TrainRoadConfigDTO>()
      .Field("id", &TrainRoadConfigDTO::id)
      .Option("Id")
      .Field("cost", &TrainRoadConfigDTO::cost)
      .Field("rewardId", &TrainRoadConfigDTO::rewardId)
      .Option("RowOf", "economy.rewards");
}

// Tag stands on a list and so holds for each of the entityTags. The name, description and
// upgradeType have no option, and CheckText accepts whatever they say.
void TrainRoadResourceConfigDTO::Describe(TypeBuilder& type) {
  type.Class<TrainRoadResourceConfigDTO>()
      .Field("id", &TrainRoadResourceConfigDTO::id)
      .Option("Id")
      .Field("name", &TrainRoadResourceConfigDTO::name)
      .Field("description", &TrainRoadResourceConfigDTO::description)
      .Field("priority", &TrainRoadResourceConfigDTO::priority)
      .Field("spriteId", &TrainRoadResourceConfigDTO::spriteId)
      .Option("Address")
      .Field("baseValue", &TrainRoadResourceConfigDTO::baseValue)
      .Field("linkedParameter", &TrainRoadResourceConfigDTO::linkedParameter)
      .Option("Parameter")
      .Field("entityTags", &TrainRoadResourceConfigDTO::entityTags)
      .Option("Tag")
      .Field("upgradeType", &TrainRoadResourceConfigDTO::upgradeType)
      .Field("powerMultiplier", &TrainRoadResourceConfigDTO::powerMultiplier);
}

// What parameter1 and parameter2 must be depends on the group, which a fixed option can't express;
// CheckRewards verifies them with its table of groups. Without Shared, the second line of a reward
// would be told as a repeated id.
void RewardsConfigDTO::Describe(TypeBuilder& type) {
  type.Class<RewardsConfigDTO>()
      .Field("id", &RewardsConfigDTO::id)
      .Option("Id")
      .Option("Shared")
      .Field("group", &RewardsConfigDTO::group)
      .Field("parameter1", &RewardsConfigDTO::parameter1)
      .Field("parameter2", &RewardsConfigDTO::parameter2)
      .Field("parameter3", &RewardsConfigDTO::parameter3)
      .Field("parameter4", &RewardsConfigDTO::parameter4)
      .Field("randomizationGroup", &RewardsConfigDTO::randomizationGroup)
      .Field("weight", &RewardsConfigDTO::weight);
}

// The rewardId has two roles: it names the box, so a reward can have one box at most, and it must
// be the id of a line in economy.rewards.
void RewardBoxesConfigDTO::Describe(TypeBuilder& type) {
  type.Class<RewardBoxesConfigDTO>()
      .Field("rewardId", &RewardBoxesConfigDTO::rewardId)
      .Option("Id")
      .Option("RowOf", "economy.rewards")
      .Field("name", &RewardBoxesConfigDTO::name)
      .Field("closedBoxIconId", &RewardBoxesConfigDTO::closedBoxIconId)
      .Option("Address")
      .Field("openedBoxIconId", &RewardBoxesConfigDTO::openedBoxIconId)
      .Option("Address");
}

void CurrencyConfigDTO::Describe(TypeBuilder& type) {
  type.Class<CurrencyConfigDTO>()
      .Field("id", &CurrencyConfigDTO::id)
      .Option("Id")
      .Field("priority", &CurrencyConfigDTO::priority)
      .Field("name", &CurrencyConfigDTO::name)
      .Field("description", &CurrencyConfigDTO::description)
      .Field("iconId", &CurrencyConfigDTO::iconId)
      .Option("Address");
}

// An unknown or empty category is told as a mistake, while type and parameters are free texts to
// the checks.
void MissionConfigDTO::Describe(TypeBuilder& type) {
  type.Class<MissionConfigDTO>()
      .Field("id", &MissionConfigDTO::id)
      .Option("Id")
      .Field("category", &MissionConfigDTO::category)
      .Option("RowOf", "economy.missionCategories")
      .Field("type", &MissionConfigDTO::type)
      .Field("parameters", &MissionConfigDTO::parameters)
      .Field("minChapter", &MissionConfigDTO::minChapter)
      .Field("maxChapter", &MissionConfigDTO::maxChapter)
      .Field("description", &MissionConfigDTO::description)
      .Field("completionAmount", &MissionConfigDTO::completionAmount);
}

void MissionCategoriesConfigDTO::Describe(TypeBuilder& type) {
  type.Class<MissionCategoriesConfigDTO>()
      .Field("id", &MissionCategoriesConfigDTO::id)
      .Option("Id")
      .Field("missionAmount", &MissionCategoriesConfigDTO::missionAmount)
      .Field("rewardAmount", &MissionCategoriesConfigDTO::rewardAmount);
}

void MissionRewardConfigDTO::Describe(TypeBuilder& type) {
  type.Class<MissionRewardConfigDTO>()
      .Field("id", &MissionRewardConfigDTO::id)
      .Option("Id")
      .Field("type", &MissionRewardConfigDTO::type)
      .Field("requiredPoints", &MissionRewardConfigDTO::requiredPoints)
      .Field("rewardId", &MissionRewardConfigDTO::rewardId)
      .Option("RowOf", "economy.rewards");
}

// The tutorialId isn't marked as an Id, so several rows may carry the same one, each with another
// requirement.
void TutorialRequirementsDTO::Describe(TypeBuilder& type) {
  type.Class<TutorialRequirementsDTO>()
      .Field("tutorialId", &TutorialRequirementsDTO::tutorialId)
      .Field("requirementId", &TutorialRequirementsDTO::requirementId)
      .Option("Requirement");
}

void ScheduledResetparameterDTO::Describe(TypeBuilder& type) {
  type.Class<ScheduledResetparameterDTO>()
      .Field("parameterId", &ScheduledResetparameterDTO::parameterId)
      .Field("amount", &ScheduledResetparameterDTO::amount);
}

// The line has no randomizationGroup, so it isn't part of a draw. Its group "unknown" is none of
// those that CheckRewards accepts, so it would be told as a mistake if it were put into the
// configured rewards.
RewardsConfigDTO RewardsConfigDTO::CreateDebug(std::string parameter1, std::string parameter2, std::string parameter3,
                                               std::string parameter4) {
  // The values go to the members by position, so their order must stay that of the declarations in
  // RewardsConfigDTO. Most are strings, and a swap among these would still compile.
  return {engine::NewUuid(true),
          "unknown",
          std::move(parameter1),
          std::move(parameter2),
          std::move(parameter3),
          std::move(parameter4),
          "",
          1};
}

// These names are part of the list paths, such as economy.rewards, that RowOf options and the
// checks spell out. Whoever renames one has to change those texts too, or the look-up finds no
// list and each reference to it is told as unknown.
void EconomyConfigDTO::Describe(TypeBuilder& type) {
  type.Class<EconomyConfigDTO>()
      .Field("trainRoad", &EconomyConfigDTO::trainRoad)
      .Field("trainRoadResources", &EconomyConfigDTO::trainRoadResources)
      .Field("rewards", &EconomyConfigDTO::rewards)
      .Field("rewardBoxes", &EconomyConfigDTO::rewardBoxes)
      .Field("currencies", &EconomyConfigDTO::currencies)
      .Field("missions", &EconomyConfigDTO::missions)
      .Field("missionCategories", &EconomyConfigDTO::missionCategories)
      .Field("missionRewards", &EconomyConfigDTO::missionRewards)
      .Field("tutorialRequirements", &EconomyConfigDTO::tutorialRequirements)
      .Field("scheduledResetParameters", &EconomyConfigDTO::scheduledResetParameters);
}

}  // namespace vantor
