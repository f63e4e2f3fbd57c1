#pragma once

#include "engine/scene/AuthoredEvent.h"
#include "engine/scene/Component.h"
#include "shop/purchases/IAPPurchaseData.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace vantor {

class IAPService;

// Sells one product on a screen of its own, without the shop.
class AIAPPurchaseButton : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  bool IsInitialized() const { return static_cast<bool>(_iapService); }
  // Who comes late is called at once, and not kept.
  void AddOnInitialized(const engine::Delegate<void()>& callback);
  void RemoveOnInitialized(const engine::Delegate<void()>& callback) { OnInitializedEvent.Remove(callback); }
  void SetProductId(std::string newProductId);
  std::string GetLocalizedPrice() const;
  void OnButtonClick() { Buy().Forget(); }

  void OnEnable() override { SendImpression(); }
  void OnStart() override;
  void OnDisable() override;

 protected:
  virtual void OnReady() {}
  virtual void OnPurchaseStarted() = 0;
  // The goods are still to be handed out, see IAPService.
  virtual void OnPurchaseEnded(const engine::Ptr<IAPPurchaseData>& purchase) = 0;
  virtual void AppendTrackingData(TransactionContext& context) const;

 private:
  engine::Task<> Initialize();
  engine::Task<> Buy();
  void SendImpression();

  std::string location, purchaseButtonSource, productId;
  engine::Ref<IAPService> _iapService;
  bool _hasBeenClicked = false;
  engine::Ptr<IAPPurchaseData> _purchaseData;
  engine::Event<void()> OnInitializedEvent;
};

// One that authored data completes.
class TMPIAPButton : public AIAPPurchaseButton {
 public:
  static void Describe(engine::TypeBuilder& type);
  engine::AuthoredEvent<> OnPurchaseStart, OnPurchaseSuccess, OnPurchaseFailure;

 protected:
  void OnReady() override;
  void OnPurchaseStarted() override;
  void OnPurchaseEnded(const engine::Ptr<IAPPurchaseData>& purchase) override;
  void AppendTrackingData(TransactionContext& context) const override;

 private:
  void ShowPrice();

  engine::Ref<engine::Button> _button;
  engine::Ref<engine::Label> _priceText;  // may be absent
  std::string PurchaseType, PurchaseGameConfigId;
};

}  // namespace vantor
