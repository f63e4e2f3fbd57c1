/*
 * Gathers what a run leaves behind and sends it with the events that need it. The setters keep the
 * latest progress, mana and in-game flag, while the handlers of upgrades, abilities and revives
 * fill fields that the end of the run reads. Order matters, therefore: mana set after
 * AnalyticsEndGameEvent is too late for that event's mana_left. AsyncInit may run again after
 * ResetService, and the task that counts played seconds must not be doubled by it.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "core/values/OrderedMap.h"
#include "framework/events/EventSubscriptions.h"
#include "progress/missions/AnalyticsMissionEvents.h"
#include "shop/ads/IAdContext.h"
#include "world/gameplay/IRunAnalytics.h"

namespace vantor {

class AnalyticsObject;
class AnalyticsService;
class CurrencyService;
class EquipmentItem;
class EquipmentService;
class EquipmentSlot;
class GamePerformanceTracker;
class PlayerInventoryService;
class StagesService;
class TrainRoadService;
// The handlers take these by reference, so a declaration is enough here, and a change in an
// event's fields doesn't rebuild those who include this header.
struct AnalyticsAbilityUsedEvent;
struct AnalyticsChoseUpgradeEvent;
struct AnalyticsDuplicateEquipmentRewardClaimedEvent;
struct AnalyticsElementEquippedEvent;
struct AnalyticsElementReceivedEvent;
struct AnalyticsElementUnlockedEvent;
struct AnalyticsElementUpgradedEvent;
struct AnalyticsEndGameEvent;
struct AnalyticsEquipmentOpenedEvent;
struct AnalyticsGranularProgressionEvent;
struct AnalyticsManaCapReachedEvent;
struct AnalyticsPerformanceContextChangeEvent;
struct AnalyticsReviveEvent;
struct AnalyticsShowUpgradesEvent;
struct AnalyticsStartGameEvent;
struct AnalyticsTournamentUpdateEvent;
struct ImpactRecalculationRequested;
struct InventoryTransactionData;
struct ItemChanged;
struct OnChapterChangedEvent;
struct RewardedButtonPressedAnalyticsEvent;

// Turns what happens in the game into events of analytics. Features tell it on the event bus, without knowing who hears
// it; this adds how the run and the player are.
class AnalyticsBridgeService : public engine::Shared,
                               public IService,
                               public IServiceWithDependencies,
                               public IAdContext,
                               public IMissionAnalytics,
                               public IRunAnalytics {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // What is told is cut to a tenth, not rounded: 45.67 goes out as 45.6 and 99.99 as 99.9, so a
  // run that is nearly over isn't told as 100.
  void SetCurrentStageProgress(float percent) override;
  // Sets the flag and nothing else: it neither tells a start or an end nor clears what the run has
  // gathered.
  void SetIsIngame(bool isIngame) override { _isIngame = isIngame; }
  void UpdateMana(int newAmount) override { _mana = newAmount; }
  // How far the run is; nothing at home.
  void AddContextForAd(AnalyticsContext& parameters) const override;

 private:
  void SetListeners();
  void OnStartGame(const AnalyticsStartGameEvent&);
  void OnEndGameEvent(const AnalyticsEndGameEvent& event);
  // Sends one event for each equipment slot, with the status of the run that ended; a slot without
  // gear is told as Empty, not left out.
  void SendInventoryUpdateEvent(const char* status) const;
  void OnPerformanceContextChange(const AnalyticsPerformanceContextChangeEvent& event);
  void OnRewardedButtonPressed(const RewardedButtonPressedAnalyticsEvent& event);
  void OnElementUpgraded(const AnalyticsElementUpgradedEvent& event);
  void GranularProgression(const AnalyticsGranularProgressionEvent&);
  void ContentCompleted(const OnChapterChangedEvent& event);
  // A flag and not a count, so a second revive in the same stage changes nothing.
  void OnRevive(const AnalyticsReviveEvent&) { _revived = true; }
  void OnUpgradeShown(const AnalyticsShowUpgradesEvent& event);
  void OnUpgradeChosen(const AnalyticsChoseUpgradeEvent& event);
  void OnItemUpgraded(const ItemChanged& event);
  void OnElementEquipped(const AnalyticsElementEquippedEvent& event);
  void OnElementUnlocked(const AnalyticsElementUnlockedEvent& event);
  void OnElementReceivedEvent(const AnalyticsElementReceivedEvent& event);
  void OnEquipmentOpened(const AnalyticsEquipmentOpenedEvent&);
  void OnAbilityUsed(const AnalyticsAbilityUsedEvent& event);
  void OnManaCapReached(const AnalyticsManaCapReachedEvent&);
  void OnDuplicateEquipmentRewardClaimed(const AnalyticsDuplicateEquipmentRewardClaimedEvent& event);
  void OnImpactRecalculationRequested(const ImpactRecalculationRequested&) { UpdatePowerLevels(); }
  void OnMissionStart(const AnalyticsMissionStartEvent& event);
  void OnMissionEnd(const AnalyticsMissionEndEvent& event);
  void SendMissionEvent(const char* name, const MissionConfigDTO& mission, int index) const;
  void TournamentUpdate(const AnalyticsTournamentUpdateEvent& event);
  void OnCurrentLevelChanged(const InventoryTransactionData&);

  void AddEventContext(AnalyticsObject& item);
  void UpdatePowerLevels();
  int GetTrainRoadLevel() const;
  // Joins the numbers alone, without the names: one use each of two abilities gives 1;1.
  std::string GetAbilityCounts() const;
  // One level for each slot, also for an empty one: two slots with gear and one without give
  // [1,1,1].
  std::string GetSlotLevels() const;
  // Train parts don't count here: a slot is offered although the player can't pay them, but not
  // while other material is short.
  std::vector<engine::Ref<EquipmentSlot>> GetAvailableSlotForUpgrades() const;
  // Adds to a quantity in the inventory, which is how the time outlasts a restart; counting ends
  // at 3600.
  engine::Task<> CountPlayedSeconds();

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<GamePerformanceTracker> _performanceTracker;
  engine::Ref<PlayerInventoryService> _playerInventoryService;
  engine::Ref<TrainRoadService> _trainRoadService;
  engine::Ref<StagesService> _stagesService;
  engine::Ref<EquipmentService> _equipmentService;
  engine::Ref<CurrencyService> _currencyService;
  DefaultEventSubscriptions _subscriptions;
  std::vector<engine::Subscription> _levelChanges;

  engine::Task<> _secondTimer;      // one for the whole program, whatever starts again
  float _currentStageProgress = 0;  // in percent, by tenths
  bool _isIngame = false;
  bool _revived = false;  // since the stage began
  int _mana = 0;
  // Of the run, in their order; what came twice stands there twice.
  std::vector<std::string> _upgradesOffered, _upgradesChosen;
  OrderedMap<std::string, int> _abilitiesCounts;
  std::string _totalPowerLevel, _powerLevelBreakdown;
};

}  // namespace vantor
