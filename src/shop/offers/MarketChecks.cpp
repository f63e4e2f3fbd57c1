/*
 * Goes through the raw JSON of a settings document and tells each fault of the shop as one
 * sentence. Tables name the lists and the links between them, so ids and references are checked by
 * the same few loops. Views, currency prices and rewards need rules of their own, and views are
 * also read into records for the checks of their types. Nothing stops at the first fault, so one
 * run reports what it finds across the lists. The checks take effect once AddMarketChecks has
 * registered them.
 */
#include "shop/offers/MarketChecks.h"

#include <set>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/remote/SettingsDocument.h"
#include "core/types/TypeReflection.h"
#include "engine/base/Format.h"
#include "engine/content/Content.h"
#include "engine/content/ContentChecks.h"
#include "engine/types/Json.h"
#include "engine/types/ValueTypes.h"
#include "progress/rewards/CurrencyKey.h"
#include "shop/offers/ATemplatedViewController.h"
#include "shop/offers/MarketModuleDto.h"

namespace vantor {

namespace {

using engine::Format;
using engine::JsonValue;
using Tell = engine::ContentChecks::Tell;

// A list of the document, and what names its rows.
struct List {
  // The id is null where rows have none of their own; Complain then names the row by its offerId.
  // Such a list can't go to CheckIds or be the target of a link, since both read the id.
  const char *section, *name, *id;
};
constexpr List kViews{"view_templates", "views", "id"}, kSections{"market", "sections", "id"},
    kSubSections{"market", "subSections", "id"}, kOffers{"market", "offers", "id"},
    kContent{"market", "offerContent", nullptr}, kPrices{"market", "offerPrices", "priceId"},
    kProducts{"iap_manager", "products", "_id"}, kResources{"resources_catalogue", "resources", "resourceId"};

// Members that name rows of another list: views of one type.
struct Link {
  // With a type, only rows of that type count as targets. With null, any row of the target list
  // will do.
  List from;
  const char* member;
  List to;
  const char* type = nullptr;
};
constexpr Link kLinks[] = {{kSections, "viewId", kViews, "MARKET_SECTION"},
                           {kSubSections, "viewId", kViews, "MARKET_SUB_SECTION"},
                           {kOffers, "viewPurchaseCardId", kViews, "MARKET_OFFER_PURCHASE_CARD"},
                           {kOffers, "viewPurchasePopupId", kViews, "MARKET_OFFER_PURCHASE_POPUP"},
                           {kOffers, "viewInfoPopupId", kViews, "MARKET_OFFER_INFO_POPUP"},
                           {kOffers, "viewWidgetId", kViews, "MARKET_OFFER_WIDGET"},
                           {kPrices, "viewId", kViews, "MARKET_OFFER_PRICE"},
                           {kResources, "viewId", kViews, "RESOURCE"},
                           {kSubSections, "sectionId", kSections},
                           {kOffers, "subSectionId", kSubSections},
                           {kContent, "offerId", kOffers},
                           {kPrices, "offerId", kOffers},
                           {kPrices, "iapProductId", kProducts}};

class Check {
 public:
  Check(const SettingsDocument& document, const Tell& tell) : _root(document.Json()->Root()), _tell(tell) {}

  void Run() {
    // Only lists whose ids have to be unique here. Offer content is left out because it has no id.
    for (const List& list : {kViews, kSections, kSubSections, kOffers, kPrices}) CheckIds(list);
    for (const Link& link : kLinks) CheckLink(link);
    for (const JsonValue view : Rows(kViews)) CheckView(view);
    for (const JsonValue price : Rows(kPrices)) {
      const std::string type = price["paymentType"].TextOr("");
      if (!ParsePriceType(type)) Complain(kPrices, price, "can't be paid by " + type);
      // Only this type needs the currency's resource to be in the catalogue.
      if (ParsePriceType(type) == MarketOfferPriceType::CURRENCY) CheckCurrency(price);
    }
    CheckRewards();
  }

 private:
  JsonValue Rows(const List& list) const { return _root[list.section][list.name]; }
  // A price p1 with the unknown type GOLD gives "market.offerPrices: p1 can't be paid by GOLD."
  void Complain(const List& list, const JsonValue& row, const std::string& fault) const {
    const std::string id = row[list.id != nullptr ? list.id : "offerId"].TextOr("");
    _tell(Format("{0}.{1}: {2} {3}.", list.section, list.name, id, fault));
  }

  void CheckIds(const List& list) const {
    // Starts with the empty id, so that a row without an id fails to insert just as a repeated one
    // does. Of two rows with the same id, the second is reported.
    std::set<std::string> ids{""};
    for (const JsonValue row : Rows(list)) {
      if (!ids.insert(row[list.id].TextOr("")).second) Complain(list, row, "needs an id of its own");
    }
  }

