/*
 * Turns game events into analytics events and adds the player's state to them. AsyncInit binds the
 * services, starts the play-time counter and subscribes the handlers; ResetService drops the
 * subscriptions, so the next AsyncInit can make them anew. Lists of upgrades and ability counts
 * gather during a run, are reported by OnEndGameEvent and are emptied by the next OnStartGame.
 * Facts that must outlast a run, such as attempts, the furthest progression step and seconds
 * played, are kept as quantities in the player's inventory. AddEventContext is registered with the
 * analytics service and supplies the attempts and power levels.
 */
#include "analytics/game/AnalyticsBridgeService.h"

#include <algorithm>
#include <cmath>

#include "analytics/game/AnalyticsKeys.h"
#include "analytics/game/ConversionEventsService.h"
#include "analytics/performance/GamePerformanceTracker.h"
#include "configuration/game/EconomyConfigDTO.h"
#include "core/services/GetService.h"
#include "core/values/MathHelper.h"
#include "core/values/StringExtensions.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/items/LoadoutService.h"
#include "loadout/road/TrainRoadService.h"
#include "meta/equipment/EquipmentPageView.h"
#include "progress/chapters/StagesService.h"
#include "progress/missions/AnalyticsTournamentUpdateEvent.h"
#include "progress/rewards/CurrencyService.h"
#include "run/train/EntityEnergy.h"
#include "screens/endgame/ReviveGameSubPage.h"
#include "screens/hud/CastAbilityButton.h"
#include "screens/upgrade/UpgradeButton.h"
#include "screens/upgrade/UpgradeButtons.h"
#include "session/reports/ArcadeGameEventsService.h"
#include "ui/buttons/AnalyticsScreenEvents.h"
#include "world/gameplay/PlayerStateService.h"

