#pragma once

#include "core/services/ServicesManager.h"
#include "framework/events/EventSubscriptions.h"
#include "progress/missions/IMissionsService.h"

namespace vantor {

class GameConfigService;
class MissionController;
class MissionInfo;
class PlayerInventoryService;
class RequirementsService;
class RewardService;
class StagesService;
struct MissionConfigDTO;
struct MissionRewardConfigDTO;
struct OnApplicationActiveSceneChangedEvent;
struct OnApplicationPauseEvent;
struct OnApplicationQuitEvent;
struct RequirementValidity;
struct RewardedButtonPressedAnalyticsEvent;

// The missions of the day. Their points fill two tracks with milestones, which have rewards: that of the day and that
// of the week. The first start of a day brings new missions and an empty track, that of a week both tracks anew; what
// nobody has claimed by then is gone.
class MissionsService : public engine::Shared,
                        public IService,
                        public IServiceWithDependencies,
                        public IMissionsService {
 public:
  static constexpr const char* LastWeeklyRequestKey = "LastWeeklyMissionsRequestDate";
  static constexpr const char* LastDailyRequestKey = "LastDailyMissionsRequestDate";
  static constexpr const char* MissionUnlockedRequirement = "missions_button";

  using MilestoneList = std::vector<const MissionRewardConfigDTO*>;
  // What has changed: the id of a mission, or a word for something else.
  using Listener = engine::Delegate<void(const std::string& change)>;
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;
  [[nodiscard]] engine::Subscription RegisterOnMissionsUpdated(const Listener& callback) {
    return _onMissionsUpdated.Subscribe(callback);
  }

  // --- missions ---

  // With those that are claimed already, as they are configured.
  std::vector<engine::Ptr<MissionInfo>> GetActiveMissions() const;
  bool HasMissionsReadyToClaim() const;
  // Nothing counts before the player has got as far as the missions.
  void AddProgress(std::string_view missionType, int amount, std::string_view parameter) override;
  void ClaimMission(const std::string& missionId);
  void ForceComplete(const std::string& missionId);  // for developers
  void SaveMissionsProgress();

  // --- milestones: a track has the name of its type, and a resource for its points ---

  // Those that can be claimed now.
  MilestoneList GetActiveRewardsByType(std::string_view typeId, std::string_view resourceType) const;
  bool IsRewardClaimed(std::string_view rewardId) const;
  // Gives and shows the rewards, as one. Each milestone is paid once.
  void ClaimRewards(const MilestoneList& rewards);
  void ClaimReward(const MissionRewardConfigDTO& reward);
  // What a start on another day could take: missions that are done, and milestones. Those of the week, too, which may
  // end before the start does.
  bool HasUnclaimed() const;
  // All of it, in one step. False when the player gets nothing to look at.
  bool ClaimAll();

  // --- time, by the device's own calendar ---

  // Of the day, or the week, that the track belongs to. When it is over, the next start takes what nobody has claimed.
  int64_t GetTimeLeftInSeconds() const;
  int64_t GetWeeklyTimeLeftInSeconds() const;
  std::string GetDailyTimeLeft() const { return FormatDuration(GetTimeLeftInSeconds()); }
  std::string GetWeeklyTimeLeft() const { return FormatDuration(GetWeeklyTimeLeftInSeconds()); }
  // The two greatest units that there are any of: 1d1h, 1d1m, 59s.
  static std::string FormatDuration(int64_t totalSeconds);
  std::string GetWeekStartingDate() const override;
  std::string GetStartingDate() const override;
  std::string GetEndingDate() const override;
  int GetDuration() const override { return 24; }

  // For developers: as if a day or a week had begun.
  void DebugResetDaily();
  void DebugResetWeekly();

 private:
  bool IsDayOver() const;
  bool IsWeekOver() const;
  void CheckDate();
  void BeginDay();
  void BeginWeek();
  void ResetTrack(std::string_view typeId, std::string_view resourceType);

  void RequestNewMissions();
  void EndMissions();
  std::vector<const MissionConfigDTO*> DrawMissions() const;
  void RestoreMissions();
  MissionController& AddMission(const MissionConfigDTO& config);
  engine::Ptr<MissionController> FindMission(std::string_view missionId) const;  // may be none

  void Claim(const MilestoneList& rewards);
  MilestoneList ReachedMilestones() const;
  void Notify(const std::string& change) { _onMissionsUpdated.Raise(change); }

  void OnRewardedButtonPressed(const RewardedButtonPressedAnalyticsEvent&);
  void OnApplicationQuit(const OnApplicationQuitEvent&) { SaveMissionsProgress(); }
  void OnApplicationPause(const OnApplicationPauseEvent& event);
  void OnActiveSceneChanged(const OnApplicationActiveSceneChangedEvent&) { SaveMissionsProgress(); }
  void OnUnlockedChanged(const std::string&, const RequirementValidity& validity);

  engine::Ref<PlayerInventoryService> _playerInventoryService;
  engine::Ref<GameConfigService> _gameConfigService;
  engine::Ref<RewardService> _rewardService;
  engine::Ref<StagesService> _stagesService;
  engine::Ref<EventDispatcherService> _eventDispatcherService;
  engine::Ref<RequirementsService> _requirementsService;

  std::vector<engine::Ptr<MissionController>> _missionControllers;
  engine::Event<void(const std::string&)> _onMissionsUpdated;
  DefaultEventSubscriptions _eventSubscriptions;
  engine::Subscription _unlockedChanges;
  bool _missionUnlocked = false;
};

}  // namespace vantor
