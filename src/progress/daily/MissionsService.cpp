/*
 * Keeps the day's missions and the two point tracks they fill, with the player inventory as the
 * store for dates, points and claimed milestones. The dates are checked at initialization, which
 * then begins a week, begins a day or restores the stored missions; a day that ends during play
 * changes nothing until the next start. Progress gathers in the controllers and is stored by
 * SaveMissionsProgress, on pause, quit, scene change, claims and resets. Changes that must not be
 * torn apart share one SavedTogether, and listeners are told by Notify.
 */
#include "progress/daily/MissionsService.h"

#include <algorithm>
#include <array>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/log/ZelLog.h"
#include "core/services/Implementers.h"
#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/types/Describe.h"
#include "framework/events/ApplicationEvents.h"
#include "framework/storage/SavedTogether.h"
#include "framework/time/TimeServiceHelper.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "progress/chapters/StagesService.h"
#include "progress/missions/AnalyticsMissionEvents.h"
#include "progress/missions/AnalyticsTournamentUpdateEvent.h"
#include "progress/missions/MissionController.h"
#include "progress/missions/MissionTypes.h"
#include "progress/rewards/RewardService.h"
#include "ui/buttons/AnalyticsScreenEvents.h"

namespace vantor {

using engine::Ptr;
using std::chrono::days;
using std::chrono::local_days;
using Keys = ResourceKeys;

namespace {

const engine::Clock& DeviceClock() { return engine::App::Current().Clock(); }
local_days Today() { return DeviceClock().Today(); }
local_days MondayOf(local_days day) { return std::chrono::floor<days>(GetFirstDayOfWeek(day)); }

// As it is stored: 20251231.
int ToNumber(local_days day) {
  const std::chrono::year_month_day date(day);
  return static_cast<int>(date.year()) * 10'000 + static_cast<int>(unsigned{date.month()} * 100 + unsigned{date.day()});
}

// Who travels, or corrects his clock, may be a little ahead; a date behind `latest` is from a clock that was once set
// wrong, and would keep everything as it is for years.
bool IsOver(int stored, local_days current, local_days latest) {
  // Year, month and day in this order make the numbers sort like the dates. A stored 0 lies before
  // every real date, so it counts as over.
  return stored < ToNumber(current) || stored > ToNumber(latest);
}

// Part seconds are dropped, and a day that has already begun gives 0 instead of a negative time.
int64_t SecondsUntil(local_days day) {
  return std::max<int64_t>(std::chrono::floor<std::chrono::seconds>(DeviceClock().Until(day)).count(), 0);
}

}  // namespace

// --- start and reset ---

void MissionsService::Describe(engine::TypeBuilder& type) {
  type.Class<MissionsService>("_Game.Meta.Missions.MissionsService").Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> MissionsService::GetDependencyClasses() const {
  auto classes = ServiceTypes<PlayerInventoryService, GameConfigService, RewardService, StagesService,
                              EventDispatcherService, RequirementsService>();
  // The start events are raised during AsyncInit already, so whoever listens for analytics is a
  // dependency, too.
  std::ranges::copy(ImplementerTypes<IMissionAnalytics>(), std::back_inserter(classes));
  return classes;
}

engine::Task<ServiceInitializationResponse> MissionsService::AsyncInit() {
  BindService(_playerInventoryService);
  BindService(_gameConfigService);
  BindService(_rewardService);
  BindService(_stagesService);
  BindService(_eventDispatcherService);
  BindService(_requirementsService);
  // Needs the services bound above: it reads dates and configuration, asks for the chapter and
  // raises events.
  CheckDate();
  // Clearing first keeps a second initialization from subscribing twice, which would count a
  // rewarded video double.
  _eventSubscriptions.Clear();
  _eventSubscriptions.Subscribe(this, &MissionsService::OnRewardedButtonPressed);
  _eventSubscriptions.Subscribe(this, &MissionsService::OnApplicationQuit);
  _eventSubscriptions.Subscribe(this, &MissionsService::OnApplicationPause);
  _eventSubscriptions.Subscribe(this, &MissionsService::OnActiveSceneChanged);
  // The registration serves later changes; the state at the start is read here.
  _missionUnlocked = _requirementsService->GetValidity(MissionUnlockedRequirement).IsValid;
  _unlockedChanges = _requirementsService->RegisterToValidityChange(MissionUnlockedRequirement,
                                                                    {this, &MissionsService::OnUnlockedChanged});
  co_return ServiceInitializationResponse::Success;
}

// Unsaved progress is dropped with the controllers; what the inventory holds stays.
void MissionsService::ResetService() {
  _eventSubscriptions.Clear();
  _unlockedChanges.Dispose();
  _missionControllers.clear();
  _onMissionsUpdated.Clear();
}

void MissionsService::OnUnlockedChanged(const std::string&, const RequirementValidity& validity) {
  _missionUnlocked = validity.IsValid;
}

// --- days and weeks ---

bool MissionsService::IsDayOver() const {
  // With today as 20250318, a stored 20250317 is over, 20250318 to 20250320 still count, and
  // 20250321 is taken for a wrong clock.
  return IsOver(_playerInventoryService->GetQuantity(LastDailyRequestKey), Today(), Today() + days(2));
}
bool MissionsService::IsWeekOver() const {
  const local_days monday = MondayOf(Today());
  // The Monday to come is accepted as well: a clock set back from Monday to Sunday must not begin
  // the old week again, with its rewards.
  return IsOver(_playerInventoryService->GetQuantity(LastWeeklyRequestKey), monday, monday + days(7));
}

void MissionsService::CheckDate() {
  const SavedTogether save;
  // The week goes first because BeginWeek begins a day as well; asked the other way round, a new
  // week would pass for a mere new day and keep the old weekly track.
  if (IsWeekOver()) {
    BeginWeek();
  } else if (IsDayOver()) {
    BeginDay();
  } else {
    RestoreMissions();
  }
}

void MissionsService::BeginWeek() {
  ResetTrack(Keys::weeklyMissionType, Keys::weeklyMissionPoints);
  _playerInventoryService->SetQuantity(LastWeeklyRequestKey, ToNumber(MondayOf(Today())));
  BeginDay();
}

void MissionsService::BeginDay() {
  ResetTrack(Keys::dailyMissionType, Keys::dailyMissionPoints);
  // Comes after the track's reset. The date follows last, and since callers hold a SavedTogether,
  // it is stored along with the new set.
  RequestNewMissions();
  _playerInventoryService->SetQuantity(LastDailyRequestKey, ToNumber(Today()));
}

void MissionsService::DebugResetDaily() {
  const SavedTogether save;
  BeginDay();
}

void MissionsService::DebugResetWeekly() {
  const SavedTogether save;
  BeginWeek();
}

void MissionsService::ResetTrack(std::string_view typeId, std::string_view resourceType) {
  for (const MissionRewardConfigDTO& row : _gameConfigService->GameConfig().economy.missionRewards) {
    // The quantity under a milestone's id is its claimed mark, so 0 makes it claimable again.
    if (row.type == typeId) _playerInventoryService->SetQuantity(row.id, 0);
  }
  // At this first notice the marks are cleared but the points are still the old ones; the second
  // notice, below, follows when both are reset.
  Notify("rewards_reset:" + std::string(typeId));
  _playerInventoryService->SetQuantity(resourceType, 0);
  SaveMissionsProgress();
  Notify(std::string(typeId) + "_reset");
}

int64_t MissionsService::GetTimeLeftInSeconds() const {
  // The day's track also ends with its week, so either one being over gives 0.
  return IsWeekOver() || IsDayOver() ? 0 : SecondsUntil(Today() + days(1));
}
int64_t MissionsService::GetWeeklyTimeLeftInSeconds() const {
  return IsWeekOver() ? 0 : SecondsUntil(MondayOf(Today()) + days(7));
}

// For 90061 seconds: 1 day leaves 3661, 1 hour leaves 61, and with two parts written the minute
// and the second are passed over, which gives 1d1h. Zero and negative times write no part and come
// out as 0s.
std::string MissionsService::FormatDuration(int64_t totalSeconds) {
  constexpr std::array<std::pair<int64_t, char>, 4> kUnits{{{86'400, 'd'}, {3600, 'h'}, {60, 'm'}, {1, 's'}}};
  std::string text;
  int parts = 0;
  for (const auto& [seconds, letter] : kUnits) {
    const int64_t count = totalSeconds / seconds;
    totalSeconds %= seconds;
    // A unit with a count of 0 doesn't use up one of the two parts: 86460 seconds become 1d1m.
    if (count < 1 || parts == 2) continue;
    text += std::to_string(count) + letter;
    ++parts;
  }
  return text.empty() ? "0s" : text;
}

std::string MissionsService::GetWeekStartingDate() const { return FormatDateEurope(MondayOf(Today())); }
std::string MissionsService::GetStartingDate() const { return FormatDateEurope(Today()); }
std::string MissionsService::GetEndingDate() const { return FormatDateEurope(Today() + days(1)); }

// --- the set of missions ---

void MissionsService::RequestNewMissions() {
  // The old set has to be put back to NotStarted before the new one is marked, or its missions
  // would stay active beside the new ones.
  EndMissions();
  const std::vector<const MissionConfigDTO*> drawn = DrawMissions();
  for (const MissionConfigDTO* config : drawn) {
    // This status is what GetActiveMissions goes by, so without it the next start wouldn't find
    // the mission.
    AddMission(*config).MissionInfo().MarkAsInProgress();
    _eventDispatcherService->Raise(AnalyticsTournamentUpdateEvent::CreateMissionStart(
        *this, AnalyticsTournamentUpdateEvent::TypeDaily, config->completionAmount, config->description));
  }
  SaveMissionsProgress();
}

void MissionsService::EndMissions() {
  // At a start there are no controllers yet, so this also reaches yesterday's missions, which
  // exist only in the store.
  for (const Ptr<MissionInfo>& mission : GetActiveMissions()) {
    // Raised before the reset, while the mission still has its final status and progress.
    _eventDispatcherService->Raise(AnalyticsTournamentUpdateEvent::CreateMissionEnd(*this, *mission));
    mission->SetStatus(MissionStatus::NotStarted);
    mission->ResetProgress();
    mission->SaveProgress();
  }
  _missionControllers.clear();
}

std::vector<const MissionConfigDTO*> MissionsService::DrawMissions() const {
  const EconomyConfigDTO& economy = _gameConfigService->GameConfig().economy;
  // The configuration counts chapters from 1 and the service from 0. The shown chapter decides,
  // not the actual one.
  const int chapter = ToHumanReadable(_stagesService->GetCurrentChapterIndex(EStageVisibility::Shown));
  std::vector<const MissionConfigDTO*> drawn;
  for (const MissionCategoriesConfigDTO& category : economy.missionCategories) {
    std::vector<const MissionConfigDTO*> candidates;
    for (const MissionConfigDTO& mission : economy.missions) {
      const bool isOpen = mission.minChapter <= chapter && chapter <= mission.maxChapter;
      if (mission.category == category.id && isOpen) candidates.push_back(&mission);
    }
    // A category with fewer open missions than its amount gives what it has, and one without any
    // gives none.
    for (int i = 0; i < category.missionAmount && !candidates.empty(); ++i) {
      // The upper end of the range must be exclusive, for begin() plus size() points past the last
      // candidate.
      const auto pick = candidates.begin() + engine::SharedRandom().Range(0, static_cast<int>(candidates.size()));
      drawn.push_back(*pick);
      // Taken out, so that one category can't draw the same mission twice.
      candidates.erase(pick);
    }
  }
  return drawn;
}

void MissionsService::RestoreMissions() {
  _missionControllers.clear();
  // The status comes from the store, so nothing is marked here. The start event of AddMission is
  // raised again at each start, the tournament event isn't.
  for (const Ptr<MissionInfo>& mission : GetActiveMissions()) AddMission(mission->MissionConfig());
}

MissionController& MissionsService::AddMission(const MissionConfigDTO& config) {
  // Read before the push, so the first mission has place 0.
  const auto place = static_cast<int>(_missionControllers.size());
  _missionControllers.push_back(engine::New<MissionController>(engine::New<MissionInfo>(config), *this));
  MissionController& mission = *_missionControllers.back();
  _eventDispatcherService->Raise(AnalyticsMissionStartEvent{config, place});
  return mission;
}

Ptr<MissionController> MissionsService::FindMission(std::string_view missionId) const {
  const auto found = std::ranges::find(_missionControllers, missionId, &MissionController::Id);
  return found != _missionControllers.end() ? *found : nullptr;
}

std::vector<Ptr<MissionInfo>> MissionsService::GetActiveMissions() const {
  std::vector<Ptr<MissionInfo>> missions;
  for (const MissionConfigDTO& row : _gameConfigService->GameConfig().economy.missions) {
    const Ptr<MissionController> controller = FindMission(row.id);
    // A mission with a controller gives its live state, with progress that isn't saved yet; the
    // others are built from their row and show what is stored. Going through the configuration
    // keeps its order and leaves out missions that it no longer has.
    const Ptr<MissionInfo> mission = controller ? Ptr(&controller->MissionInfo()) : engine::New<MissionInfo>(row);
    if (mission->Status() != MissionStatus::NotStarted) missions.push_back(mission);
  }
  return missions;
}

bool MissionsService::HasMissionsReadyToClaim() const {
  return std::ranges::any_of(_missionControllers, &MissionController::IsReadyToClaim);
}

// --- progress ---

void MissionsService::AddProgress(std::string_view missionType, int amount, std::string_view parameter) {
  if (!_missionUnlocked) return;
  for (size_t i = 0; i < _missionControllers.size(); ++i) {  // listeners may change the set
    // This copy keeps the mission alive if a listener empties the set during Notify; the index is
    // checked against the size anew each round.
    const Ptr<MissionController> mission = _missionControllers[i];
    if (mission->Type() != missionType) continue;
    const bool wasReady = mission->IsReadyToClaim();
    mission->AddProgress(amount, parameter);
    Notify(mission->Id());
    // Only the step that makes it ready raises the end event; progress beyond the goal doesn't
    // raise it again.
    if (!wasReady && mission->IsReadyToClaim()) {
      _eventDispatcherService->Raise(AnalyticsMissionEndEvent{mission->MissionInfo().MissionConfig()});
    }
  }
}

void MissionsService::OnRewardedButtonPressed(const RewardedButtonPressedAnalyticsEvent&) {
  AddProgress(MissionTypes::WatchRewardedVideo, 1, {});
}

void MissionsService::OnApplicationPause(const OnApplicationPauseEvent& event) {
  // A paused app may be killed without a quit event, so this can be the last chance to save.
  if (event.isPaused) SaveMissionsProgress();
}

void MissionsService::SaveMissionsProgress() {
  const SavedTogether save;
  for (const Ptr<MissionController>& mission : _missionControllers) mission->MissionInfo().SaveProgress();
  ZEL_LOG(INFO, "Missions progress saved");
}

// --- claims ---

void MissionsService::ClaimMission(const std::string& missionId) {
  {
    // The claim and the mission's new status are stored together. The block ends before Notify, so
    // the claim's own save is finished when listeners hear of it.
    const SavedTogether save;
    // An unknown id claims nothing, but listeners are still told of it.
    if (const Ptr<MissionController> mission = FindMission(missionId)) mission->ClaimReward();
    SaveMissionsProgress();
  }
  Notify(missionId);
}

void MissionsService::ForceComplete(const std::string& missionId) {
  if (const Ptr<MissionController> mission = FindMission(missionId)) mission->MissionInfo().ForceComplete();
  SaveMissionsProgress();
  Notify(missionId);
}

MissionsService::MilestoneList MissionsService::GetActiveRewardsByType(std::string_view typeId,
                                                                       std::string_view resourceType) const {
  const int points = _playerInventoryService->GetQuantity(resourceType);
  MilestoneList milestones;
  for (const MissionRewardConfigDTO& row : _gameConfigService->GameConfig().economy.missionRewards) {
    // Claiming doesn't use up points: a reached milestone leaves this list by its claimed mark
    // alone.
    if (row.type == typeId && row.requiredPoints <= points && !IsRewardClaimed(row.id)) milestones.push_back(&row);
  }
  return milestones;
}

bool MissionsService::IsRewardClaimed(std::string_view rewardId) const {
  // Claim sets this quantity to 1 and ResetTrack to 0, so no other stored thing may have the same
  // id.
  return _playerInventoryService->GetQuantity(rewardId) > 0;
}

void MissionsService::ClaimRewards(const MilestoneList& rewards) {
  Claim(rewards);
  Notify("rewards_claimed_batch");
}

void MissionsService::ClaimReward(const MissionRewardConfigDTO& reward) {
  Claim({&reward});
  Notify("reward_claimed:" + reward.id);
}

MissionsService::MilestoneList MissionsService::ReachedMilestones() const {
  MilestoneList milestones = GetActiveRewardsByType(Keys::dailyMissionType, Keys::dailyMissionPoints);
  std::ranges::copy(GetActiveRewardsByType(Keys::weeklyMissionType, Keys::weeklyMissionPoints),
                    std::back_inserter(milestones));
  return milestones;
}

bool MissionsService::HasUnclaimed() const { return HasMissionsReadyToClaim() || !ReachedMilestones().empty(); }

bool MissionsService::ClaimAll() {
  const SavedTogether save;  // or points without their reward would end with the day
  for (const Ptr<MissionInfo>& mission : GetActiveMissions()) {
    if (mission->ReadyToClaim()) ClaimMission(mission->Id());
  }
  // Asked only after the missions are claimed, because their points may have reached further
  // milestones.
  const MilestoneList milestones = ReachedMilestones();
  if (!milestones.empty()) ClaimRewards(milestones);
  // Counts what was paid by what is left: from two reached milestones of which one has no reward,
  // one stays, and 1 < 2 is true. If only the one without a reward was reached, 1 < 1 is false, as
  // is 0 < 0 when there was none.
  return ReachedMilestones().size() < milestones.size();
}

// One whose reward the configuration lacks stays, for a start that has it.
void MissionsService::Claim(const MilestoneList& rewards) {
  // Lives outside the block, because it is shown after the save has ended.
  Reward sum;
  {
    const SavedTogether save;
    for (const MissionRewardConfigDTO* milestone : rewards) {
      if (IsRewardClaimed(milestone->id)) continue;
      const std::optional<Reward> reward = _rewardService->GetReward(milestone->rewardId);
      if (!reward || reward->IsEmpty()) {
        ZelLog::Error("Nobody can claim " + milestone->id + ": there is no reward " + milestone->rewardId);
        continue;
      }
      sum.Merge(*reward);
      // Marked at once, so a milestone that stands in the list twice is skipped the second time.
      _playerInventoryService->SetQuantity(milestone->id, 1);
    }
    // In the same save as the marks: a kill leaves neither a mark without its reward nor a reward
    // that could be claimed again.
    if (!sum.IsEmpty()) sum.Claim();
    SaveMissionsProgress();
  }
  // One popup for the whole list, and none when nothing was paid.
  if (!sum.IsEmpty()) sum.Show();
}

}  // namespace vantor
