/*
 * Opens the pages of the station and keeps the buttons in step with them. Initialize and clicks
 * both go through TryOpenPage, which notes the page, blocks input and selects the button before
 * OpenPage shows the page, and puts the selection right if that fails. Apart from this, events
 * about the road, equipment, currency and shop requirements make the marks be worked out again
 * from the services.
 */
#include "meta/station/NavigationBarView.h"

#include <algorithm>

#include "engine/base/Waits.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/ResourceKeys.h"
#include "loadout/equipment/EquipmentEvents.h"
#include "loadout/equipment/EquipmentService.h"
#include "loadout/road/TrainRoadService.h"
#include "meta/station/MainPages.h"
#include "meta/station/NavigationBarButton.h"
#include "progress/chapters/StagesService.h"
#include "progress/rewards/CurrencyService.h"
#include "ui/components/InputBlockerService.h"
#include "ui/views/UIService.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {

using enum ENavigationBarPageType;

namespace {

// A change in any of these refreshes the shop's mark. The unlock requirement decides whether there
// is a mark at all, and the other two count as offers.
constexpr const char* kShopRequirements[] = {ResourceKeys::freePartsRequirement, ResourceKeys::unlockShopRequirement,
                                             ResourceKeys::mythicOfferRequirement};

}  // namespace

void NavigationBarView::Describe(engine::TypeBuilder& type) {
  type.Class<NavigationBarView>("Views.UI.Meta.NavigationBarView")
      .Base<Component>()
      .Field("_buttons", &NavigationBarView::_buttons);
}

engine::Ref<NavigationBarButton> NavigationBarView::GetButton(ENavigationBarPageType type) const {
  const auto button = std::ranges::find(_buttons, type, [](const auto& each) { return each->PageType(); });
  return button != _buttons.end() ? *button : engine::Ref<NavigationBarButton>();
}

void NavigationBarView::OnEnable() {
  for (const auto& button : _buttons) button->OnClick.Add(this, &NavigationBarView::Click);
  _subscriptions.Subscribe(this, &NavigationBarView::OnTrainRoadChanged);
  _subscriptions.Subscribe(this, &NavigationBarView::OnEquipmentChanged);
  _subscriptions.Subscribe(this, &NavigationBarView::OnCurrencyChanged);
  // Without a shop page nothing is registered, and the empty _shopChanges then makes
  // UpdateShopMark return early.
  if (NavigationPages::Current().Find(WIP_Shop) != nullptr) {
    for (const char* id : kShopRequirements) {
      _shopChanges.push_back(
          _requirementService->RegisterToValidityChange(id, {this, &NavigationBarView::OnShopRequirementChanged}));
    }
  }
  // Changes that came while the bar was disabled weren't heard, so the marks are worked out
  // afresh.
  UpdateMarks();
  UpdateShopMark();
}

void NavigationBarView::OnDisable() {
  for (const auto& button : _buttons) {
    // An empty reference is skipped, so that the rest of the clean-up still runs.
    if (button) button->OnClick.Remove(this, &NavigationBarView::Click);
  }
  _subscriptions.Clear();
  _shopChanges.clear();
}

// --- pages ---

// Who comes home with enough for the next step of the road sees it first.
engine::Task<> NavigationBarView::Initialize() {
  // Otherwise TryOpenPage would return at once when the page to begin with is the one opened last.
  _currentPage.reset();
  const bool isRoadFirst =
      CanGoOnAlongRoad() && _gameplayService->HasPlayedLevel() && _stagesService->IsFirstStageInChapter();
  // The false leaves the game context as it is, even when the road comes first.
  return TryOpenPage(isRoadFirst ? TrainRoad : Main, false);
}

void NavigationBarView::Select(ENavigationBarPageType type) {
  for (const auto& button : _buttons) {
    button->SetIsTabSelected(button->PageType() == type);
    if (button->IsTabSelected()) button->Transform().MoveLast();  // over its neighbours
  }
}

