#include "app/scenes/NewDayRestart.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/types/Describe.h"
#include "framework/scenes/ScenesCommands.h"
#include "inventory/schedules/ScheduledResetService.h"
#include "progress/daily/MissionsService.h"
#include "screens/tutorials/TutorialService.h"
#include "shop/ads/AdsService.h"
#include "shop/offers/MarketService.h"
#include "ui/context/ContextualPopupService.h"
#include "ui/loading/LoadingService.h"
#include "ui/popups/TextPopup.h"
#include "ui/views/PopupController.h"
#include "ui/views/UIService.h"

namespace vantor {

namespace {

// Seconds after a touch or a popup: what was bought is seen to its end, and nobody is interrupted between two taps.
constexpr double kRest = 2;

// What loads in the station is the run that he leaves for. When he comes home, it isn't the station yet: it begins
// right then, unless there is something to claim.
bool IsLoading() {
  const auto context = TryGetService<GameContextService>();
  const auto loading = TryGetService<LoadingService>();
  const auto missions = TryGetService<MissionsService>();
  return context && loading && loading->IsLoading() &&
         (context->GetContext() == EGameContext::META || (missions && missions->HasUnclaimed()));
}

bool IsPlayerBusy() {
  const auto ui = TryGetService<UIService>();
  const auto popups = TryGetService<ContextualPopupService>();
  const auto market = TryGetService<MarketService>();
  const auto ads = TryGetService<AdsService>();
  const auto tutorials = TryGetService<TutorialService>();
  return std::ranges::any_of(engine::Input::Current().Pointers(), &engine::Pointer::IsPressed) ||
         (ui && (ui->GetPopupCount() > 0 || ui->Popups().HasChildPopups())) ||  // those that still load, too
         (popups && popups->HasPopupFor(EGameContext::META)) || (market && market->IsPurchasing()) ||
         (ads && ads->IsAdPlaying()) || (tutorials && tutorials->TryGetActiveTutorial() != nullptr) || IsLoading();
}

}  // namespace

void NewDayRestart::Describe(engine::TypeBuilder& type) {
  type.Class<NewDayRestart>().Base<Component>().Field("_message", &NewDayRestart::_message).Option("Required");
}

void NewDayRestart::OnFrame() {
  engine::App& app = engine::App::Current();
  if (_begins || !app.HasFocus()) return;  // notifications count from the moment when he left
  const double now = app.Clock().RealTime();
  if (IsPlayerBusy()) _restsUntil = now + kRest;  // also just before midnight
  const auto day = TryGetService<ScheduledResetService>();
  if (!day) return;
  if (!day->IsNewDay() || now < _restsUntil) {
    _looksOn = true;
    return;
  }
  // The start takes what nobody has claimed, and he may have earned it in the run that he comes from.
  const auto missions = TryGetService<MissionsService>();
  if (missions && missions->ClaimAll()) {
    _restsUntil = now + kRest;
    return;
  }
  _begins = true;
  StartRoutine(&NewDayRestart::Begin).Forget();
}

engine::Task<> NewDayRestart::Begin() {
  if (_looksOn) co_await _message->EnqueueTextPopupAsync();
  engine::App::Current().Post(&ScenesCommands::RestartGame);
}

}  // namespace vantor
