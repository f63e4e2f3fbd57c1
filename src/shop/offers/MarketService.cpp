/*
 * Builds the shop's lists from the settings and the injectors, and takes a purchase from its
 * impression to its goods. A rebuild makes the full list of offers; a refresh filters it by
 * requirement and groups it into sections, and runs again when a watched requirement changes or a
 * purchase is collected. Buying needs the record from SendOfferImpression, which TryMakePurchase
 * passes to the branch for its price; goods are handed out in CollectPurchase. Store payments that
 * end late or are restored find their offer through FindSoldPrice and reach the same method.
 */
#include "shop/offers/MarketService.h"

#include <algorithm>
#include <set>

#include "backend/online/AppChecker.h"
#include "configuration/remote/IRemoteSettings.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/schedules/SchedulerService.h"
#include "shop/ads/AdsService.h"
#include "shop/offers/MarketOfferPopupConfig.h"
#include "shop/offers/MarketViews.h"
#include "shop/offers/TemplatedViewsService.h"
#include "shop/purchases/IAPService.h"
#include "ui/views/UIService.h"

namespace vantor {

using engine::Ptr;
using engine::Task;

namespace {

// A store may answer in some days, or never. Other purchases and popups don't wait so long.
constexpr double kStorePatience = 30;

// A wrong number from a server must not sell nothing, nor pay the players.
bool IsGood(const MarketOfferContentDto& line) { return line.item.quantity > 0; }
// With a quantity of -5, PayWithCurrency would find enough in any balance from -5 up and then add
// 5 to it. Prices of other types and those with a web link pass, since nothing is taken from the
// inventory for them.
bool IsGood(const MarketOfferPriceDto& price) {
  const bool isPaidHere = price.PaymentType() == MarketOfferPriceType::CURRENCY && !price.IsWebPurchase();
  return !isPaidHere || (!price.currency.resourceId.empty() && price.currency.quantity >= 0);
}

}  // namespace

void MarketService::Describe(engine::TypeBuilder& type) {
  type.Class<MarketService>("Zelkor.Market.MarketService").Base<IService>().Base<IServiceWithDependencies>();
}

// --- start-up ---

std::vector<const engine::TypeInfo*> MarketService::GetDependencyClasses() const {
  // Each service that AsyncInit binds is named here, so a new BindService there needs its type in
  // this list.
  auto classes = ServiceTypes<AdsService, AnalyticsService, IAPService, PlayerInventoryService, RequirementsService,
                              SchedulerService, TemplatedViewsService, UIService, GameContextService>();
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(classes));
  return classes;
}

Task<ServiceInitializationResponse> MarketService::AsyncInit() {
  BindService(_ads);
  BindService(_analytics);
  BindService(_iap);
  BindService(_inventory);
  BindService(_requirements);
  BindService(_scheduler);
  BindService(_templatedViews);
  BindService(_ui);
  BindService(_gameContext);
  _settings = IRemoteSettings::Get<MarketRemoteSettingsDto>().market;
  _semaphore = engine::New<engine::AsyncSemaphore>();
  // Needs the bound services, the settings and the semaphore from the lines above. It also takes
  // in the injectors that were registered before the start.
  RebuildOffers().Forget();
  _restoredProducts = _iap->Events()->RestoredProduct.Subscribe([this](const Ptr<IAPPurchaseData>& purchase) {
    // A payment restored at another time isn't lost here: it isn't marked as collected, and
    // OnContextChanged goes through the pending ones on the next page where rewards can be shown.
    if (_canShowRewards) CollectRecoveredOrRestoredIapPurchase(purchase);
  });
  _gameContext->RegisterToContextChange({this, &MarketService::OnContextChanged});
  co_return ServiceInitializationResponse::Success;
}

void MarketService::ResetService() {
  _restoredProducts = {};
  // A reset may come before AsyncInit has bound the service. The pair of object and method is the
  // one registered there.
  if (_gameContext) _gameContext->UnregisterFromContextChange({this, &MarketService::OnContextChanged});
  _canShowRewards = false;
  _offerInjectors.clear();
  _requirementChanges.clear();
  // The member is emptied before Dispose runs, so an injector registered from then on waits for
  // the next start. Rebuilds under way hold a pointer of their own.
  if (_semaphore) std::exchange(_semaphore, nullptr)->Dispose();
}

// --- offers ---

