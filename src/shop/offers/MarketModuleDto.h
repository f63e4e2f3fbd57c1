#pragma once

#include "engine/types/Enum.h"
#include "inventory/resources/PlayerInventory.h"
#include "ui/lists/ListView.h"

// The section "market" of the settings document: what the shop sells, and for what. Lists are in the order in which
// players see their entries.
namespace vantor {

ENGINE_ENUM(MarketOfferPriceType, FREE, REWARDED, IAP, CURRENCY);
// By name in whatever case, or by number.
std::optional<MarketOfferPriceType> ParsePriceType(std::string_view text);
// Whether the currency of such a price only tells how many purchases there can be, and counts them.
constexpr bool IsLimited(MarketOfferPriceType type) {
  return type == MarketOfferPriceType::FREE || type == MarketOfferPriceType::REWARDED;
}

struct MarketSectionDto {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string viewId;  // this and the like name templated views, see MarketViews.h
};

struct MarketSubSectionDto {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::string sectionId;
  std::string viewId;
  std::string purchaseRequirementId;  // it looks locked without
};

struct MarketOfferDto {
  static void Describe(engine::TypeBuilder& type);
  // What analytics calls the offer.
  const std::string& Source() const { return source.empty() ? id : source; }

  std::string id;  // also the reward id of its purchases
  std::string subSectionId;
  std::string source;
  std::string displayRequirementId;  // the offer is hidden without
  bool ignoreSchedule = false;       // or else it is also hidden while the scheduler doesn't list it
  // What there is no view for, the offer doesn't have.
  std::string viewPurchaseCardId, viewPurchasePopupId, viewInfoPopupId, viewWidgetId;
};

// One way to pay an offer.
class MarketOfferPriceDto : public IListItemModel {
 public:
  static void Describe(engine::TypeBuilder& type);
  MarketOfferPriceDto() = default;
  MarketOfferPriceDto(std::string offerId, MarketOfferPriceType type, std::string iapProductId, ResourceItem currency,
                      int discount, std::string displayRequirementId, std::string purchaseRequirementId);

  const std::string& Id() const override { return priceId; }
  MarketOfferPriceType PaymentType() const { return _paymentType; }
  bool IsWebPurchase() const { return !webPurchaseLink.empty(); }

  std::string priceId;
  std::string offerId;
  std::string paymentType;  // as text
  std::string iapProductId;
  ResourceItem currency = {.quantity = -1};  // what is paid, or the limit; below 0 when nobody can read it
  int discount = 0;                          // in percent, as players see it: what they pay is told above
  std::string displayRequirementId;
  std::string purchaseRequirementId;  // it can't be paid without
  std::string viewId;
  std::string webPurchaseLink;  // opened in place of paying

 private:
  void ReadPaymentType();
  MarketOfferPriceType _paymentType = MarketOfferPriceType::FREE;
};

// One thing that an offer brings.
struct MarketOfferContentDto {
  static void Describe(engine::TypeBuilder& type);

  std::string offerId;
  ResourceItem item;
  std::string requirementId;                // it isn't part of the offer without
  std::vector<std::string> priceIdsFilter;  // the prices at which it is; none for all
};

struct MarketModuleDto {
  static void Describe(engine::TypeBuilder& type);

  std::vector<MarketSectionDto> sections;
  std::vector<MarketSubSectionDto> subSections;
  std::vector<MarketOfferDto> offers;
  std::vector<MarketOfferContentDto> offerContent;
  std::vector<engine::Ptr<MarketOfferPriceDto>> offerPrices;
};

struct MarketRemoteSettingsDto {
  static void Describe(engine::TypeBuilder& type);
  MarketModuleDto market;
};

}  // namespace vantor
