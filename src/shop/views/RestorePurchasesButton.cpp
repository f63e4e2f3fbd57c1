/*
 * Starts restoring purchases on a click, blocks the button during the wait, and then writes the
 * outcome on it.
 */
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
      .Option("Required")
      .Field("_failedText", &RestorePurchasesButton::_failedText)
      .Option("Required");
}

void RestorePurchasesButton::OnWake() { _button->OnClick.Add(this, &RestorePurchasesButton::Click); }

engine::Task<> RestorePurchasesButton::Restore() {
  // Kept in a variable because it is awaited twice: first just for its end, then for its result.
  const engine::Task<bool> restoring = _marketService->RestorePurchases();
  {
    _button->SetAvailable(false);
    // Who leaves the shop ends the wait, and finds the same button when he comes back.
    const engine::Subscription waiting([button = _button] {
      if (button) button->SetAvailable(true);
    });
    co_await engine::Settled(restoring);
  }
  // Read after the inner scope has closed, so the button is available again even if reading the
  // result throws.
  _button->SetText(co_await restoring ? _doneText : _failedText);
}

}  // namespace vantor