  void CheckCurrency(const JsonValue& price) const {
    const std::string id(price["currency"]["resourceId"].TextOr(""));
    for (const JsonValue resource : Rows(kResources)) {
      if (resource["resourceId"].TextOr("") == id) return;
    }
    Complain(kPrices, price, Format("asks for {0}, which has no picture", id));
  }

  void CheckLink(const Link& link) const {
    // Here the empty id makes a link that is left out valid. Only a link that names something has
    // to find its target.
    std::set<std::string> ids{""};
    for (const JsonValue row : Rows(link.to)) {
      // A view of another type isn't collected, so an offer whose viewWidgetId names a
      // MARKET_OFFER_PRICE view is reported as if the view didn't exist.
      if (link.type == nullptr || row["type"].TextOr("") == link.type) ids.insert(row[link.to.id].TextOr(""));
    }
    for (const JsonValue row : Rows(link.from)) {
      const std::string id = row[link.member].TextOr("");
      if (!ids.contains(id)) Complain(link.from, row, Format("has no {0} {1}", link.member, id));
    }
  }

  // As a record of its own type, not only of what all views have.
  void CheckView(const JsonValue& view) const {
    const auto controllers = GetInstances<ITemplatedViewController>();
    // The type text picks the controller, which alone knows the record class. Without one there is
    // nothing to read the view as, so the check ends here.
    const auto controller = std::ranges::find(controllers, view["type"].TextOr(""), &ITemplatedViewController::Type);
    if (controller == controllers.end()) return Complain(kViews, view, "has a type that nobody knows");
    const engine::TypeInfo& type = (*controller)->RecordType();
    const std::string place = "view_templates.views " + std::string(view["id"].TextOr(""));
    // Works on the JSON itself, while the checks below need a filled record. The place is put
    // before each message so that the view can be found.
    CheckMembers(view, {&type}, place,
                 [this](const std::string& path, const std::string& message) { _tell(path + ": " + message); });
    const std::shared_ptr<void> record = type.CreateRecord();
    engine::ReadContext context;
    engine::ReadFields(type, record.get(), view, context);
    engine::ContentChecks::Current().Run(type, record.get(), place, _tell);
  }

  // What offers bring is a reward each time that it grows, and would grow for ever if it brought itself.
  void CheckRewards() const {
    const engine::Ptr<GameConfigDTO> config = GameConfigDTO::Instance();
    // Rewards live in the game config, not in this document; without it they can't be looked up,
    // so the whole check is skipped.
    if (!config) return;
    // Resources that limited prices name. An offer may bring these though they are no rewards.
    std::set<std::string> counters;
    for (const JsonValue price : Rows(kPrices)) {
      const auto type = ParsePriceType(price["paymentType"].TextOr(""));
      // A type that can't be parsed is treated as FREE here; Run has already reported it.
      if (IsLimited(type.value_or(MarketOfferPriceType::FREE))) {
        counters.insert(price["currency"]["resourceId"].TextOr(""));
      }
    }
    for (const JsonValue line : Rows(kContent)) {
      const std::string id = line["item"]["resourceId"].TextOr("");
      bool isReward = false;
      for (const RewardsConfigDTO& row : config->economy.rewards) {
        // The search goes on after a match, because several rows may share an id and any of them
        // may bring the item itself.
        if (row.id != id) continue;
        isReward = true;
        // A reward that pays out under its own id would set itself off again. If the row
        // currency.gems is of the group Currency and its parameter gives the inventory key
        // currency.gems, the line is reported.
        if (row.group == "Currency" && CurrencyKey(row.parameter1).InventoryKey() == id)
          Complain(kContent, line, "brings " + id + " without end");
      }
      if (!isReward && !counters.contains(id)) Complain(kContent, line, "brings " + id + ", which is no reward");
    }
  }

  const JsonValue _root;
  const Tell& _tell;
};

void CheckAddress(const std::string& address, const Tell& tell) {
  // Empty text means that no asset is named, which is allowed.
  if (!address.empty() && !engine::Content::Current().Exists(address)) tell("There is no " + address + ".");
}

}  // namespace

void AddMarketChecks() {
  engine::ContentChecks& checks = engine::ContentChecks::Current();
  checks.Add<SettingsDocument>([](const SettingsDocument& document, const Tell& tell) { Check(document, tell).Run(); });
  // Applies to texts marked "Asset", wherever they are described, not only to those of the shop.
  checks.AddForTexts("Asset", &CheckAddress);
}

}  // namespace vantor
