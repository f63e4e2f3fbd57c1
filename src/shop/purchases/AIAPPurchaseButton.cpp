/*
 * Lets a button sell one product and reports how the purchase went. Initialize waits for the
 * services and sends an impression, which creates the purchase data; Buy uses that data up, so the
 * next purchase starts with a new impression. SendImpression does nothing while there is data,
 * which lets several methods call it freely. TMPIAPButton fills in the hooks with a visible
 * button, a price label and events.
 */
#include "shop/purchases/AIAPPurchaseButton.h"

#include "core/services/GetService.h"
#include "core/services/ServicesManager.h"
#include "engine/base/LogConsole.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"
#include "shop/purchases/IAPService.h"

namespace vantor {

using engine::Ptr;

// --- AIAPPurchaseButton ---

void AIAPPurchaseButton::Describe(engine::TypeBuilder& type) {
  type.Class<AIAPPurchaseButton>("Zelkor.IAP.AIAPPurchaseButton")
      .Base<Component>()
      .Field("location", &AIAPPurchaseButton::location)
      .Field("purchaseButtonSource", &AIAPPurchaseButton::purchaseButtonSource)
      .Field("productId", &AIAPPurchaseButton::productId)
      .Operation("OnButtonClick", &AIAPPurchaseButton::OnButtonClick);
}

void AIAPPurchaseButton::OnStart() { StartRoutine(&AIAPPurchaseButton::Initialize).Forget(); }

engine::Task<> AIAPPurchaseButton::Initialize() {
  // The button may start before the services do, and GetService is asked only once they are ready.
  co_await engine::Until([] { return ServicesManager::Instance().IsInitialized(); });
  _iapService = GetService<IAPService>();
  if (_iapService) {
    // Comes before the event, so that listeners find the purchase data already made.
    SendImpression();
    OnInitializedEvent.Raise();
  } else {
    engine::LogInfo("[AIAPPurchaseButton] IAPManager is not initialized");
  }
  // Called with or without the service, so a derived button is set up in both cases. A purchase
  // without the service ends in Buy with an error in the log.
  OnReady();
}

void AIAPPurchaseButton::OnDisable() {
  // A button that goes away unclicked drops its impression, and the next use counts as a new one.
  // After a click the data is kept, since the purchase may still be running. The flag is reset in
  // either case.
  if (!std::exchange(_hasBeenClicked, false)) _purchaseData = nullptr;
}

void AIAPPurchaseButton::AddOnInitialized(const engine::Delegate<void()>& callback) {
  // Calls back at once when the event has already been raised, as a late listener would otherwise
  // wait for nothing.
  IsInitialized() ? callback() : OnInitializedEvent.Add(callback);
}

void AIAPPurchaseButton::SetProductId(std::string newProductId) {
  productId = std::move(newProductId);
  if (!IsInitialized()) return;
  // The data belongs to the old product, and SendImpression would keep it if it weren't cleared
  // first.
  _purchaseData = nullptr;
  SendImpression();
}

std::string AIAPPurchaseButton::GetLocalizedPrice() const {
  return _iapService ? _iapService->GetLocalizedPriceString(productId) : "";
}

void AIAPPurchaseButton::AppendTrackingData(TransactionContext& context) const {
  context.AddToAnalyticsContext("button_source", purchaseButtonSource);
}

void AIAPPurchaseButton::SendImpression() {
  if (!_iapService || productId.empty() || _purchaseData) return;
  TransactionContext context(location, productId);
  // The derived class adds its own entries before the context goes into the purchase.
  AppendTrackingData(context);
  _purchaseData = _iapService->InitiatePurchase(productId, context);
}

engine::Task<> AIAPPurchaseButton::Buy() {
  if (!_iapService) {
    engine::LogError("Tried to make a purchase before initializing the Button");
    co_return;
  }
  // Makes new data if OnDisable or an earlier purchase has cleared it, and otherwise leaves the
  // impression as it is.
  SendImpression();
  OnPurchaseStarted();
  _hasBeenClicked = true;
  const Ptr<IAPPurchaseData> purchase = co_await _iapService->PurchaseProduct(_purchaseData);
  _purchaseData = nullptr;  // the next one begins with a new impression
  // The button may have been destroyed during the wait, and then its hook isn't called.
  if (IsAlive()) OnPurchaseEnded(purchase);
}

// --- TMPIAPButton ---

void TMPIAPButton::Describe(engine::TypeBuilder& type) {
  type.Class<TMPIAPButton>("Zelkor.IAP.BuiltIn.TMPIAPButton")
      .Base<AIAPPurchaseButton>()
      .Field("_button", &TMPIAPButton::_button)
      .Option("Required")
      .Field("_priceText", &TMPIAPButton::_priceText)
      .Field("PurchaseType", &TMPIAPButton::PurchaseType)
      .Field("PurchaseGameConfigId", &TMPIAPButton::PurchaseGameConfigId)
      .Field("OnPurchaseStart", &TMPIAPButton::OnPurchaseStart)
      .Field("OnPurchaseSuccess", &TMPIAPButton::OnPurchaseSuccess)
      .Field("OnPurchaseFailure", &TMPIAPButton::OnPurchaseFailure);
}

void TMPIAPButton::OnReady() {
  const engine::Delegate<void()> click(this, &TMPIAPButton::OnButtonClick);
  // Taking the handler off first keeps it single if this runs more than once, so one click starts
  // one purchase.
  _button->onClick.Remove(click);
  _button->onClick.Add(click);
  if (const auto iap = TryGetService<IAPService>()) {
    iap->Events()->AddOnProductsLoaded({this, &TMPIAPButton::ShowPrice});
  }
}

void TMPIAPButton::ShowPrice() {
  if (_priceText) _priceText->SetText(GetLocalizedPrice());
}

void TMPIAPButton::OnPurchaseStarted() {
  // Stays off until OnPurchaseEnded, so that no second click comes in while the purchase runs.
  _button->SetInteractable(false);
  OnPurchaseStart.Raise();
}

void TMPIAPButton::OnPurchaseEnded(const Ptr<IAPPurchaseData>& purchase) {
  // Switched on again after success and failure alike. Whatever isn't completed raises the failure
  // event.
  _button->SetInteractable(true);
  (purchase->IsCompleted() ? OnPurchaseSuccess : OnPurchaseFailure).Raise();
}

void TMPIAPButton::AppendTrackingData(TransactionContext& context) const {
  context.AddToAnalyticsContext("type", PurchaseType);
  context.AddToAnalyticsContext("gameId", PurchaseGameConfigId);
}

}  // namespace vantor
