#pragma once

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"
#include "engine/base/Semaphore.h"
#include "shop/offers/MarketPurchaseData.h"
#include "ui/context/GameContextService.h"

namespace vantor {

class AdsService;
class AnalyticsService;
class IAPService;
class MarketOfferPopupConfig;
class PlayerInventoryService;
class RequirementsService;
class SchedulerService;
class TemplatedViewsService;
class UIService;

// The shop: what it offers now, and how that is bought.
//
//   _purchase = _market->SendOfferImpression(offer, price, {{"location", "station"}}, {});  // players see it
//   ...
//   if (co_await _market->TryMakePurchase(_purchase) == PurchaseStatus::SUCCESS) ...  // and have the goods
//
// Money whose goods the player hasn't got, since the game ended or the store was late, brings them as soon as he is
// back in the station.
class MarketService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr const char* SCHEDULED_OBJECT_TYPE_OFFER = "OFFER";
  using SectionList = std::vector<engine::Ptr<MarketSectionData>>;
  static void Describe(engine::TypeBuilder& type);

  // --- what there is: the lists are replaced, never changed ---

  const MarketModuleDto& Settings() const { return _settings; }
  const MarketOffers& Offers() const { return _offers; }  // hidden ones included
  const MarketOffers& VisibleOffers() const { return _visibleOffers; }
  const SectionList& Sections() const { return _sections; }  // of the visible offers
  engine::Event<void()> OnOffersChanged;
  void RefreshVisibleOffers();

  // Offers that code makes, complete with the answer of their requirement. The first injector of an id stays.
  using OfferInjector = std::function<MarketOffers()>;
  void RegisterOfferInjector(const std::string& injectorId, OfferInjector injector);

  // Queues the popup in which the offer is bought. By its id only a visible one is found.
  void ShowOfferPopup(std::string_view offerId, const AnalyticsContext& context, engine::Vector3 sourcePosition);
  void ShowOfferPopup(const engine::Ptr<MarketOfferData>& offer, const AnalyticsContext& context,
                      engine::Vector3 sourcePosition);
  // For those who show it themselves. None, after a word to the log, when its view isn't known.
  engine::Ptr<MarketOfferPopupConfig> FindOfferPopup(const engine::Ptr<MarketOfferData>& offer,
                                                     const AnalyticsContext& context,
                                                     engine::Vector3 sourcePosition) const;

  // --- purchases ---

  // Players see the offer at this price. What they do then refers to the record.
  engine::Ptr<MarketPurchaseData> SendOfferImpression(engine::Ptr<MarketOfferData> offer,
                                                      engine::Ptr<MarketOfferPriceDto> price,
                                                      const AnalyticsContext& context, engine::Vector3 sourcePosition);
  // One at a time: it is a failure while another one runs.
  engine::Task<PurchaseStatus> TryMakePurchase(engine::Ptr<MarketPurchaseData> purchase);
  bool IsPurchasing() const noexcept { return _isPurchasing; }
  // Hands out what belongs to the price. A restored purchase only fills up what players keep.
  void CollectPurchase(const MarketOfferData& offer, const std::string& priceId, const TransactionContext& context,
                       bool isRestorePurchase);

  // Money that was paid earlier.
  bool HasPendingPurchasesToCollect();
  void ProcessPendingPurchases();
  engine::Task<bool> RestorePurchases();  // false when the store can't be asked
  bool HasNonConsumableIap() const;

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  struct SoldPrice;
  engine::Task<> RebuildOffers();
  engine::Ptr<MarketOfferData> BuildOffer(const MarketOfferDto& dto) const;
  void SendOfferEvent(const char* name, const MarketPurchaseData& purchase) const;

  engine::Task<PurchaseStatus> Pay(engine::Ptr<MarketPurchaseData> purchase);
  engine::Task<PurchaseStatus> PayWithAd(engine::Ptr<MarketPurchaseData> purchase);
  engine::Task<PurchaseStatus> PayWithMoney(engine::Ptr<MarketPurchaseData> purchase);
  engine::Task<> CollectLater(engine::Task<engine::Ptr<IAPPurchaseData>> paying);
  PurchaseStatus PayWithCurrency(const MarketPurchaseData& purchase);
  PurchaseStatus OpenWebPurchase(const MarketPurchaseData& purchase);
  void Collect(const MarketPurchaseData& purchase);
  // Once for each payment.
  void CollectPayment(const engine::Ptr<IAPPurchaseData>& payment, const MarketOfferData& offer,
                      const std::string& priceId, const TransactionContext& context);
  void Restore(const ResourceItem& item);

  SoldPrice FindSoldPrice(const std::string& productId, const TransactionContext& context) const;
  void CollectRecoveredOrRestoredIapPurchase(const engine::Ptr<IAPPurchaseData>& purchase);
  void OnContextChanged(EGameContext context);

  engine::Ref<AdsService> _ads;
  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<IAPService> _iap;
  engine::Ref<PlayerInventoryService> _inventory;
  engine::Ref<RequirementsService> _requirements;
  engine::Ref<SchedulerService> _scheduler;
  engine::Ref<TemplatedViewsService> _templatedViews;
  engine::Ref<UIService> _ui;
  engine::Ref<GameContextService> _gameContext;

  MarketModuleDto _settings;
  MarketOffers _offers, _visibleOffers;
  SectionList _sections;
  OrderedMap<std::string, OfferInjector> _offerInjectors;
  engine::Ptr<engine::AsyncSemaphore> _semaphore;  // one rebuild at a time
  std::vector<engine::Subscription> _requirementChanges;
  engine::Subscription _restoredProducts;
  bool _isPurchasing = false;
  bool _canShowRewards = false;
};

}  // namespace vantor
