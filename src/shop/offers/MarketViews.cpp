/*
 * Tells the engine's type system how the shop's views are built and gives each templated view a
 * controller. The Describe() methods bind names to members. ViewController<T> derives its own name
 * from the one its view data was described with, and answers with that type's TYPE string.
 * RegisterMarketViews() puts the controllers into the current registry; the parts inside a card or
 * popup are described but get no controller.
 */
#include "shop/offers/MarketViews.h"

#include "engine/types/Describe.h"

namespace vantor {

using engine::TypeBuilder;

// An Option() belongs to the field named just before it, so "Asset" marks titleMaterialAddress
// here. Keep the two together when fields are moved or added.
void MarketSectionViewDto::Describe(TypeBuilder& type) {
  type.Class<MarketSectionViewDto>("Zelkor.Market.MarketSectionViewDto")
      .Base<TemplatedViewDto>()
      .Field("title", &MarketSectionViewDto::title)
      .Field("backgroundColor", &MarketSectionViewDto::backgroundColor)
      .Field("backgroundShadowColor", &MarketSectionViewDto::backgroundShadowColor)
      .Field("titleMaterialAddress", &MarketSectionViewDto::titleMaterialAddress)
      .Option("Asset");
}

void MarketSubSectionViewDto::Describe(TypeBuilder& type) {
  type.Class<MarketSubSectionViewDto>("Zelkor.Market.MarketSubSectionViewDto")
      .Base<TemplatedViewDto>()
      .Field("title", &MarketSubSectionViewDto::title);
}

// Has no TemplatedViewDto as its base, since it isn't a view by itself: the card and the popup
// hold it as their "background".
void MarketOfferBackgroundViewDto::Describe(TypeBuilder& type) {
  type.Class<MarketOfferBackgroundViewDto>("Zelkor.Market.MarketOfferBackgroundViewDto")
      .Field("spriteAddress", &MarketOfferBackgroundViewDto::spriteAddress)
      .Option("Asset")
      .Field("shadowSpriteAddress", &MarketOfferBackgroundViewDto::shadowSpriteAddress)
      .Option("Asset")
      .Field("color", &MarketOfferBackgroundViewDto::color)
      .Field("shadowColor", &MarketOfferBackgroundViewDto::shadowColor)
      .Field("shinySunColor", &MarketOfferBackgroundViewDto::shinySunColor)
      .Field("glowColor", &MarketOfferBackgroundViewDto::glowColor);
}

// An entry of "subViews" in cards and popups. Its requirementId is marked as the id of a
// requirement, not as an asset.
void MarketOfferPurchaseSubViewDto::Describe(TypeBuilder& type) {
  type.Class<MarketOfferPurchaseSubViewDto>("Zelkor.Market.MarketOfferPurchaseSubViewDto")
      .Field("id", &MarketOfferPurchaseSubViewDto::id)
      .Field("prefabAddress", &MarketOfferPurchaseSubViewDto::prefabAddress)
      .Option("Asset")
      .Field("backgroundColor", &MarketOfferPurchaseSubViewDto::backgroundColor)
      .Field("title", &MarketOfferPurchaseSubViewDto::title)
      .Field("subTitle", &MarketOfferPurchaseSubViewDto::subTitle)
      .Field("mainSpriteAddress", &MarketOfferPurchaseSubViewDto::mainSpriteAddress)
      .Option("Asset")
      .Field("requirementId", &MarketOfferPurchaseSubViewDto::requirementId)
      .Option("Requirement");
}

// The two templates are plain texts and carry no option. The background and the sub views are
// described by their own types.
void MarketOfferPurchaseCardViewDto::Describe(TypeBuilder& type) {
  type.Class<MarketOfferPurchaseCardViewDto>("Zelkor.Market.MarketOfferPurchaseCardViewDto")
      .Base<TemplatedViewDto>()
      .Field("title", &MarketOfferPurchaseCardViewDto::title)
      .Field("subTitle", &MarketOfferPurchaseCardViewDto::subTitle)
      .Field("mainSpriteAddress", &MarketOfferPurchaseCardViewDto::mainSpriteAddress)
      .Option("Asset")
      .Field("timerTextTemplate", &MarketOfferPurchaseCardViewDto::timerTextTemplate)
      .Field("quantityTextTemplate", &MarketOfferPurchaseCardViewDto::quantityTextTemplate)
      .Field("background", &MarketOfferPurchaseCardViewDto::background)
      .Field("subViews", &MarketOfferPurchaseCardViewDto::subViews);
}

// Differs from the card in having a description and neither of the two text templates.
void MarketOfferPurchasePopupViewDto::Describe(TypeBuilder& type) {
  type.Class<MarketOfferPurchasePopupViewDto>("Zelkor.Market.MarketOfferPurchasePopupViewDto")
      .Base<TemplatedViewDto>()
      .Field("title", &MarketOfferPurchasePopupViewDto::title)
      .Field("subTitle", &MarketOfferPurchasePopupViewDto::subTitle)
      .Field("description", &MarketOfferPurchasePopupViewDto::description)
      .Field("mainSpriteAddress", &MarketOfferPurchasePopupViewDto::mainSpriteAddress)
      .Option("Asset")
      .Field("background", &MarketOfferPurchasePopupViewDto::background)
      .Field("subViews", &MarketOfferPurchasePopupViewDto::subViews);
}

// Adds no fields to the base, but still needs a name of its own, because the controller's name is
// made from it.
void MarketOfferInfoPopupViewDto::Describe(TypeBuilder& type) {
  type.Class<MarketOfferInfoPopupViewDto>("Zelkor.Market.MarketOfferInfoPopupViewDto").Base<TemplatedViewDto>();
}

void MarketOfferWidgetViewDto::Describe(TypeBuilder& type) {
  type.Class<MarketOfferWidgetViewDto>("Zelkor.Market.MarketOfferWidgetViewDto")
      .Base<TemplatedViewDto>()
      .Field("title", &MarketOfferWidgetViewDto::title)
      .Field("mainSpriteAddress", &MarketOfferWidgetViewDto::mainSpriteAddress)
      .Option("Asset");
}

// The field is "timerTemplate" here but "timerTextTemplate" on the card; the two names aren't
// interchangeable.
void MarketOfferPriceViewDto::Describe(TypeBuilder& type) {
  type.Class<MarketOfferPriceViewDto>("Zelkor.Market.MarketOfferPriceViewDto")
      .Base<TemplatedViewDto>()
      .Field("timerTemplate", &MarketOfferPriceViewDto::timerTemplate);
}

void ResourceViewDto::Describe(TypeBuilder& type) {
  type.Class<ResourceViewDto>("Zelkor.Market.ResourceViewDto")
      .Base<TemplatedViewDto>()
      .Field("spriteAddress", &ResourceViewDto::spriteAddress)
      .Option("Asset");
}

namespace {

// The views differ just in their data, so one template serves them and the work is left to
// ATemplatedViewController<T>.
template <class T>
class ViewController : public ATemplatedViewController<T> {
 public:
  static void Describe(TypeBuilder& type) {
    // "MarketSectionViewDto" has the "MarketSectionViewController".
    std::string name = engine::TypeInfoOf<T>().FullName();
    // Cuts the last three letters, whatever they are. The described name of T must therefore end
    // in "Dto": "ResourceViewDto" becomes "ResourceView" and then "ResourceViewController".
    name.resize(name.size() - std::string_view("Dto").size());
    // The word "template" is needed because the type returned by Class() depends on T; without it
    // the compiler would read "<" as less-than.
    type.Class<ViewController>(name + "Controller").template Base<ITemplatedViewController>();
  }
  // The same string stands as "type" in the document's views, for example
  // "MARKET_OFFER_PURCHASE_POPUP".
  std::string Type() const override { return T::TYPE; }
};

template <class... T>
void AddControllers() {
  // The pack expands inside the argument list, so a single Add() call gets a ViewController for
  // each T.
  engine::TypeRegistry::Current().Add<ViewController<T>...>();
}

}  // namespace

// A new templated view has to be listed here as well as described, and it needs a TYPE, or its
// controller won't compile.
void RegisterMarketViews() {
  AddControllers<MarketSectionViewDto, MarketSubSectionViewDto, MarketOfferPurchaseCardViewDto,
                 MarketOfferPurchasePopupViewDto, MarketOfferInfoPopupViewDto, MarketOfferWidgetViewDto,
                 MarketOfferPriceViewDto, ResourceViewDto>();
}

}  // namespace vantor
