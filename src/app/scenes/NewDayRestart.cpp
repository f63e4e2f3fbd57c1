#include "app/scenes/NewDayRestart.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/types/Describe.h"
#include "framework/scenes/ScenesCommands.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/ResourceKeys.h"
#include "inventory/schedules/ScheduledResetService.h"
#include "progress/daily/MissionsService.h"
#include "progress/missions/MissionInfo.h"
#include "shop/ads/AdsService.h"
#include "shop/offers/MarketService.h"
#include "ui/context/ContextualPopupService.h"
#include "ui/loading/LoadingService.h"
#include "ui/views/PopupController.h"
#include "ui/views/UIService.h"

namespace vantor {

namespace {

using Keys = ResourceKeys;

// Seconds after a touch or a popup: what was bought is seen to its end, and nobody is interrupted between two taps.
constexpr double kRest = 2;

// The start takes what nobody has claimed, and he may have earned it in the run that he comes from.
MissionsService::MilestoneList EndingMilestones(const MissionsService& missions) {
  auto milestones = missions.GetActiveRewardsByType(Keys::dailyMissionType, Keys::dailyMissionPoints);
  if (missions.GetWeeklyTimeLeftInSeconds() > 0) return milestones;
  for (const auto* weekly : missions.GetActiveRewardsByType(Keys::weeklyMissionType, Keys::weeklyMissionPoints)) {
    milestones.push_back(weekly);
  }
  return milestones;
}

// False when he gets nothing to look at.
bool ClaimMissions(MissionsService& missions) {
  const SavedTogether save;  // or points without their reward would end with the day
  for (const auto& mission : missions.GetActiveMissions()) {
    if (mission->ReadyToClaim()) missions.ClaimMission(mission->Id());
  }
  const auto milestones = EndingMilestones(missions);
  if (!milestones.empty()) missions.ClaimRewards(milestones);
  return EndingMilestones(missions).size() < milestones.size();
}

// What loads in the station is the run that he leaves for. When he comes home, it isn't the station yet: it begins
// right then, unless there is something to claim.
bool IsLoading() {
  const auto context = TryGetService<GameContextService>();
  const auto loading = TryGetService<LoadingService>();
  const auto missions = TryGetService<MissionsService>();
  return context && loading && loading->IsLoading() &&
         (context->GetContext() == EGameContext::META ||
          (missions && (missions->HasMissionsReadyToClaim() || !EndingMilestones(*missions).empty())));
}

bool IsPlayerBusy() {
  const auto ui = TryGetService<UIService>();
  const auto popups = TryGetService<ContextualPopupService>();
  const auto market = TryGetService<MarketService>();
  const auto ads = TryGetService<AdsService>();
  return std::ranges::any_of(engine::Input::Current().Pointers(), &engine::Pointer::IsPressed) ||
         (ui && (ui->GetPopupCount() > 0 || ui->Popups().HasChildPopups())) ||  // those that still load, too
         (popups && popups->HasPopupFor(EGameContext::META)) || (market && market->IsPurchasing()) ||
         (ads && ads->IsAdPlaying()) || IsLoading();
}

}  // namespace

void NewDayRestart::Describe(engine::TypeBuilder& type) { type.Class<NewDayRestart>().Base<Component>(); }

void NewDayRestart::OnFrame() {
  engine::App& app = engine::App::Current();
  if (_begins || !app.HasFocus()) return;  // notifications count from the moment when he left
  const auto day = TryGetService<ScheduledResetService>();
  if (!day || !day->IsNewDay()) return;
  const double now = app.Clock().RealTime();
  if (IsPlayerBusy()) _restsUntil = now + kRest;
  if (now < _restsUntil) return;
  const auto missions = TryGetService<MissionsService>();
  if (missions && ClaimMissions(*missions)) {
    _restsUntil = now + kRest;
    return;
  }
  _begins = true;
  app.Post(&ScenesCommands::RestartGame);
}

}  // namespace vantor
