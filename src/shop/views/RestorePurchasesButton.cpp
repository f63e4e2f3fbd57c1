#include "shop/views/RestorePurchasesButton.h"

#include "engine/types/Describe.h"
#include "shop/offers/MarketService.h"
#include "ui/buttons/GameButton.h"

namespace vantor {

void RestorePurchasesButton::Describe(engine::TypeBuilder& type) {
  type.Class<RestorePurchasesButton>("vantor.RestorePurchasesButton")
      .Base<Component>()
      .Field("_button", &RestorePurchasesButton::_button)
      .Option("Required")
      .Field("_doneText", &RestorePurchasesButton::_doneText)
      .Option("Required");
}

void RestorePurchasesButton::OnWake() { _button->OnClick.Add(this, &RestorePurchasesButton::Click); }

engine::Task<> RestorePurchasesButton::Restore() {
  _button->SetAvailable(false);
  const engine::Task<> restoring = _marketService->RestorePurchases();
  co_await engine::Settled(restoring);
  _button->SetAvailable(true);
  co_await restoring;
  _button->SetText(_doneText);
}

}  // namespace vantor
