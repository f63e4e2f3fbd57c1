/*
 * Describes the shop's records to the type system, which fills them from the settings document by
 * the field names given here. The records lie in flat lists and refer to each other by id:
 * sub-sections to sections, offers to sub-sections, and prices and content to offers. A price also
 * turns its payment text into an enum value once its fields are read. The names in quotes are the
 * data's, so renaming one changes what can be read.
 */
#include "shop/offers/MarketModuleDto.h"

#include "core/log/ZelLog.h"
#include "core/values/EnumParser.h"
#include "engine/types/Describe.h"

namespace vantor {

// Parsing alone isn't enough: a value must also be among those that the enum describes, or it
// counts as unknown. The market checks use this too, so both agree on which types exist.
std::optional<MarketOfferPriceType> ParsePriceType(std::string_view text) {
  const auto type = EnumParser<MarketOfferPriceType>::TryParse(text);
  const bool isKnown = type && engine::EnumOf<MarketOfferPriceType>().Find(static_cast<int64_t>(*type)) != nullptr;
  return isKnown ? type : std::nullopt;
}

void MarketSectionDto::Describe(engine::TypeBuilder& type) {
  type.Class<MarketSectionDto>("Zelkor.Market.MarketSectionDto")
      .Field("id", &MarketSectionDto::id)
      .Field("viewId", &MarketSectionDto::viewId);
}

void MarketSubSectionDto::Describe(engine::TypeBuilder& type) {
  // An option belongs to the field before it, so its place in the chain matters. Here it marks
  // purchaseRequirementId as the id of a requirement.
  type.Class<MarketSubSectionDto>("Zelkor.Market.MarketSubSectionDto")
      .Field("id", &MarketSubSectionDto::id)
      .Field("sectionId", &MarketSubSectionDto::sectionId)
      .Field("viewId", &MarketSubSectionDto::viewId)
      .Field("purchaseRequirementId", &MarketSubSectionDto::purchaseRequirementId)
      .Option("Requirement");
}

void MarketOfferDto::Describe(engine::TypeBuilder& type) {
  type.Class<MarketOfferDto>("Zelkor.Market.MarketOfferDto")
      .Field("id", &MarketOfferDto::id)
      .Field("subSectionId", &MarketOfferDto::subSectionId)
      .Field("source", &MarketOfferDto::source)
      .Field("displayRequirementId", &MarketOfferDto::displayRequirementId)
      .Option("Requirement")
      .Field("ignoreSchedule", &MarketOfferDto::ignoreSchedule)
      .Field("viewPurchaseCardId", &MarketOfferDto::viewPurchaseCardId)
      .Field("viewPurchasePopupId", &MarketOfferDto::viewPurchasePopupId)
      .Field("viewInfoPopupId", &MarketOfferDto::viewInfoPopupId)
      .Field("viewWidgetId", &MarketOfferDto::viewWidgetId);
}

// For prices made in code. The type goes straight to _paymentType, and the text paymentType isn't
// set from it, so ReadPaymentType must not be run on such a price: it would replace the type with
// what the text says.
MarketOfferPriceDto::MarketOfferPriceDto(std::string offerId, MarketOfferPriceType type, std::string iapProductId,
                                         ResourceItem currency, int discount, std::string displayRequirementId,
                                         std::string purchaseRequirementId)
    : offerId(std::move(offerId)),
      iapProductId(std::move(iapProductId)),
      currency(std::move(currency)),
      discount(discount),
      displayRequirementId(std::move(displayRequirementId)),
      purchaseRequirementId(std::move(purchaseRequirementId)),
      _paymentType(type) {}

void MarketOfferPriceDto::Describe(engine::TypeBuilder& type) {
  // The payment type is read as plain text and parsed afterwards, so that an unknown one is logged
  // by ReadPaymentType and the rest of the price is still read.
  type.Class<MarketOfferPriceDto>("Zelkor.Market.MarketOfferPriceDto")
      .Field("priceId", &MarketOfferPriceDto::priceId)
      .Field("offerId", &MarketOfferPriceDto::offerId)
      .Field("paymentType", &MarketOfferPriceDto::paymentType)
      .Field("iapProductId", &MarketOfferPriceDto::iapProductId)
      .Field("currency", &MarketOfferPriceDto::currency)
      .Field("discount", &MarketOfferPriceDto::discount)
      .Field("displayRequirementId", &MarketOfferPriceDto::displayRequirementId)
      .Option("Requirement")
      .Field("purchaseRequirementId", &MarketOfferPriceDto::purchaseRequirementId)
      .Option("Requirement")
      .Field("viewId", &MarketOfferPriceDto::viewId)
      .Field("webPurchaseLink", &MarketOfferPriceDto::webPurchaseLink)
      .AfterRead(&MarketOfferPriceDto::ReadPaymentType);
}

void MarketOfferPriceDto::ReadPaymentType() {
  const auto parsed = ParsePriceType(paymentType);
  // Missing text is no error and isn't logged.
  if (!parsed && !paymentType.empty()) {
    ZelLog::Error("Couldn't parse " + paymentType + " to MarketOfferType enum.");
  }
  // Text that can't be parsed ends as FREE, just as missing text does. "CURRENCY" gives CURRENCY,
  // while "GOLD" is logged and gives FREE.
  _paymentType = parsed.value_or(MarketOfferPriceType::FREE);
}

void MarketOfferContentDto::Describe(engine::TypeBuilder& type) {
  // Rows point to their offer by offerId, so one offer can bring several items through several
  // rows.
  type.Class<MarketOfferContentDto>("Zelkor.Market.MarketOfferContentDto")
      .Field("offerId", &MarketOfferContentDto::offerId)
      .Field("item", &MarketOfferContentDto::item)
      .Field("requirementId", &MarketOfferContentDto::requirementId)
      .Option("Requirement")
      .Field("priceIdsFilter", &MarketOfferContentDto::priceIdsFilter);
}

void MarketModuleDto::Describe(engine::TypeBuilder& type) {
  type.Class<MarketModuleDto>("Zelkor.Market.MarketModuleDto")
      .Field("sections", &MarketModuleDto::sections)
      .Field("subSections", &MarketModuleDto::subSections)
      .Field("offers", &MarketModuleDto::offers)
      .Field("offerContent", &MarketModuleDto::offerContent)
      .Field("offerPrices", &MarketModuleDto::offerPrices);
}

void MarketRemoteSettingsDto::Describe(engine::TypeBuilder& type) {
  // The outer layer of the document: it takes only the member "market", under which the five lists
  // lie.
  type.Class<MarketRemoteSettingsDto>("Zelkor.Market.MarketRemoteSettingsDto")
      .Field("market", &MarketRemoteSettingsDto::market);
}

}  // namespace vantor
