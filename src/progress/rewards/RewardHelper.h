#pragma once

#include <functional>

#include "progress/rewards/CurrencyKey.h"
#include "progress/rewards/Reward.h"

namespace vantor {

struct CombatConfigDTO;
struct RewardsConfigDTO;

// Makes a resource each time that a configured reward is given.
using RewardResourceTemplate = std::function<engine::Ptr<ARewardResource>()>;

// How the resources of a group are made. Each group has one, from the room that owns what it gives:
//
//   RewardHelper::Register(RewardGroup::Perk, RewardKind::Levelled(&MakePerk, &PerkIds));
struct RewardKind {
  using Create = engine::Ptr<ARewardResource> (*)(const std::string& id, int amount);  // a count or a level
  using Ids = std::vector<std::string> (*)();  // of all that the configuration has

  // For lines with an id in parameter1 and, where it is counted, a number in parameter2.
  static RewardKind Counted(Create create, Ids ids);
  static RewardKind Levelled(Create create, Ids ids);

  Create create = nullptr;
  // None for a line that makes no sense; throws FormatError for a number that is none.
  std::function<RewardResourceTemplate(const RewardsConfigDTO& row)> parse;
  std::function<RewardsConfigDTO()> createRandomDebugConfig;
  Reward (*playerState)() = nullptr;  // what the player has; none where nobody shows it
};

class RewardHelper {
 public:
  // The first one for a group stays.
  static void Register(RewardGroup group, RewardKind kind);
  static const RewardKind* FindKind(RewardGroup group);

  // None while nothing in the game gives the group.
  static engine::Ptr<ARewardResource> Create(RewardGroup group, const std::string& id, int amount = 1);
  static engine::Ptr<ARewardResource> Currency(const CurrencyKey& currency, int count) {
    return Create(RewardGroup::Currency, currency.id, count);
  }
  // The perk, ability or wagon of this id; none, after a word to the log, for anything else.
  static engine::Ptr<ARewardResource> AnyLoadout(const CombatConfigDTO& config, const std::string& loadoutId,
                                                 int level);
  // None for what isn't a perk, an ability or a wagon.
  static std::optional<std::string> TryLoadoutIdFromRewardKey(const RewardKey& key);

  // What the player has of these groups.
  static Reward PlayerStateToReward(std::span<const RewardGroup> groups);
  // So many random resources of each group.
  static Reward CreateDebugReward(int countPerGroup);

  // The popup that shows rewards, from the room that has it.
  static void SetPopup(std::function<void(const Reward&)> show);
  static void Show(const Reward& reward);
};

}  // namespace vantor
