#pragma once

#include <optional>

#include "engine/base/Math.h"
#include "shop/views/MarketPurchaseButton.h"

namespace engine {
class Label;
}

namespace vantor {

class GameButton;
class MarketCurrencyPriceBefore;
class MarketPurchaseCountView;
class PlayerInventoryService;
class Style;
struct InventoryTransactionData;

// The button of the game's shop. It looks like the price that it shows, and grey when the player can't pay it. The
// currency of a free price, or of one for an ad, counts how often it was taken: its quantity is the limit.
class CustomMarketPurchaseButton : public MarketPurchaseButton {
 public:
  static void Describe(engine::TypeBuilder& type);

  using MarketPurchaseButton::Initialize;
  engine::Task<> Initialize(engine::Ptr<MarketOfferPriceDto> price, MarketOfferPurchaseViewPayload payload) override;
  void Dispose() override;
  bool IsAvailableForPurchase() const;
  // Whether nobody can take the price at present, however much he has.
  static bool IsUsedUp(const MarketOfferPriceDto& price);

 protected:
  engine::Task<PurchaseStatus> MakePurchase() override;

 private:
  bool CanBuy() const { return IsOpen() && IsAvailableForPurchase(); }
  void UpdateStyles();
  void OnClicked();
  void OnInventoryChanged(const InventoryTransactionData&) { UpdateStyles(); }
  void TryAddAdAnalyticData();

  engine::Ref<GameButton> _purchaseButton;
  engine::Ptr<Style> _currencyStyle, _freeStyle, _rewardedStyle, _iapStyle, _disabledStyle;
  engine::Ref<MarketPurchaseCountView> _marketPurchaseCountView;
  engine::Ref<MarketCurrencyPriceBefore> _currencyPriceBefore;
  CachedService<PlayerInventoryService> _playerInventoryService;
  engine::Subscription _clicks, _changes;
};

// How often a price can still be taken.
class MarketPurchaseCountView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Initialize(const MarketOfferPriceDto& price);

 private:
  void OnInventoryChanged(const InventoryTransactionData&) { UpdatePurchaseCount(); }
  void UpdatePurchaseCount();

  engine::Ref<engine::Label> _purchaseCountText;
  std::optional<engine::Color> _color;  // while there are some left
  ResourceItem _currency;
  CachedService<PlayerInventoryService> _playerInventoryService;
  engine::Subscription _changes;
};

}  // namespace vantor