void MarketService::RegisterOfferInjector(const std::string& injectorId, OfferInjector injector) {
  // An id that is already there keeps its old injector, and the new one is dropped without a word.
  // The rebuild below runs in both cases.
  _offerInjectors.try_emplace(injectorId, std::move(injector));
  if (_semaphore) RebuildOffers().Forget();  // or the start does it
}

Task<> MarketService::RebuildOffers() {
  // A reset empties _semaphore and a new start makes another, so the turn must be taken from and
  // given back to the same object.
  const Ptr<engine::AsyncSemaphore> turns = _semaphore;
  co_await turns->WaitAsync();
  // Gives the turn back on every way out, also when an injector throws; otherwise later rebuilds
  // would wait for ever.
  const engine::Subscription turn([turns] { turns->Release(); });
  _requirementChanges.clear();

  MarketOffers offers;
  for (const MarketOfferDto& dto : _settings.offers) {
    if (Ptr<MarketOfferData> offer = BuildOffer(dto)) offers.push_back(std::move(offer));
  }
  const auto injectors = _offerInjectors;  // which may register others
  // When an injector registers another one, that starts a second rebuild, which waits for this
  // turn to end and then asks both.
  for (const auto& [id, injector] : injectors) std::ranges::copy(injector(), std::back_inserter(offers));
  _offers = std::move(offers);

  std::set<std::string_view> requirementIds;
  for (const Ptr<MarketOfferData>& offer : _offers) {
    const std::string& id = offer->DisplayRequirementId;
    // Three offers with the same requirement need one subscription, since a refresh goes through
    // all offers anyway. The set's views point into strings that _offers keeps alive.
    if (id.empty() || !requirementIds.insert(id).second) continue;
    _requirementChanges.push_back(
        _requirements->RegisterToValidityChange(id, [this](const auto&, const auto&) { RefreshVisibleOffers(); }));
  }
  RefreshVisibleOffers();
}

// None for what brings nothing or can't be paid.
Ptr<MarketOfferData> MarketService::BuildOffer(const MarketOfferDto& dto) const {
  // The id returned here stands for the requirement and the schedule together. It is the one that
  // RebuildOffers watches, not the id in the settings.
  auto [requirementId, validity] = _scheduler->AggregateWithSchedule(SCHEDULED_OBJECT_TYPE_OFFER, dto.id,
                                                                     dto.displayRequirementId, dto.ignoreSchedule);
  std::vector<MarketOfferContentDto> content;
  std::ranges::copy_if(_settings.offerContent, std::back_inserter(content), [&](const MarketOfferContentDto& line) {
    // Without the first test, an offer with an empty id would gather the lines whose offerId was
    // left out. As it is, it gets no content and is dropped below.
    return !dto.id.empty() && line.offerId == dto.id && IsGood(line);
  });
  std::vector<Ptr<MarketOfferPriceDto>> prices;
  std::ranges::copy_if(_settings.offerPrices, std::back_inserter(prices), [&](const Ptr<MarketOfferPriceDto>& price) {
    return price && price->offerId == dto.id && IsGood(*price);
  });
  if (content.empty() || prices.empty()) return nullptr;
  return engine::New<MarketOfferData>(dto, std::move(requirementId), std::move(validity), std::move(content),
                                      std::move(prices));
}

void MarketService::RefreshVisibleOffers() {
  MarketOffers visible;
  for (const Ptr<MarketOfferData>& offer : _offers) {
    // Asked anew for injected offers too, so the answer they came with is replaced at once. This
    // writes to the shared record, and whoever holds the offer sees the new answer.
    offer->RequirementValidity = _scheduler->GetRequirementValidity(
        SCHEDULED_OBJECT_TYPE_OFFER, offer->Id(), offer->DisplayRequirementId, offer->Dto.ignoreSchedule);
    if (offer->RequirementValidity.IsValid) visible.push_back(offer);
  }
  _visibleOffers = std::move(visible);

  SectionList sections;
  for (const MarketSectionDto& section : _settings.sections) {
    MarketSectionData::SubSectionList subSections;
    for (const MarketSubSectionDto& subSection : _settings.subSections) {
      if (section.id.empty() || subSection.sectionId != section.id) continue;
      MarketOffers offers;
      std::ranges::copy_if(_visibleOffers, std::back_inserter(offers), [&](const Ptr<MarketOfferData>& offer) {
        // An offer whose subSectionId matches nothing appears in no section, but it stays in
        // VisibleOffers and its popup can still be opened by id.
        return !subSection.id.empty() && offer->Dto.subSectionId == subSection.id;
      });
      if (!offers.empty()) subSections.push_back(engine::New<MarketSubSectionData>(subSection, std::move(offers)));
    }
    if (!subSections.empty()) sections.push_back(engine::New<MarketSectionData>(section, std::move(subSections)));
  }
  _sections = std::move(sections);
  // Comes last, so that listeners find both new lists in place. It is raised even when the lists
  // have the same content as before.
  OnOffersChanged.Raise();
}

