/*
 * Makes rewards of any registered group without knowing their classes. A registry, fetched from
 * the current App, holds a RewardKind for each group: a set of functions that the group's own code
 * hands to Register. Create and PlayerStateToReward look up the kind and pass over a group that
 * has none, or whose kind lacks the function they need. The registry also holds the popup to which
 * Show gives a reward.
 */
#include "progress/rewards/RewardHelper.h"

#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "core/log/ZelLog.h"
#include "core/values/ArrayExtension.h"
#include "core/values/EnumArray.h"
#include "core/values/StringExtensions.h"
#include "engine/base/App.h"
#include "engine/base/Random.h"

namespace vantor {

using engine::Ptr;

namespace {

struct Registry {
  EnumArray<std::optional<RewardKind>, RewardGroup> kinds;
  std::function<void(const Reward&)> popup;

  static Registry& Current() { return engine::App::Current().Static<Registry>(); }
};

// The resource is made once, when the row is parsed, and each call gives that same one. Sharing it
// works because resources don't change.
RewardResourceTemplate Always(Ptr<ARewardResource> resource) {
  return [resource = std::move(resource)] { return resource; };
}

}  // namespace

// In a row parameter1 is the id and parameter2 the count: "gems" and "50" make 50 gems. The
// lambdas capture by copy, since the registry keeps the kind after this call has returned.
RewardKind RewardKind::Counted(Create create, Ids ids) {
  return {
      .create = create,
      .parse =
          [create](const RewardsConfigDTO& row) { return Always(create(row.parameter1, Parse<int>(row.parameter2))); },
      .createRandomDebugConfig =
          [ids] {
            return RewardsConfigDTO::CreateDebug(RandomOrDefault(ids()),
                                                 std::to_string(engine::SharedRandom().Range(1, 200)), "", "");
          }};
}

// Differs from Counted in that a row gives 1 and its parameter2 isn't read. Other levels come in
// through Create, as in AnyLoadout.
RewardKind RewardKind::Levelled(Create create, Ids ids) {
  return {
      .create = create,
      .parse = [create](const RewardsConfigDTO& row) { return Always(create(row.parameter1, 1)); },
      .createRandomDebugConfig = [ids] { return RewardsConfigDTO::CreateDebug(RandomOrDefault(ids()), "", "", ""); }};
}

void RewardHelper::Register(RewardGroup group, RewardKind kind) {
  auto& place = Registry::Current().kinds[group];
  // The first kind stays and a later one is dropped silently, so registering may be repeated.
  if (!place) place = std::move(kind);
}

const RewardKind* RewardHelper::FindKind(RewardGroup group) {
  const auto& kind = Registry::Current().kinds[group];
  // This points into the registry, so it must not be kept longer than the registry lives.
  return kind ? &*kind : nullptr;
}

Ptr<ARewardResource> RewardHelper::Create(RewardGroup group, const std::string& id, int amount) {
  const RewardKind* kind = FindKind(group);
  return kind != nullptr && kind->create != nullptr ? kind->create(id, amount) : nullptr;
}

// The tables are tried in turn, so an id that is both an ability and a perk becomes an ability. A
// weapon gives null without a word, an unknown id gives null and an error in the log.
Ptr<ARewardResource> RewardHelper::AnyLoadout(const CombatConfigDTO& config, const std::string& loadoutId, int level) {
  if (config.GetAbilityById(loadoutId) != nullptr) return Create(RewardGroup::Ability, loadoutId, level);
  if (config.GetPerkById(loadoutId) != nullptr) return Create(RewardGroup::Perk, loadoutId, level);
  if (config.GetWagonById(loadoutId) != nullptr) return Create(RewardGroup::Wagon, loadoutId, level);
  if (config.GetWeaponById(loadoutId) == nullptr) ZelLog::Error("Unknown loadout type for id " + loadoutId);
  return nullptr;
}

std::optional<std::string> RewardHelper::TryLoadoutIdFromRewardKey(const RewardKey& key) {
  const bool isLoadout =
      key.group == RewardGroup::Perk || key.group == RewardGroup::Ability || key.group == RewardGroup::Wagon;
  return isLoadout ? std::optional(key.id) : std::nullopt;
}

Reward RewardHelper::PlayerStateToReward(std::span<const RewardGroup> groups) {
  Reward state;
  // This list, not the argument, sets the order and the limits: Equipment is left out even when
  // asked for. A group that is asked for twice is still merged once, which keeps its counts from
  // doubling.
  for (const RewardGroup group : {RewardGroup::Currency, RewardGroup::TrainRoadResource, RewardGroup::Perk,
                                  RewardGroup::Ability, RewardGroup::Wagon, RewardGroup::InitialCondition}) {
    const RewardKind* kind = std::ranges::count(groups, group) > 0 ? FindKind(group) : nullptr;
    if (kind != nullptr && kind->playerState != nullptr) state.Merge(kind->playerState());
  }
  return state;
}

Reward RewardHelper::CreateDebugReward(int countPerGroup) {
  Reward reward;
  for (const auto& kind : Registry::Current().kinds) {
    // A group without a kind ends its loop at once. Random ids may repeat and are merged then, so
    // a group can get fewer resources than countPerGroup.
    for (int i = 0; kind && i < countPerGroup; ++i) {
      // An empty template can't be called, hence the test; a null resource from one that isn't
      // empty is ignored by Add.
      if (const auto resource = kind->parse(kind->createRandomDebugConfig())) reward.Add(resource());
    }
  }
  return reward;
}

void RewardHelper::SetPopup(std::function<void(const Reward&)> show) { Registry::Current().popup = std::move(show); }

void RewardHelper::Show(const Reward& reward) {
  // The return leaves the method here, so the warning is just for when no popup is set.
  if (const auto& popup = Registry::Current().popup) return popup(reward);
  ZEL_LOG(WARNING, "Nothing shows rewards: " + reward.ToString());
}

}  // namespace vantor
