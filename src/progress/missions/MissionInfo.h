#pragma once

#include <string>
#include <string_view>

#include "core/services/ServicesManager.h"

namespace vantor {

class PlayerInventoryService;
struct MissionConfigDTO;

ENGINE_ENUM(MissionStatus, Claimed = -1, NotStarted, InProgress);

// A mission of the player, and how far he is. What changes is in memory until SaveProgress puts it into the inventory.
class MissionInfo : public engine::Shared {
 public:
  explicit MissionInfo(const MissionConfigDTO& config);
  static MissionStatus GetMissionStatusFromInventory(const PlayerInventoryService& inventory,
                                                     std::string_view missionId);

  const MissionConfigDTO& MissionConfig() const { return _missionConfig; }
  const std::string& Id() const;
  const std::string& Type() const;
  int CompletionAmount() const;
  int GetRewardAmount() const;  // in points

  int Amount() const { return _amount; }
  void SetAmount(int amount) { Change(_amount, amount); }
  void AddProgress(int amount);
  void ForceComplete() { SetAmount(CompletionAmount()); }
  // Whether a report about this thing counts. One about nothing in particular always does.
  bool ContainsParameter(std::string_view parameter) const;

  MissionStatus Status() const { return _status; }
  void SetStatus(MissionStatus status) { Change(_status, status); }
  bool Claimed() const { return _status == MissionStatus::Claimed; }
  bool ReadyToClaim() const { return _amount >= CompletionAmount() && !Claimed(); }
  void MarkAsInProgress() { SetStatus(MissionStatus::InProgress); }
  void MarkAsClaimed();

  // This is stored at once.
  void ResetProgress();
  void SaveProgress();

 private:
  template <class T>
  void Change(T& field, T value) {
    _unsaved |= field != value;
    field = value;
  }

  const MissionConfigDTO& _missionConfig;
  std::string _inventoryAmountKey;
  CachedService<PlayerInventoryService> _playerInventoryService;
  int _amount = 0;
  MissionStatus _status = MissionStatus::NotStarted;
  bool _unsaved = false;
};

}  // namespace vantor