void MarketService::ShowOfferPopup(std::string_view offerId, const AnalyticsContext& context,
                                   engine::Vector3 sourcePosition) {
  const auto offer = std::ranges::find(_visibleOffers, offerId, &MarketOfferData::Id);
  if (offer == _visibleOffers.end()) return ZelLog::Error("Couldn't find offer with id " + std::string(offerId));
  // The copy keeps the offer alive even if _visibleOffers is replaced during the call.
  ShowOfferPopup(Ptr(*offer), context, sourcePosition);
}

void MarketService::ShowOfferPopup(const Ptr<MarketOfferData>& offer, const AnalyticsContext& context,
                                   engine::Vector3 sourcePosition) {
  // This overload doesn't ask whether the offer is visible, so a caller that holds a hidden one
  // can open its popup.
  if (offer->Dto.viewPurchasePopupId.empty()) {
    return ZelLog::Error("Offer popup view is not valid for offer " + offer->Id());
  }
  if (const auto popup = FindOfferPopup(offer, context, sourcePosition)) _ui->EnqueuePopup(popup);
}

Ptr<MarketOfferPopupConfig> MarketService::FindOfferPopup(const Ptr<MarketOfferData>& offer,
                                                          const AnalyticsContext& context,
                                                          engine::Vector3 sourcePosition) const {
  const std::string& viewId = offer->Dto.viewPurchasePopupId;
  const auto view = _templatedViews->TryGetView<MarketOfferPurchasePopupViewDto>(viewId);
  if (view) return engine::New<MarketOfferPopupConfig>(view->prefabAddress, offer, context, sourcePosition);
  ZelLog::Error("Couldn't find offer popup view with id " + viewId);
  return nullptr;
}

// --- purchases ---

Ptr<MarketPurchaseData> MarketService::SendOfferImpression(Ptr<MarketOfferData> offer, Ptr<MarketOfferPriceDto> price,
                                                           const AnalyticsContext& context,
                                                           engine::Vector3 sourcePosition) {
  AnalyticsContext parameters = context;
  parameters.AddParameter("price_id", price->priceId);
  parameters.AddParameter("price_type", engine::EnumText(price->PaymentType()));
  // The offer's id goes in as the reward id, by which FindSoldPrice finds the offer again when the
  // payment is collected later. It has to be read before the next line moves the offer away.
  TransactionContext transaction(offer->Dto.Source(), offer->Id(), "", std::move(parameters), sourcePosition);
  const auto purchase = engine::New<MarketPurchaseData>(std::move(offer), std::move(price), std::move(transaction));
  // Read through the record, because price was moved into it and is empty by now.
  const MarketOfferPriceType type = purchase->PriceDto->PaymentType();
  if (type == MarketOfferPriceType::IAP) {
    // The payment is prepared when the offer is seen, with the context that also serves to collect
    // it. PayWithMoney prepares another when this one is missing or used up.
    purchase->IapPurchaseData = _iap->InitiatePurchase(purchase->PriceDto->iapProductId, purchase->Context);
  } else if (type == MarketOfferPriceType::REWARDED) {
    purchase->AdData = _ads->SendRewardedButtonImpression(purchase->Context);
  }
  SendOfferEvent("offer_impression", *purchase);
  return purchase;
}

void MarketService::SendOfferEvent(const char* name, const MarketPurchaseData& purchase) const {
  AnalyticsContext parameters;
  purchase.Context.AppendTrackingData(parameters);
  _analytics->SendEvent(name, parameters);
}