namespace vantor {

namespace {

using Keys = AnalyticsKeys;
using Texts = std::vector<std::string>;

// Inclusive: a change to chapter index 10 sends nothing, while 11 counts as past the content.
constexpr int kLastContentChapter = 10;
// In seconds, compared with the stored play-time count.
constexpr int kFifteenMinutes = 900, kSixtyMinutes = 3600;

std::string Join(const Texts& texts) { return Joined(texts, ";"); }

// An empty list gives the placeholder as it stands, without brackets around it: "3" and "5" become
// [3,5], and nothing becomes Empty or [], depending on the caller.
std::string JoinAsArray(const Texts& texts, std::string_view placeholder) {
  return texts.empty() ? std::string(placeholder) : "[" + Joined(texts, ",") + "]";
}

std::string LevelText(int level) { return std::to_string(ToHumanReadable(level)); }

// Does nothing more than log when ConversionEventsService isn't available; the event is then
// dropped, not queued. The second log line appears only if it is passed on.
void SendConversionEvent(const std::string& name) {
  engine::LogInfo("Gotta send " + name + " event");
  const auto conversions = TryGetService<ConversionEventsService>();
  if (!conversions) return;
  engine::LogInfo("Send " + name + " event");
  conversions->TriggerCustomByName(name);
}

}  // namespace

// --- start and reset ---

void AnalyticsBridgeService::Describe(engine::TypeBuilder& type) {
  type.Class<AnalyticsBridgeService>("vantor.AnalyticsBridgeService").Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> AnalyticsBridgeService::GetDependencyClasses() const {
  // Each service that AsyncInit binds is listed here, so keep the two in step.
  // ConversionEventsService is used without being listed, which is why SendConversionEvent has to
  // cope with its absence.
  return ServiceTypes<AnalyticsService, ArcadeGameEventsService, GamePerformanceTracker, PlayerInventoryService,
                      TrainRoadService, EventDispatcherService, StagesService, EquipmentService, CurrencyService>();
}

engine::Task<ServiceInitializationResponse> AnalyticsBridgeService::AsyncInit() {
  // Binding comes first, because the timer, the listeners and the power levels below all use these
  // members.
  BindService(_analytics);
  BindService(_performanceTracker);
  BindService(_playerInventoryService);
  BindService(_trainRoadService);
  BindService(_stagesService);
  BindService(_equipmentService);
  BindService(_currencyService);
  // ResetService doesn't stop the timer, so after a restart it may still be running, and a second
  // one would count each second twice. A completed one is started anew, as the inventory may now
  // hold less than an hour.
  if (!_secondTimer || _secondTimer.IsCompleted()) {
    _secondTimer = CountPlayedSeconds();
    _secondTimer.Forget();
  }
  SetListeners();
  UpdatePowerLevels();
  co_return ServiceInitializationResponse::Success;
}

// What is known of the player still goes with every event.
void AnalyticsBridgeService::ResetService() {
  // Otherwise the handlers would be subscribed a second time by the next AsyncInit, and one game
  // event could go out twice.
  _subscriptions.Clear();
  _levelChanges.clear();
}

void AnalyticsBridgeService::SetListeners() {
  using Bridge = AnalyticsBridgeService;
  // The event type comes from the handler's parameter, so a handler is tied to its event by its
  // signature alone.
  _subscriptions.Subscribe(this, &Bridge::OnStartGame);
  _subscriptions.Subscribe(this, &Bridge::OnEndGameEvent);
  _subscriptions.Subscribe(this, &Bridge::OnPerformanceContextChange);
  _subscriptions.Subscribe(this, &Bridge::OnRewardedButtonPressed);
  _subscriptions.Subscribe(this, &Bridge::OnElementUpgraded);
  _subscriptions.Subscribe(this, &Bridge::GranularProgression);
  _subscriptions.Subscribe(this, &Bridge::ContentCompleted);
  _subscriptions.Subscribe(this, &Bridge::OnRevive);
  _subscriptions.Subscribe(this, &Bridge::OnUpgradeShown);
  _subscriptions.Subscribe(this, &Bridge::OnUpgradeChosen);
  _subscriptions.Subscribe(this, &Bridge::OnItemUpgraded);
  _subscriptions.Subscribe(this, &Bridge::OnElementEquipped);
  _subscriptions.Subscribe(this, &Bridge::OnElementUnlocked);
  _subscriptions.Subscribe(this, &Bridge::OnElementReceivedEvent);
  _subscriptions.Subscribe(this, &Bridge::OnEquipmentOpened);
  _subscriptions.Subscribe(this, &Bridge::OnAbilityUsed);
  _subscriptions.Subscribe(this, &Bridge::OnManaCapReached);
  _subscriptions.Subscribe(this, &Bridge::OnDuplicateEquipmentRewardClaimed);
  _subscriptions.Subscribe(this, &Bridge::OnImpactRecalculationRequested);
  _subscriptions.Subscribe(this, &Bridge::OnMissionStart);
  _subscriptions.Subscribe(this, &Bridge::OnMissionEnd);
  _subscriptions.Subscribe(this, &Bridge::TournamentUpdate);
  // Either key starts the attempts afresh; when both change together the reset just runs twice,
  // with the same result.
  for (const char* key : {ResourceKeys::currentChapter, ResourceKeys::currentStage}) {
    _levelChanges.push_back(_playerInventoryService->RegisterToItemChange(key, {this, &Bridge::OnCurrentLevelChanged}));
  }
  _analytics->AddEventContextSetter("AnalyticsBridgeService", {this, &Bridge::AddEventContext});
}

// --- what goes with every event ---

// A run counts from its second event on.
void AnalyticsBridgeService::AddEventContext(AnalyticsObject& item) {
  // The attempts are read anew for each event, while the power texts are those that
  // UpdatePowerLevels stored last.
  AddParameter(item.Parameters(), Keys::TimesPlayed, _playerInventoryService->GetQuantity(Keys::CurrentStageAttempts));
  AddParameter(item.Parameters(), Keys::TotalPowerLevel, _totalPowerLevel);
  AddParameter(item.Parameters(), Keys::PowerLevelBreakdown, _powerLevelBreakdown);
}

// Writes the power values as texts without decimals, the breakdown in the order train, escort,
// train road: 120.2, 40 and 15.7 become [120,40,16]. The texts are kept for AddEventContext, so
// they stay as they are until this is called again.
void AnalyticsBridgeService::UpdatePowerLevels() {
  const auto power = [](const EquipmentParameters& set) { return set.GetValue(EquipmentParameterType::Power); };
  const EquippedParametersGroup& group = _equipmentService->EquippedParametersGroup();
  _totalPowerLevel = engine::Format("{0:F0}", power(group.Total));
  _powerLevelBreakdown =
      engine::Format("[{0:F0},{1:F0},{2:F0}]", power(group.Train), power(group.Escort), power(group.TrainRoad));
}

void AnalyticsBridgeService::OnCurrentLevelChanged(const InventoryTransactionData&) {
  // The count belongs to one stage, so the first run of the new one brings it to 1.
  _playerInventoryService->SetQuantity(Keys::CurrentStageAttempts, 0);
  _revived = false;
}

// --- runs ---

void AnalyticsBridgeService::SetCurrentStageProgress(float percent) {
  // Rounds down to one decimal: 45.67 becomes 45.6, and 99.99 becomes 99.9 and doesn't pass for
  // 100.
  _currentStageProgress = std::floor(percent * 10) / 10;
}

void AnalyticsBridgeService::AddContextForAd(AnalyticsContext& parameters) const {
  // Outside a run the stored progress would be a leftover of an earlier one, so the key is left
  // out.
  if (_isIngame) parameters.AddParameter(Keys::PercentageProgression, _currentStageProgress);
}

int AnalyticsBridgeService::GetTrainRoadLevel() const { return _trainRoadService->GetCurrentUpgradeIndex(); }

void AnalyticsBridgeService::OnPerformanceContextChange(const AnalyticsPerformanceContextChangeEvent& event) {
  _performanceTracker->SetNewContext(event.contextName);
}

void AnalyticsBridgeService::OnStartGame(const AnalyticsStartGameEvent&) {
  // OnEndGameEvent reports these tallies, so anything left in them would be counted towards the
  // new run.
  _upgradesOffered.clear();
  _upgradesChosen.clear();
  _abilitiesCounts.clear();
  _mana = 0;
  const StageInfo stage = _stagesService->GetCurrentStage(EStageVisibility::Actual);
  // The train road has a single upgrade index, which goes out both as attack and as health level.
  _analytics->SendEvent(Keys::StartGame, {{Keys::AttackLevel, GetTrainRoadLevel()},
                                          {Keys::HealthLevel, GetTrainRoadLevel()},
                                          {Keys::ProgressionType, "level_based"},
                                          {Keys::ProgressionName, "level"},
                                          {Keys::LevelId, stage.totalIndex},
                                          {Keys::StageId, ToHumanReadable(stage.index)},
                                          {Keys::WorldId, stage.chapterIndex},
                                          {Keys::SlotLevel, GetSlotLevels()}});
  // Added after the event is sent: on the first try of a stage the start event goes with 0
  // attempts, and the later events of that run go with 1.
  _playerInventoryService->AddQuantity(Keys::CurrentStageAttempts, 1);
}

void AnalyticsBridgeService::OnEndGameEvent(const AnalyticsEndGameEvent& event) {
  const char* status = event.victory ? Keys::CompleteStatus : Keys::FailStatus;
  const StageInfo stage = _stagesService->GetCurrentStage(EStageVisibility::Actual);
  _analytics->SendEvent(Keys::EndGame, {{Keys::AttackLevel, GetTrainRoadLevel()},
                                        {Keys::HealthLevel, GetTrainRoadLevel()},
                                        {Keys::AbilitiesCounts, GetAbilityCounts()},
                                        {Keys::UpgradesChosen, Join(_upgradesChosen)},
                                        {Keys::Resurrection, _revived},
                                        {Keys::UpgradesOffered, Join(_upgradesOffered)},
                                        {Keys::LevelId, stage.totalIndex},
                                        {Keys::StageId, ToHumanReadable(stage.index)},
                                        {Keys::WorldId, stage.chapterIndex},
                                        {Keys::Status, status},
                                        {Keys::PercentageProgression, _currentStageProgress},
                                        {Keys::RaceTimer, event.gameplayTime},
                                        {Keys::ManaLeft, _mana},
                                        {Keys::SlotLevel, GetSlotLevels()}});
  // The inventory events carry the same status as the end event, so they can be split by won and
  // lost runs.
  SendInventoryUpdateEvent(status);
}

// One event for each category.
void AnalyticsBridgeService::SendInventoryUpdateEvent(const char* status) const {
  for (const EquipmentCategoryConfigDTO* category : _equipmentService->GetCategories()) {
    Texts worn, owned;
    for (const auto& slot : _equipmentService->GetSlotsByCategory(*category, false)) {
      // Empty slots are skipped. A category with nothing in its slots still gets its event, with
      // Empty for the worn items.
      if (slot->Item()) worn.push_back(slot->Item()->Kind().AnalyticsName());
    }
    for (const auto& item : _equipmentService->GetFilteredAndSortedItems(category, false)) {
      owned.push_back(item->Kind().AnalyticsName());
    }
    _analytics->SendEvent(Keys::InventoryUpdate, {{Keys::Source, Keys::SourceItems},
                                                  {Keys::Category, category->id},
                                                  {Keys::ItemSelected, JoinAsArray(worn, "Empty")},
                                                  {Keys::ItemAvailable, JoinAsArray(owned, "Empty")},
                                                  {Keys::Status, status}});
  }
}

// How often each chosen ability was used, in the order of the choices.
std::string AnalyticsBridgeService::GetAbilityCounts() const {
  Texts counts;
  for (const std::string& id : _upgradesChosen) {
    // Choices without a recorded use are skipped and not sent as 0: for choices a, b, c with a
    // used three times and c once, the text is 3;1. A choice made twice appears twice.
    const auto count = _abilitiesCounts.find(id);
    if (count != _abilitiesCounts.end()) counts.push_back(std::to_string(count->second));
  }
  return Join(counts);
}

// Each new furthest stage is told once.
void AnalyticsBridgeService::GranularProgression(const AnalyticsGranularProgressionEvent&) {
  // Steps grow by 100 for each stage: total index 7 gives 700. With 700 stored, stage 5 (500) or
  // stage 7 again sends nothing, and stage 8 sends 800.
  const int step = _stagesService->GetCurrentStage(EStageVisibility::Actual).totalIndex * 100;
  if (_playerInventoryService->GetQuantity(Keys::PreviousGranularProgression) >= step) return;
  _analytics->SendEvent(Keys::GranularProgression, {{Keys::StepId, step}});
  _playerInventoryService->SetQuantity(Keys::PreviousGranularProgression, step);
}

void AnalyticsBridgeService::ContentCompleted(const OnChapterChangedEvent& event) {
  if (event.chapterIndex <= kLastContentChapter || _playerInventoryService->GetQuantity(Keys::ContentEnded) != 0)
    return;
  _analytics->SendEvent(Keys::ContentCompleted);
  // This flag makes the event go out once for a player, however many further chapters follow.
  _playerInventoryService->SetQuantity(Keys::ContentEnded, 1);
}

void AnalyticsBridgeService::OnUpgradeShown(const AnalyticsShowUpgradesEvent& event) {
  // Appended for each showing, so an upgrade that is offered twice in a run is listed twice.
  _upgradesOffered.insert(_upgradesOffered.end(), event.upgrades.begin(), event.upgrades.end());
}

void AnalyticsBridgeService::OnUpgradeChosen(const AnalyticsChoseUpgradeEvent& event) {
  _upgradesChosen.insert(_upgradesChosen.end(), event.upgrades.begin(), event.upgrades.end());
}

void AnalyticsBridgeService::OnAbilityUsed(const AnalyticsAbilityUsedEvent& event) {
  ++_abilitiesCounts[event.abilityId];
  // The cost goes out negative, as something spent: a cost of 30 is sent as -30.
  _analytics->SendEvent(Keys::AbilityUsed, {{Keys::CostValue, -event.energyCost},
                                            {Keys::ResourceBalance, event.currentEnergy},
                                            {Keys::AbilitiesSelected, event.abilityId},
                                            {Keys::AbilitiesAvailable, Join(event.availableAbilitiyIds)},
                                            {Keys::PercentageProgression, _currentStageProgress}});
}

void AnalyticsBridgeService::OnManaCapReached(const AnalyticsManaCapReachedEvent&) {
  _analytics->SendEvent(Keys::ManaCapReached, {{Keys::PercentageProgression, _currentStageProgress}});
}

void AnalyticsBridgeService::OnRewardedButtonPressed(const RewardedButtonPressedAnalyticsEvent& event) {
  const StageInfo stage = _stagesService->GetCurrentStage(EStageVisibility::Actual);
  // Lists what the run has offered so far, not just the choice on the screen.
  AnalyticsContext parameters = {{Keys::UpgradesOffered, Join(_upgradesOffered)}, {Keys::LevelId, stage.totalIndex},
                                 {Keys::StageId, ToHumanReadable(stage.index)},   {Keys::WorldId, stage.chapterIndex},
                                 {Keys::PlacementName, event.placement},          {Keys::Source, event.source}};
  AddContextForAd(parameters);
  _analytics->SendEvent(Keys::RerollPressed, parameters);
}

// --- what players get, wear and raise ---

void AnalyticsBridgeService::OnElementUpgraded(const AnalyticsElementUpgradedEvent& event) {
  // OnItemUpgraded comes through here as well, so a field added or changed below shows up for
  // equipment, too. An empty category is sent as none, so that the field isn't blank.
  const StageInfo stage = _stagesService->GetCurrentStage(EStageVisibility::Actual);
  AnalyticsContext parameters = {{Keys::UpgradeType, "level_up"},
                                 {Keys::Category, event.category.empty() ? "none" : event.category},
                                 {Keys::Type, event.type},
                                 {Keys::Level, event.level},
                                 {Keys::ElementName, event.id},
                                 {Keys::Source, event.source},
                                 {Keys::LevelId, stage.totalIndex},
                                 {Keys::StageId, ToHumanReadable(stage.index)},
                                 {Keys::WorldId, stage.chapterIndex},
                                 {Keys::UpgradesChosen, event.upgradesChosen},
                                 {Keys::UpgradesOffered, Join(event.upgradesOffered)}};
  AddContextForAd(parameters);
  _analytics->SendEvent(Keys::ElementUpgraded, parameters);
}

void AnalyticsBridgeService::OnItemUpgraded(const ItemChanged& event) {
  const engine::Ref<EquipmentSlot>& slot = event.item.Slot();
  // An item outside any slot has no slot id or level to report, so only a warning is logged.
  if (!slot) return engine::LogWarning("ItemUpgraded: slot is null");
  // Calls the handler directly instead of raising the event, so other listeners don't hear of it.
  // The level is the slot's, and the upgrade lists are left at their defaults.
  OnElementUpgraded({.id = slot->Id(),
                     .type = event.item.Rarity().id,
                     .level = ToHumanReadable(slot->Level()),
                     .source = "equipment",
                     .category = event.item.Category().id});
}

void AnalyticsBridgeService::OnElementEquipped(const AnalyticsElementEquippedEvent& event) {
  const StageInfo stage = _stagesService->GetCurrentStage(EStageVisibility::Actual);
  _analytics->SendEvent(Keys::ElementEquipped, {{Keys::ElementName, event.item.Kind().AnalyticsName()},
                                                {Keys::Type, event.item.Rarity().id},
                                                {Keys::Level, ToHumanReadable(event.item.Level())},
                                                {Keys::StageId, ToHumanReadable(stage.index)},
                                                {Keys::WorldId, stage.chapterIndex},
                                                {Keys::Category, event.item.Category().id},
                                                {Keys::LevelId, stage.totalIndex}});
}

void AnalyticsBridgeService::OnElementUnlocked(const AnalyticsElementUnlockedEvent& event) {
  const StageInfo stage = _stagesService->GetCurrentStage(EStageVisibility::Actual);
  _analytics->SendEvent(Keys::ElementUnlocked, {{Keys::ElementName, event.id},
                                                {Keys::StageId, ToHumanReadable(stage.index)},
                                                {Keys::WorldId, stage.chapterIndex},
                                                {Keys::LevelId, stage.totalIndex}});
}

void AnalyticsBridgeService::OnElementReceivedEvent(const AnalyticsElementReceivedEvent& event) {
  const StageInfo stage = _stagesService->GetCurrentStage(EStageVisibility::Actual);
  _analytics->SendEvent(Keys::ElementReceived, {{Keys::ElementName, event.item.Kind().AnalyticsName()},
                                                {Keys::Type, event.item.Category().id},
                                                {Keys::Category, event.item.Category().id},
                                                {Keys::Level, ToHumanReadable(event.item.Level())},
                                                {Keys::LevelId, stage.totalIndex},
                                                {Keys::StageId, ToHumanReadable(stage.index)},
                                                {Keys::WorldId, stage.chapterIndex}});
}

void AnalyticsBridgeService::OnDuplicateEquipmentRewardClaimed(
    const AnalyticsDuplicateEquipmentRewardClaimedEvent& event) {
  _analytics->SendEvent(Keys::DuplicateReward, {{Keys::ElementName, event.analyticsItemName}});
}

void AnalyticsBridgeService::OnEquipmentOpened(const AnalyticsEquipmentOpenedEvent&) {
  // Both lists are filled in the same pass, so the entries at one position describe the same slot:
  // levels [3,5] with names [a,b] mean a at 3 and b at 5.
  Texts levels, ids;
  for (const auto& slot : GetAvailableSlotForUpgrades()) {
    levels.push_back(LevelText(slot->Level()));
    ids.push_back(slot->Id());
  }
  _analytics->SendEvent(Keys::UpgradeAvailable,
                        {{Keys::Level, JoinAsArray(levels, "[]")}, {Keys::ElementName, JoinAsArray(ids, "[]")}});
}

std::string AnalyticsBridgeService::GetSlotLevels() const {
  // A copy, so sorting doesn't disturb the service's own order.
  EquipmentService::Slots slots = _equipmentService->GetSlots();
  // The text holds no slot ids, so only the position tells which level belongs to which slot, and
  // the order must not vary. Slots of equal priority keep the order the service gave them.
  std::ranges::stable_sort(slots, {}, [](const auto& slot) { return slot->Config().priority; });
  Texts levels;
  // Empty slots are included, since the level belongs to the slot and not to an item.
  for (const auto& slot : slots) levels.push_back(LevelText(slot->Level()));
  return JoinAsArray(levels, "[]");
}

// Those whose next level lacks nothing, or nothing but train parts.
EquipmentService::Slots AnalyticsBridgeService::GetAvailableSlotForUpgrades() const {
  EquipmentService::Slots slots = _equipmentService->GetSlots();
  std::erase_if(slots, [&](const auto& slot) {
    // Checked before the price, as only a worn item below its top level has a next one to pay for.
    if (!slot->Item() || slot->Item()->MaxLevelReached()) return true;
    CurrencyPrice price = slot->Item()->UpgradePrice();
    // Changes only the local copy. With a price of 100 coins and 20 train parts, a player with 100
    // coins and no parts keeps the slot in the list, and one with 90 coins doesn't.
    price.Set(CurrencyKeys::trainParts, 0);
    return !_currencyService->IsEnough(price);
  });
  return slots;
}

// --- missions ---

void AnalyticsBridgeService::OnMissionStart(const AnalyticsMissionStartEvent& event) {
  SendMissionEvent(Keys::MissionStart, event.missionConfig, event.indexId);
}
void AnalyticsBridgeService::OnMissionEnd(const AnalyticsMissionEndEvent& event) {
  SendMissionEvent(Keys::MissionEnd, event.missionConfig, event.indexId);
}

// Start and end share this, so both events carry the same fields and can be matched by mission and
// index.
void AnalyticsBridgeService::SendMissionEvent(const char* name, const MissionConfigDTO& mission, int index) const {
  const StageInfo stage = _stagesService->GetCurrentStage(EStageVisibility::Actual);
  _analytics->SendEvent(name, {{Keys::MissionId, mission.id},
                               {Keys::IndexId, index},
                               {Keys::MissionType, mission.type},
                               {Keys::LevelId, stage.totalIndex},
                               {Keys::WorldId, stage.chapterIndex}});
}

void AnalyticsBridgeService::TournamentUpdate(const AnalyticsTournamentUpdateEvent& event) {
  _analytics->SendEvent(Keys::TournamentUpdate, {{Keys::TournamentId, event._tournamentId},
                                                 {Keys::StepName, event._stepName},
                                                 {Keys::Status, event._status},
                                                 {Keys::MissionStart, event._missionStart},
                                                 {Keys::MissionEnd, event._missionEnd},
                                                 {Keys::Duration, event._duration},
                                                 {Keys::MissionType, event._missionType},
                                                 {Keys::MissionName, event._missionName},
                                                 {Keys::MissionId, event._missionId},
                                                 {Keys::RewardsValues, event._rewardsValues},
                                                 {Keys::Description, event._description},
                                                 {Keys::MissionGoal, event._missionGoal}});
}

// --- played time ---

// Over all starts of the game, up to an hour. Each mark is passed once, whatever becomes of it. The inventory may be
// another player's after a restart of the services, so the count is nowhere else.
engine::Task<> AnalyticsBridgeService::CountPlayedSeconds() {
  // The loop ends at 3600. For a player already there it ends before the first wait, and the
  // completed task lets the next AsyncInit start a count for whoever plays then.
  while (_playerInventoryService->GetQuantity(Keys::AdjustEventTimer) < kSixtyMinutes) {
    co_await engine::RealSeconds(1);
    // Checked after the wait, because the services may have been reset meanwhile. Such a second
    // isn't counted.
    if (!TryGetService<PlayerInventoryService>()) continue;  // it is about to be read anew
    const int seconds = _playerInventoryService->GetQuantity(Keys::AdjustEventTimer) + 1;
    // Declared outside the if so that it lives until after SetQuantity: the mark's event and the
    // new count must fall into the same save.
    std::optional<SavedTogether> save;  // or a crash would lead to the mark again
    // The count grows by one, so each mark is met exactly: 899 leads to 900 and played_15min, 3599
    // to 3600 and played_60min.
    if (seconds == kFifteenMinutes || seconds == kSixtyMinutes) {
      save.emplace();
      SendConversionEvent(seconds == kFifteenMinutes ? "played_15min" : "played_60min");
    }
    _playerInventoryService->SetQuantity(Keys::AdjustEventTimer, seconds);
  }
}

}  // namespace vantor
