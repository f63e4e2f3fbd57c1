#pragma once

#include "shop/offers/ATemplatedViewController.h"
#include "shop/offers/ColorText.h"
#include "ui/lists/ListView.h"

// What the templated views of the shop tell besides their templates. Texts are shown as they are, and hidden when they
// are empty; sprites and materials are addresses.
namespace vantor {

struct MarketSectionViewDto : TemplatedViewDto {
  static constexpr const char* TYPE = "MARKET_SECTION";
  static void Describe(engine::TypeBuilder& type);

  std::string title;
  ColorText backgroundColor, backgroundShadowColor;
  std::string titleMaterialAddress;
};

struct MarketSubSectionViewDto : TemplatedViewDto {
  static constexpr const char* TYPE = "MARKET_SUB_SECTION";
  static void Describe(engine::TypeBuilder& type);

  std::string title;
};

// Behind the card or the popup of an offer. Where a colour isn't told, the template's own stays.
struct MarketOfferBackgroundViewDto {
  static void Describe(engine::TypeBuilder& type);

  std::string spriteAddress, shadowSpriteAddress;
  ColorText color, shadowColor, shinySunColor, glowColor;
};

// A line of what an offer brings.
class MarketOfferPurchaseSubViewDto : public IListItemModel {
 public:
  static void Describe(engine::TypeBuilder& type);
  const std::string& Id() const override { return id; }

  std::string id;
  std::string prefabAddress;
  ColorText backgroundColor;
  std::string title, subTitle;  // how much of it, and what it is
  std::string mainSpriteAddress;
  std::string requirementId;
};
using MarketOfferSubViews = std::vector<engine::Ptr<MarketOfferPurchaseSubViewDto>>;

struct MarketOfferPurchaseCardViewDto : TemplatedViewDto {
  static constexpr const char* TYPE = "MARKET_OFFER_PURCHASE_CARD";
  static void Describe(engine::TypeBuilder& type);

  std::string title, subTitle;
  std::string mainSpriteAddress;
  std::string timerTextTemplate;  // of the countdown to the end of the offer: "Ends in {0}"
  std::string quantityTextTemplate;
  MarketOfferBackgroundViewDto background;
  MarketOfferSubViews subViews;
};

struct MarketOfferPurchasePopupViewDto : TemplatedViewDto {
  static constexpr const char* TYPE = "MARKET_OFFER_PURCHASE_POPUP";
  static void Describe(engine::TypeBuilder& type);

  std::string title, subTitle, description;
  std::string mainSpriteAddress;
  MarketOfferBackgroundViewDto background;
  MarketOfferSubViews subViews;
};

struct MarketOfferInfoPopupViewDto : TemplatedViewDto {
  static constexpr const char* TYPE = "MARKET_OFFER_INFO_POPUP";
  static void Describe(engine::TypeBuilder& type);
};

struct MarketOfferWidgetViewDto : TemplatedViewDto {
  static constexpr const char* TYPE = "MARKET_OFFER_WIDGET";
  static void Describe(engine::TypeBuilder& type);

  std::string title;
  std::string mainSpriteAddress;
};

struct MarketOfferPriceViewDto : TemplatedViewDto {
  static constexpr const char* TYPE = "MARKET_OFFER_PRICE";
  static void Describe(engine::TypeBuilder& type);

  std::string timerTemplate;
};

// The icon of what the inventory holds: the "viewId" of its catalogue.
struct ResourceViewDto : TemplatedViewDto {
  static constexpr const char* TYPE = "RESOURCE";
  static void Describe(engine::TypeBuilder& type);

  std::string spriteAddress;
};

// One controller for each of them.
void RegisterMarketViews();

}  // namespace vantor