Task<PurchaseStatus> MarketService::TryMakePurchase(Ptr<MarketPurchaseData> purchase) {
  // A second call ends here without a click event and without touching the flag, which belongs to
  // the purchase that is running.
  if (_isPurchasing) co_return PurchaseStatus::GENERIC_FAILURE;
  _isPurchasing = true;
  const engine::Subscription end([this] { _isPurchasing = false; });
  try {
    SendOfferEvent("offer_click", *purchase);
    // Awaited inside the try block, so that what Pay throws is caught here. Handing the task on
    // would let the exception pass to the caller and clear the flag too early.
    co_return co_await Pay(purchase);
  } catch (const engine::CancelledError&) {  // a reset has ended the wait
  } catch (...) {
    ZelLog::Exception(std::current_exception());
  }
  co_return PurchaseStatus::GENERIC_FAILURE;
}

Task<PurchaseStatus> MarketService::Pay(Ptr<MarketPurchaseData> purchase) {
  // Asked before the type, so a price in currency that has a link takes nothing from the
  // inventory.
  if (purchase->PriceDto->IsWebPurchase()) co_return OpenWebPurchase(*purchase);
  switch (purchase->PriceDto->PaymentType()) {
    case MarketOfferPriceType::REWARDED:
      co_return co_await PayWithAd(purchase);
    case MarketOfferPriceType::IAP:
      co_return co_await PayWithMoney(purchase);
    case MarketOfferPriceType::CURRENCY:
      co_return PayWithCurrency(*purchase);
    case MarketOfferPriceType::FREE:
      Collect(*purchase);
  }
  co_return PurchaseStatus::SUCCESS;
}

// What is paid there arrives in some other way.
PurchaseStatus MarketService::OpenWebPurchase(const MarketPurchaseData& purchase) {
  AppChecker::OpenURL(purchase.PriceDto->webPurchaseLink);
  // A free price brings its goods as soon as the link has been opened. The other types hand out
  // nothing here.
  if (purchase.PriceDto->PaymentType() != MarketOfferPriceType::FREE) return PurchaseStatus::PENDING;
  Collect(purchase);
  return PurchaseStatus::SUCCESS;
}

Task<PurchaseStatus> MarketService::PayWithAd(Ptr<MarketPurchaseData> purchase) {
  const Ptr<AdDisplayData> ad = co_await _ads->ShowRewarded(purchase->AdData);
  // The ad must be the one from this purchase's impression and must say that the reward is due. No
  // ad or a different one counts as a failure.
  if (!ad || ad != purchase->AdData || !ad->ShouldGiveReward()) co_return PurchaseStatus::GENERIC_FAILURE;
  Collect(*purchase);
  co_return PurchaseStatus::SUCCESS;
}

Task<PurchaseStatus> MarketService::PayWithMoney(Ptr<MarketPurchaseData> purchase) {
  const std::string& productId = purchase->PriceDto->iapProductId;
  if (!_iap->IsProductAvailable(productId)) co_return PurchaseStatus::GENERIC_FAILURE;
  // A reference, so that a payment renewed below is kept in the record and the next attempt sees
  // its status.
  Ptr<IAPPurchaseData>& payment = purchase->IapPurchaseData;
  // The store may have come after the offer was seen, and one payment pays once.
  if (!payment || payment->status == IAPStatus::Collected) {
    payment = _iap->InitiatePurchase(productId, purchase->Context);
  }
  const Task<Ptr<IAPPurchaseData>> paying = _iap->PurchaseProduct(payment);
  // WhenAny gives the index of what ended first: 0 is the payment, 1 the delay. After the delay
  // the payment goes on in CollectLater, while the PENDING result lets TryMakePurchase accept
  // other purchases.
  if (co_await engine::WhenAny(paying, engine::Delay(kStorePatience)) != 0) {
    CollectLater(paying).Forget();
    co_return PurchaseStatus::PENDING;
  }
  payment = paying.Result();
  if (!payment->IsCompleted()) co_return PurchaseStatus::GENERIC_FAILURE;
  CollectPayment(payment, *purchase->OfferData, purchase->PriceDto->priceId, purchase->Context);
  co_return PurchaseStatus::SUCCESS;
}

Task<> MarketService::CollectLater(Task<Ptr<IAPPurchaseData>> paying) {
  co_await paying;
  // The result of the task isn't used: the payment is looked up among the pending ones. If rewards
  // can't be shown now, OnContextChanged does this later.
  if (_canShowRewards) ProcessPendingPurchases();
}

