#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/content/AssetReference.h"
#include "ui/images/SpriteSource.h"

namespace vantor {

struct RewardBoxesConfigDTO;

// The kinds of things that rewards give.
ENGINE_ENUM(RewardGroup, Invalid, Currency, TrainRoadResource, Perk, InitialCondition, EntityUnlock, Ability, Wagon,
            Equipment, EquipmentSlotUnlock);

// One thing of a group.
struct RewardKey {
  friend bool operator==(const RewardKey&, const RewardKey&) = default;
  std::string ToString() const;  // "Currency gems"

  RewardGroup group = RewardGroup::Invalid;
  std::string id;
};

// What views show of a resource.
struct RewardVisualData {
  RewardKey key;
  std::optional<int> count;
  std::string name, description;
  SpriteSource icon;
  engine::AssetReference background;
  std::vector<std::string> backgroundStyles;
  engine::AssetReference foreground;
  std::vector<std::string> foregroundStyles;
  SpriteSource category;
  std::string rarity;  // its name; empty for what has none
  int pips = 0;        // that tell it
  bool hidden = false;
  bool showAsSeparateStep = false;                // before the summary
  std::shared_ptr<RewardVisualData> replacement;  // what it turns into, such as the price of an item that he has
};

// Something that a player gets. Its key and amount never change, and rewards share it freely.
class ARewardResource : public engine::Shared {
 public:
  const RewardKey& Key() const { return _key; }
  const std::string& Id() const { return _key.id; }

  virtual std::string ToString() const = 0;
  virtual std::string ToAnalyticString() const { return ToString(); }
  virtual std::optional<int> Count() const { return {}; }  // none for what can't be counted
  virtual int SubGroupPriority() const = 0;                // within its group, the lowest is shown first
  virtual void Claim() = 0;
  virtual RewardVisualData GetVisualData() const;

  // Of two with one key. What can't be counted stays as it is.
  virtual engine::Ptr<ARewardResource> Merged(const ARewardResource& other) { return engine::Ptr(this); }
  virtual engine::Ptr<ARewardResource> Scaled(float fraction) { return engine::Ptr(this); }

 protected:
  explicit ARewardResource(RewardKey key) : _key(std::move(key)) {}

 private:
  const RewardKey _key;
};

// So many of something.
class ACountableRewardResource : public ARewardResource {
 public:
  std::string ToString() const override;  // "gems=50"
  std::optional<int> Count() const override { return _count; }
  RewardVisualData GetVisualData() const override;
  engine::Ptr<ARewardResource> Merged(const ARewardResource& other) override;
  engine::Ptr<ARewardResource> Scaled(float fraction) override;

 protected:
  ACountableRewardResource(RewardKey key, int count) : ARewardResource(std::move(key)), _count(count) {}
  virtual engine::Ptr<ARewardResource> WithCount(int count) const = 0;

  const int _count;
};

// The box in which a reward is shown.
struct RewardBox {
  RewardBox() = default;
  explicit RewardBox(const RewardBoxesConfigDTO& config);
  bool IsValid() const { return closedBoxSprite.IsValid() && openedBoxSprite.IsValid(); }
  friend bool operator==(const RewardBox& a, const RewardBox& b);
  std::string ToString() const;

  std::string name;
  SpriteSource closedBoxSprite, openedBoxSprite;
};

// What a player gets at once: at most one resource of each key, and perhaps the box that they come in.
//
//   Reward reward = _rewards->GetReward("amberWoods").value_or(Reward());
//   reward.Add(RewardHelper::Currency(CurrencyKeys::trainParts, 24));
//   reward.ClaimAndShow();
class Reward {
 public:
  using ResourceList = std::vector<engine::Ptr<ARewardResource>>;
  explicit Reward(RewardBox box = {}) : _rewardBox(std::move(box)) {}

  // Ignores none, and a count of 0.
  Reward& Add(const engine::Ptr<ARewardResource>& resource);
  // A box that is there stays.
  Reward& Merge(const Reward& other);
  friend Reward operator+(Reward a, const Reward& b) { return a.Merge(b); }
  // Counts are rounded up.
  Reward Scaled(float multiplier) const;
  friend Reward operator*(const Reward& reward, float factor) { return reward.Scaled(factor); }
  friend Reward operator*(float factor, const Reward& reward) { return reward.Scaled(factor); }
  std::vector<Reward> Split() const;  // one for each resource, all with the box
  void RemoveGroup(RewardGroup group);

  int Count() const { return static_cast<int>(_resources.size()); }
  bool IsEmpty() const { return _resources.empty(); }
  const ResourceList& Resources() const { return _resources; }
  engine::Ptr<ARewardResource> Get(const RewardKey& key) const;  // none when it isn't there
  bool Has(const RewardKey& key) const { return Get(key) != nullptr; }
  ResourceList GetSortedResources() const;               // as they are shown
  engine::Ptr<ARewardResource> GetMainResource() const;  // what is shown first

  bool HasBox() const { return _rewardBox.IsValid(); }
  const RewardBox& Box() const { return _rewardBox; }
  void SetRewardBox(RewardBox box) { _rewardBox = std::move(box); }

  // Gives everything to the player, each time anew. It reaches the disk in one step.
  void Claim() const;
  void Show() const;
  void ClaimAndShow() const {
    Claim();
    Show();
  }

  std::string ToString() const;
  std::string ToAnalyticString() const;

 private:
  ResourceList _resources;  // in the order in which they came
  RewardBox _rewardBox;
};

}  // namespace vantor
