#pragma once

#include "engine/base/Event.h"
#include "shop/purchases/IAPPurchaseData.h"

namespace vantor {

// What happens to purchases for money.
class IAPEvents : public engine::Shared {
 public:
  using Purchase = const engine::Ptr<IAPPurchaseData>&;

  bool AreProductsLoaded() const noexcept { return _productsLoaded; }
  // The store has told its products and prices. Who listens late is called at once, and not kept.
  void AddOnProductsLoaded(const engine::Delegate<void()>& listener) {
    _productsLoaded ? listener() : OnProductsLoadedEvent.Add(listener);
  }
  void RemoveOnProductsLoaded(const engine::Delegate<void()>& listener) { OnProductsLoadedEvent.Remove(listener); }
  void NotifyOnProductsLoaded() {
    _productsLoaded = true;
    OnProductsLoadedEvent.Raise();
  }

  engine::Event<void(const std::string& reason)> ControllerInitializeFailure;
  engine::Event<void(Purchase)> PurchaseStarted;  // the store works
  engine::Event<void(Purchase)> PurchaseSucceeded, PurchaseFailed;
  // Bought earlier, or without the game's knowing, and nobody waits for it: who listens hands out the goods.
  engine::Event<void(Purchase)> RestoredProduct;
  engine::Event<void()> RestoreStarted;
  engine::Event<void(const IAPPurchases&)> RestoreSucceeded;
  engine::Event<void(const std::string& error)> RestoreFailed;

 private:
  bool _productsLoaded = false;
  engine::Event<void()> OnProductsLoadedEvent;
};

}  // namespace vantor