void MarketService::CollectPayment(const Ptr<IAPPurchaseData>& payment, const MarketOfferData& offer,
                                   const std::string& priceId, const TransactionContext& context) {
  // A store also calls a payment restored that is only late, and such a one still buys what can be spent.
  const IAPProduct* product = _iap->GetProductById(payment->productId);
  // A product that the store doesn't know counts as kept, so a restored payment for it only fills
  // up the inventory. A consumable marked as restored still brings its full quantity.
  const bool isKept = product == nullptr || product->Type() != ProductType::Consumable;
  const bool isRestored = isKept && payment->response && payment->response->isRestoredPurchase;
  const SavedTogether save;
  // Marking comes first and decides: when the same payment arrives by two ways, such as the
  // restore event and the pending list, only the one that gets true hands out goods. The save
  // around both keeps the mark and the goods together.
  if (_iap->MarkPurchaseAsCollected(payment)) CollectPurchase(offer, priceId, context, isRestored);
}

PurchaseStatus MarketService::PayWithCurrency(const MarketPurchaseData& purchase) {
  const ResourceItem& price = purchase.PriceDto->currency;
  // With a price of 100, a balance of 99 is refused and 100 is enough. A price of 0 passes with an
  // empty balance.
  if (_inventory->GetQuantity(price.resourceId) < price.quantity) return PurchaseStatus::NOT_ENOUGH_CURRENCY;
  const SavedTogether save;
  _inventory->AddQuantity(price.resourceId, -price.quantity, &purchase.Context);
  try {
    Collect(purchase);
  } catch (...) {
    // Gives the price back inside the same save, then lets TryMakePurchase log the exception and
    // report the failure.
    _inventory->AddQuantity(price.resourceId, price.quantity, &purchase.Context);
    throw;
  }
  return PurchaseStatus::SUCCESS;
}

void MarketService::Collect(const MarketPurchaseData& purchase) {
  CollectPurchase(*purchase.OfferData, purchase.PriceDto->priceId, purchase.Context, false);
}

void MarketService::CollectPurchase(const MarketOfferData& offer, const std::string& priceId,
                                    const TransactionContext& context, bool isRestorePurchase) {
  // First, since what comes can change the requirements.
  std::vector<ResourceItem> items;
  for (const MarketOfferContentDto& line : offer.Content) {
    // With the filter {"a", "b"}, price "a" brings the line and "c" doesn't. An empty priceId,
    // which FindSoldPrice gives when the offer no longer has the product, still brings the lines
    // without a filter.
    const bool isOfPrice = line.priceIdsFilter.empty() || std::ranges::count(line.priceIdsFilter, priceId) > 0;
    if (isOfPrice && _requirements->GetValidity(line.requirementId).IsValid) items.push_back(line.item);
  }
  {
    // PayWithCurrency and CollectPayment already hold such a save around this one; for free prices
    // and ads it is the only one.
    const SavedTogether save;
    for (const ResourceItem& item : items) {
      if (isRestorePurchase) {
        Restore(item);
      } else {
        _inventory->AddQuantity(item.resourceId, item.quantity, &context);
      }
    }
  }
  // The new goods, or a limit that has just been counted, may hide this offer or show another.
  RefreshVisibleOffers();
}

void MarketService::Restore(const ResourceItem& item) {
  const ResourceCategoryDto* category = _inventory->Settings().TryGetResourceCategory(item.resourceId);
  if (category != nullptr && category->isConsumable) return;
  // With an item of 5, a player who has 3 ends with 5, and one who has 7 keeps 7. Restoring again
  // therefore adds nothing. A resource without a category is treated as one that players keep.
  if (_inventory->GetQuantity(item.resourceId) < item.quantity) _inventory->SetQuantity(item.resourceId, item.quantity);
}

// --- money that was paid earlier ---

// What a product pays for; no offer when nobody can tell.
struct MarketService::SoldPrice {
  Ptr<MarketOfferData> offer;
  // Empty also when the offer was found by its id but none of its prices has the product.
  std::string priceId;
};

namespace {

const MarketOfferPriceDto* FindPrice(const MarketOfferData& offer, const std::string& productId) {
  // Prices that aren't paid in the store can have an empty product id, and an empty search would
  // match the first of them.
  if (productId.empty()) return nullptr;
  const auto price = std::ranges::find(offer.Prices, productId, [](const auto& price) { return price->iapProductId; });
  return price != offer.Prices.end() ? price->Get() : nullptr;
}

}  // namespace

