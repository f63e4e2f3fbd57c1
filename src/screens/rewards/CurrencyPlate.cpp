/*
 * Keeps the number and icon of a plate in step with one currency of the player. OnStart and
 * SetCurrency fetch the count from the currency service; later changes bring theirs with the
 * event. The debug button adds to whichever currency the plate beside it holds when it is used.
 */
#include "screens/rewards/CurrencyPlate.h"

#include "configuration/game/GameConfigDTO.h"
#include "engine/types/Describe.h"
#include "progress/rewards/CurrencyService.h"
#include "ui/images/CountableResourcePlate.h"

namespace vantor {

void CurrencyPlate::Describe(engine::TypeBuilder& type) {
  type.Class<CurrencyPlate>()
      .Base<Component>()
      .Field("_currency", &CurrencyPlate::_currency)
      .Option("Required")
      .Field("_resourcePlate", &CurrencyPlate::_resourcePlate)
      .Option("Required")
      .Field("_overrideIcon", &CurrencyPlate::_overrideIcon);
}

void CurrencyPlate::OnStart() {
  _subscriptions.Subscribe(this, &CurrencyPlate::OnCurrencyChanged);
  _subscriptions.Subscribe(this, &CurrencyPlate::OnCurrencyLacked);
  ShowCurrency();
}

void CurrencyPlate::SetCurrency(const CurrencyKey& currency) {
  _currency = currency;
  // A currency set before the start isn't lost, since OnStart shows whatever _currency holds by
  // then.
  ShowCurrency();
}

void CurrencyPlate::ShowCurrency() {
  _resourcePlate->SetCount(_currencyService->Get(Currency()), false);
  // The override wins over the currency's own icon. With neither an override nor a configuration,
  // the plate keeps the icon it has.
  if (!_overrideIcon.IsEmpty()) {
    _resourcePlate->SetIcon(_overrideIcon);
  } else if (const CurrencyConfigDTO* config = _currencyService->GetConfig(Currency())) {
    _resourcePlate->SetIcon(config->iconId);
  }
}

void CurrencyPlate::OnCurrencyChanged(const CurrencyChanged& change) {
  // Events of all currencies arrive here, so those with another id are passed over.
  if (change.currency.id == _currency) _resourcePlate->SetCount(change.count, true);
}

void CurrencyPlate::OnCurrencyLacked(const CurrencyLacked& lack) {
  if (lack.currency.id == _currency) _resourcePlate->PlayNotEnoughFeedback();
}

void CurrencyDebugButton::Describe(engine::TypeBuilder& type) {
  type.Class<CurrencyDebugButton>()
      .Base<Component>()
      .Requires<CurrencyPlate>()
      .Field("_amount", &CurrencyDebugButton::_amount)
      .Operation("AddAmount", &CurrencyDebugButton::AddAmount);
}

void CurrencyDebugButton::AddAmount() { _currencyService->Add(Get<CurrencyPlate>()->Currency(), _amount); }

}  // namespace vantor
