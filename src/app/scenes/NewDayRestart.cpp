#include "app/scenes/NewDayRestart.h"

#include <algorithm>

#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/input/Input.h"
#include "engine/types/Describe.h"
#include "framework/scenes/ScenesCommands.h"
#include "inventory/schedules/ScheduledResetService.h"
#include "shop/ads/AdsService.h"
#include "shop/offers/MarketService.h"
#include "ui/context/ContextualPopupService.h"
#include "ui/views/UIService.h"

namespace vantor {

namespace {

bool IsPlayerBusy() {
  const auto ui = TryGetService<UIService>();
  const auto popups = TryGetService<ContextualPopupService>();
  const auto market = TryGetService<MarketService>();
  const auto ads = TryGetService<AdsService>();
  return std::ranges::any_of(engine::Input::Current().Pointers(), &engine::Pointer::IsPressed) ||
         (ui && ui->GetPopupCount() > 0) || (popups && popups->HasPopupFor(EGameContext::META)) ||
         (market && market->IsPurchasing()) || (ads && ads->IsAdPlaying());
}

}  // namespace

void NewDayRestart::Describe(engine::TypeBuilder& type) { type.Class<NewDayRestart>().Base<Component>(); }

void NewDayRestart::OnFrame() {
  if (!_hasCome || IsPlayerBusy()) return;
  _hasCome = false;
  const auto day = TryGetService<ScheduledResetService>();
  if (day && day->IsNewDay()) engine::App::Current().Post(&ScenesCommands::RestartGame);
}

}  // namespace vantor