MarketService::SoldPrice MarketService::FindSoldPrice(const std::string& productId,
                                                      const TransactionContext& context) const {
  const std::string& offerId = context.RewardId();
  if (offerId.empty() && productId.empty()) {
    ZelLog::Error("Missing product id or market offer dto to collect purchase");
    return {};
  }
  if (!offerId.empty()) {
    // Looks through hidden offers too, since an offer may have ended between the payment and this
    // moment.
    const auto offer = std::ranges::find(_offers, offerId, &MarketOfferData::Id);
    if (offer != _offers.end()) {
      const MarketOfferPriceDto* price = FindPrice(**offer, productId);
      return {*offer, price != nullptr ? price->priceId : ""};
    }
    ZelLog::Error("[CollectPurchase] No offer found for offerId: " + offerId);
  }
  if (productId.empty()) return {};
  std::vector<SoldPrice> found;
  for (const Ptr<MarketOfferData>& offer : _offers) {
    if (const auto* price = FindPrice(*offer, productId)) found.push_back({offer, price->priceId});
  }
  // Without a known offer id, the product alone decides only if a single offer sells it. If two
  // do, the goods could be the wrong ones, so the payment isn't collected.
  if (found.size() == 1) return found.front();
  ZelLog::Error(std::string("[CollectPurchase] ") + (found.empty() ? "No offer" : "Multiple offers") +
                " found for productId: " + productId);
  return {};
}

// What nobody sells any more stays pending: a later version of the shop may know it.
void MarketService::CollectRecoveredOrRestoredIapPurchase(const Ptr<IAPPurchaseData>& purchase) {
  if (!purchase->IsCompleted()) return;
  const SoldPrice sold = FindSoldPrice(purchase->productId, purchase->context);
  // Without an offer the payment isn't marked as collected, which is what keeps it for another
  // try.
  if (sold.offer) CollectPayment(purchase, *sold.offer, sold.priceId, purchase->context);
}

// Around the runs rewards can be shown. The first context of all is told before there is any screen.
void MarketService::OnContextChanged(EGameContext context) {
  using enum EGameContext;
  constexpr EGameContext kPages[] = {META, TRAIN_ROAD, SHOP, EQUIPMENT, MISSIONS};
  _canShowRewards = std::ranges::count(kPages, context) > 0;
  // Runs on each change to one of these pages, also from one to another. Payments that were
  // collected before bring nothing again, thanks to the mark in CollectPayment.
  if (_canShowRewards) ProcessPendingPurchases();
}

bool MarketService::HasPendingPurchasesToCollect() {
  return std::ranges::any_of(_iap->ProcessPendingPurchases(), [this](const Ptr<IAPPurchaseData>& purchase) {
    // The same tests as in CollectRecoveredOrRestoredIapPurchase, but nothing is collected. A
    // payment that no offer matches doesn't count, though FindSoldPrice logs it each time.
    return purchase->IsCompleted() && FindSoldPrice(purchase->productId, purchase->context).offer;
  });
}

void MarketService::ProcessPendingPurchases() {
  for (const Ptr<IAPPurchaseData>& purchase : _iap->ProcessPendingPurchases()) {
    CollectRecoveredOrRestoredIapPurchase(purchase);
  }
}

Task<bool> MarketService::RestorePurchases() {
  const RestoreResponse response = co_await _iap->RestorePurchases();
  // Unlike the restore event, this doesn't look at _canShowRewards, so goods come in whatever
  // context the call is made.
  for (const Ptr<IAPPurchaseData>& purchase : response.purchasesData) CollectRecoveredOrRestoredIapPurchase(purchase);
  // Where players can't ask, the store has brought everything by itself when it opened.
  co_return response.Success() || response.error == RestoreResponse::NotSupported.error;
}

bool MarketService::HasNonConsumableIap() const {
  return std::ranges::any_of(_offers, [this](const Ptr<MarketOfferData>& offer) {
    return std::ranges::any_of(offer->Prices, [this](const Ptr<MarketOfferPriceDto>& price) {
      if (price->PaymentType() != MarketOfferPriceType::IAP) return false;
      const IAPProduct* product = _iap->GetProductById(price->iapProductId);
      // Hidden offers count as well. A product that the store doesn't know counts as no, so the
      // answer can change once the store has its products.
      return product != nullptr && product->Type() == ProductType::NonConsumable;
    });
  });
}

}  // namespace vantor
