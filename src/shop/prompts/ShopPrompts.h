#pragma once

#include "meta/prompts/APromptController.h"
#include "shop/views/MarketOfferPopup.h"

// What the shop shows when the player may be interrupted.
namespace vantor {

class MarketService;

// Offers him the first thing that has a popup of its own.
class MarketIncentivePromptController : public APopupPromptController<MarketOfferPopup> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string Type() const override { return "market_incentive"; }

 protected:
  engine::Task<engine::Ptr<Item>> GetNextTypedItemToShow() override;

 private:
  CachedService<MarketService> _marketService;
};

// Hands out what he has paid for earlier and hasn't got yet.
class MarketRecoveryPromptController : public APromptController<PromptItem> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string Type() const override { return "market_recovery"; }

 protected:
  engine::Task<engine::Ptr<PromptItem>> GetNextTypedItemToShow() override;
  engine::Task<bool> ShowTypedItem(engine::Ptr<PromptItem> item) override;

 private:
  CachedService<MarketService> _marketService;
  CachedService<UIService> _uiService;
};

}  // namespace vantor
