#pragma once

#include "core/services/ServicesManager.h"
#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "inventory/resources/PlayerInventory.h"

namespace engine {
class Label;
}

namespace vantor {

class AddressableImage;
class IAPService;
class PlayerInventoryService;
class TemplatedViewsService;
struct InventoryTransactionData;
class MarketOfferPriceDto;

// So much of something that the player owns.
class MarketCurrencyPriceDisplayer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual void Initialize(const ResourceItem& price);

 protected:
  const CachedService<PlayerInventoryService>& Inventory() const { return _inventoryService; }
  virtual void ShowAmount(const ResourceItem& price);
  void SetAmount(std::string text);

 private:
  engine::Ref<engine::Label> priceResourceAmount;
  engine::Ref<AddressableImage> priceResourceIcon;
  CachedService<PlayerInventoryService> _inventoryService;
  CachedService<TemplatedViewsService> _templatedViewsService;
};

// One that also tells whether the player has it.
class CustomMarketCurrencyPriceDisplayer : public MarketCurrencyPriceDisplayer {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  void ShowAmount(const ResourceItem& price) override;

 private:
  void OnOwnedChanged(const InventoryTransactionData&) { UpdateAmount(); }
  void UpdateAmount();

  bool _showCurrentAmount = false;
  engine::Color _notEnoughColor{1, 0, 0, 1};
  ResourceItem _price;
  engine::Subscription _changes;
};

// What a price in something that the player owns would be without its discount. It is there only with one.
class MarketCurrencyPriceBefore : public MarketCurrencyPriceDisplayer {
 public:
  static void Describe(engine::TypeBuilder& type);
  using MarketCurrencyPriceDisplayer::Initialize;
  void Initialize(const MarketOfferPriceDto& price);
};

// What the store asks for a product.
class MarketIapPriceDisplayer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual void Initialize(const std::string& productId);

 private:
  engine::Ref<engine::Label> text;
  CachedService<IAPService> _iapService;
};

// How much more one gets for the money, in percent. It is there only with a discount.
class MarketDiscountPercentageDisplayer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual void Initialize(int discount, const std::string& templateString = "+{0}%");

 protected:
  void ShowDiscount(int discount, const std::string& text);

 private:
  engine::Ref<engine::Label> discountPercentageText;
};

// The game's own: how much less one pays, as the price without the discount stands beside it.
class CustomMarketDiscountPercentageDisplayer : public MarketDiscountPercentageDisplayer {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Initialize(int discount, const std::string& templateString) override;
};

// What the product would cost without its discount.
class MarketNotDiscountedPriceDisplayer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual void Initialize(const std::string& productId, int discount);

  // Written as the store writes the price.
  static std::string PriceBefore(const std::string& storeText, double storePrice, int discount);

 private:
  engine::Ref<engine::Label> notDiscountedPriceText;
  CachedService<IAPService> _iapService;
};

}  // namespace vantor
