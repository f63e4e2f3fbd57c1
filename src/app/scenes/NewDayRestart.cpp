#include "app/scenes/NewDayRestart.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/types/Describe.h"
#include "framework/scenes/ScenesCommands.h"
#include "inventory/resources/ResourceKeys.h"
#include "inventory/schedules/ScheduledResetService.h"
#include "progress/daily/MissionsService.h"
#include "shop/ads/AdsService.h"
#include "shop/offers/MarketService.h"
#include "ui/context/ContextualPopupService.h"
#include "ui/loading/LoadingService.h"
#include "ui/views/PopupController.h"
#include "ui/views/UIService.h"

namespace vantor {

namespace {

constexpr double kRest = 0.4;  // seconds: a popup that leaves can still bring or pay something

// What loads in the station is the run that he leaves for. When he comes home, it isn't the station yet.
bool IsDeparting() {
  const auto context = TryGetService<GameContextService>();
  const auto loading = TryGetService<LoadingService>();
  return context && context->GetContext() == EGameContext::META && loading && loading->IsLoading();
}

// The start takes what nobody has claimed, and he may have earned it in the run that he comes from.
bool HasUnclaimedMissions() {
  using Keys = ResourceKeys;
  const auto missions = TryGetService<MissionsService>();
  return missions && (missions->HasMissionsReadyToClaim() ||
                      !missions->GetActiveRewardsByType(Keys::dailyMissionType, Keys::dailyMissionPoints).empty() ||
                      (missions->GetWeeklyTimeLeftInSeconds() <= 0 &&
                       !missions->GetActiveRewardsByType(Keys::weeklyMissionType, Keys::weeklyMissionPoints).empty()));
}

bool IsPlayerBusy() {
  const auto ui = TryGetService<UIService>();
  const auto popups = TryGetService<ContextualPopupService>();
  const auto market = TryGetService<MarketService>();
  const auto ads = TryGetService<AdsService>();
  return std::ranges::any_of(engine::Input::Current().Pointers(), &engine::Pointer::IsPressed) ||
         (ui && (ui->GetPopupCount() > 0 || ui->Popups().HasChildPopups())) ||  // those that still load, too
         (popups && popups->HasPopupFor(EGameContext::META)) || (market && market->IsPurchasing()) ||
         (ads && ads->IsAdPlaying()) || IsDeparting() || HasUnclaimedMissions();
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
  _begins = true;
  app.Post(&ScenesCommands::RestartGame);
}

}  // namespace vantor