engine::Task<> NavigationBarView::TryOpenPage(ENavigationBarPageType type, bool changeContext) {
  // Main passes without an entry because OpenPage handles it by itself. Other types without one
  // end here, before anything has changed.
  if (_currentPage == type || (type != Main && NavigationPages::Current().Find(type) == nullptr)) co_return;
  // Set before the first wait, so a second call for the same page returns while this one is still
  // opening it.
  _currentPage = type;
  // Has to be read before Select moves the selection, because a failure goes back to it.
  const auto previous = std::ranges::find_if(_buttons, [](const auto& each) { return each->IsTabSelected(); });
  const ENavigationBarPageType previousType = previous != _buttons.end() ? (*previous)->PageType() : Main;
  // A local of the coroutine, so input stays blocked through the opening and through the fallback
  // to the home page.
  const TokenHold noInput(_inputBlockerService->Block());
  UpdateMarks();
  Select(type);
  const engine::Task<> opening = OpenPage(type, changeContext);
  // Holds a failure back until the selection is put right; the last line hands it to the caller.
  co_await engine::Settled(opening);
  if (IsDying()) co_return;  // the game begins anew
  // The page before is still there, or the home page comes in its place. Any button may be tried again.
  if (!opening.IsCompletedSuccessfully() && _currentPage == type) {
    // Not reached when another call has set a different page meanwhile, so its selection stays. If
    // the road fails while the home page still stands, for example, _currentPage is emptied and
    // the Main button is selected again.
    _currentPage.reset();
    if (_uiService->GetCurrentPage()) {
      Select(previousType);
    } else if (type != Main) {
      // Goes one level deep at most, since Main doesn't take this branch. A failure of the home
      // page is settled here, so the caller gets that of the page first asked for.
      co_await engine::Settled(TryOpenPage(Main, changeContext));
    }
  }
  co_await opening;
}

engine::Task<> NavigationBarView::OpenPage(ENavigationBarPageType type, bool changeContext) {
  EGameContext context = EGameContext::META;
  if (type == Main) {
    co_await MainPageHelper::SetSuitablePageAsync(_uiService.Cache(), _stagesService.Cache());
  } else {
    // Find can't give null here: TryOpenPage has turned away types without an entry, and
    // NavigationPages has no way to remove one.
    const NavigationPages::Page& page = *NavigationPages::Current().Find(type);
    context = page.context;
    co_await _uiService->SetPageAsync(page.config);
  }
  // Comes after the page is shown, so an opening that throws leaves the context unchanged.
  if (changeContext) _gameContextService->SetContext(context);
}

// --- marks ---

bool NavigationBarView::CanGoOnAlongRoad() const {
  // The page is looked up first, so without a road the service isn't asked.
  return NavigationPages::Current().Find(TrainRoad) != nullptr && _trainRoadService->CanAffordCurrentUpgrade();
}

void NavigationBarView::UpdateMarks() {
  if (const auto road = GetButton(TrainRoad)) road->SetHasAttention(CanGoOnAlongRoad());
  if (const auto workshop = GetButton(Equipment)) {
    workshop->SetHasAttention(_equipmentService->CanAffordEquipmentUpgrades());
    workshop->SetHasNew(_equipmentService->HasNewEquipment());
  }
}

void NavigationBarView::OnCurrencyChanged(const CurrencyChanged&) {
  UpdateMarks();
  UpdateShopMark();
}

// Keys of chests, the day's free offer, and a mythic thing that he lacks and has saved for.
void NavigationBarView::UpdateShopMark() {
  const auto button = GetButton(WIP_Shop);
  if (!button || _shopChanges.empty()) return;
  if (!_requirementService->GetValidity(ResourceKeys::unlockShopRequirement).IsValid) {
    return button->SetHasAttention(false);
  }
  // A valid offer counts 1 and every key counts 1. The free parts, no mythic offer, 2 common keys
  // and 1 rare key make 1 + 0 + 2 + 1 = 4.
  int amount = 0;
  for (const char* offer : {ResourceKeys::freePartsRequirement, ResourceKeys::mythicOfferRequirement}) {
    amount += _requirementService->GetValidity(offer).IsValid ? 1 : 0;
  }
  for (const CurrencyKey* key : {&CurrencyKeys::keyChestCommon, &CurrencyKeys::keyChestUncommon,
                                 &CurrencyKeys::keyChestRare, &CurrencyKeys::keyChestEpic}) {
    amount += _currencyService->Get(*key);
  }
  button->SetHasAttention(amount > 0);
  button->SetAmount(amount);
}

}  // namespace vantor
