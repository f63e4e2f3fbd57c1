/*
 * Decides when the hint about picking up wagons appears, and plays it. One routine, _hints, waits
 * until the train is long enough and no wagon has been touched for a while, then shows a sign and
 * starts a second routine, _highlight, that lights the wagons in turn. Two counters and a time,
 * held as quantities by the inventory service, steer it: a touch or a shown hint raises its
 * counter, and a full counter ends the loop. Restart starts the loop over from its first wait.
 */
#include "meta/wagons/WagonSelectorHint.h"

#include <algorithm>
#include <chrono>

#include "core/objects/TransformHelper.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/picture/Material.h"
#include "engine/types/Describe.h"
#include "entities/look/EntityMaterialReplacer.h"
#include "entities/model/EntityService.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "loadout/items/LoadoutService.h"
#include "meta/wagons/WagonInputRaycaster.h"
#include "run/train/EntityPlayer.h"
#include "run/train/WagonSpawnerView.h"
#include "ui/images/ADualStateView.h"

namespace vantor {

using engine::Ref;

namespace {

constexpr const char* kLastSelectTimeKey = "WagonSelectorHint_LastSelectUnixMinutes";
constexpr const char* kSelectionCountKey = "WagonSelectorHint_SelectionCount";
constexpr const char* kHintsCountKey = "WagonSelectorHint_HintsCount";

// Whole minutes since the epoch, as the quantity is an int: that is some 29 million by now, where
// an int holds about 2,147 million.
int CurrentUnixMinutes() {
  const auto now = engine::App::Current().Clock().UtcNow().time_since_epoch();
  return static_cast<int>(std::chrono::duration_cast<std::chrono::minutes>(now).count());
}

// The extra tenth of a second carries a wait past the change of the minute, so that the whole
// minutes counted afterwards have surely reached the goal. 2 minutes give 120.1 seconds.
double SecondsOf(float minutes) { return static_cast<double>(minutes) * 60 + 0.1; }

}  // namespace

void WagonSelectorHint::Describe(engine::TypeBuilder& type) {
  type.Class<WagonSelectorHint>("Game.Meta.WagonsOrdering.WagonSelectorHint")
      .Base<Component>()
      .Requires<WagonInputRaycaster>()
      .Field("_hintTemplate", &WagonSelectorHint::_hintTemplate)
      .Option("Required")
      .Field("_highlightMaterial", &WagonSelectorHint::_highlightMaterial)
      .Field("_hintDurationSeconds", &WagonSelectorHint::_hintDurationSeconds)
      .Field("_highlightPauseBetweenWagons", &WagonSelectorHint::_highlightPauseBetweenWagons)
      .Field("_highlightPauseAfterWholeCycle", &WagonSelectorHint::_highlightPauseAfterWholeCycle)
      .Field("_minWagonsToStartHint", &WagonSelectorHint::_minWagonsToStartHint)
      .Field("_maxHintsToDisableHint", &WagonSelectorHint::_maxHintsToDisableHint)
      .Field("_maxSelectionToDisableHint", &WagonSelectorHint::_maxSelectionToDisableHint)
      .Field("_cooldownBeforeHintSeconds", &WagonSelectorHint::_cooldownBeforeHintSeconds)
      .Field("_cooldownBetweenHintsMinutes", &WagonSelectorHint::_cooldownBetweenHintsMinutes);
}

void WagonSelectorHint::OnWake() {
  Get<WagonInputRaycaster>()->WagonTouched.Add(this, &WagonSelectorHint::OnWagonTouched);
  _subscriptions.Subscribe(this, &WagonSelectorHint::OnImpactRecalculationRequested);
}

// One full counter is enough. A limit of 0 turns the hints off from the start, since a quantity of
// 0 reaches it already.
bool WagonSelectorHint::IsHintsDisabledForever() const {
  return _playerInventoryService->GetQuantity(kHintsCountKey) >= _maxHintsToDisableHint ||
         _playerInventoryService->GetQuantity(kSelectionCountKey) >= _maxSelectionToDisableHint;
}

void WagonSelectorHint::OnWagonTouched(const RaycastData&) {
  HideHint();
  // The count and the time are stored as one step. The loop in ShowHints isn't stopped by a touch;
  // it reads the new time on its next pass and waits anew.
  const SavedTogether save;
  _playerInventoryService->AddQuantity(kSelectionCountKey, 1);
  _playerInventoryService->SetQuantity(kLastSelectTimeKey, CurrentUnixMinutes());
}

bool WagonSelectorHint::TryGetPlayer() {
  // The lookup is repeated as long as the ref is empty, so ShowHints can ask every second until
  // there is a train.
  if (_player) return true;
  const EntityController* train = _entityService->TryGettingPlayerEntity();
  if (train != nullptr) _player = train->GetEntityComponent<EntityPlayer>();
  return static_cast<bool>(_player);
}

// --- when ---

void WagonSelectorHint::Restart() {
  // A stopped ShowHints never reaches its own HideHint, so the sign has to be turned off here or
  // it would stay on.
  HideHint();
  StopRoutine(_hints);
  if (!IsHintsDisabledForever()) _hints = StartRoutine(&WagonSelectorHint::ShowHints);
}

engine::Task<> WagonSelectorHint::ShowHints() {
  co_await engine::Seconds(_cooldownBeforeHintSeconds);
  while (true) {
    // The list includes the locomotive, hence "<=": with a minimum of 3 it takes four entries, the
    // locomotive and three wagons.
    if (!TryGetPlayer() || std::ssize(_player->WagonSpawnerView()->Wagons()) <= _minWagonsToStartHint) {
      co_await engine::Seconds(1);
      continue;
    }
    // A clock that was set back doesn't count.
    const int passed = std::max(CurrentUnixMinutes() - _playerInventoryService->GetQuantity(kLastSelectTimeKey), 0);
    // With a cooldown of 5 minutes and a touch 2 minutes ago, 3 are left and it sleeps 180.1
    // seconds. Then everything is checked again, because a touch during the sleep has moved the
    // time.
    if (const float left = _cooldownBetweenHintsMinutes - static_cast<float>(passed); left > 0) {
      co_await engine::Seconds(SecondsOf(left));
      continue;
    }
    // Needs _player, which TryGetPlayer has found on this same pass with no wait in between.
    ShowHint();
    co_await engine::Seconds(_hintDurationSeconds);
    HideHint();
    // ShowHint has already counted this hint, so with a limit of 3 the third one is still shown in
    // full before the routine ends.
    if (IsHintsDisabledForever()) co_return;
    // A hint doesn't change the time of the last touch. Without this wait the next pass would find
    // the cooldown over and show the sign again at once.
    co_await engine::Seconds(SecondsOf(_cooldownBetweenHintsMinutes));
  }
}

// --- what ---

void WagonSelectorHint::ShowHint() {
  _playerInventoryService->AddQuantity(kHintsCountKey, 1);
  TryCreateHint();
  _hint->TurnOn();
  StopRoutine(_highlight);
  _highlight = StartRoutine(&WagonSelectorHint::Highlight);
}

void WagonSelectorHint::HideHint() {
  StopRoutine(_highlight);
  // Touches and restarts come here before the first hint too, when there is no sign yet.
  if (_hint) _hint->TurnOff();
}

void WagonSelectorHint::TryCreateHint() {
  if (_hint) return;
  const Ref<engine::Transform>& place = _player->Model().Transforms().vfx;
  _hint = engine::SceneObject::Instantiate(*_hintTemplate, place.Get());
  ResetLocalTransform(_hint->Transform());
  _hint->TurnOff(true);
}

// The wagons' looks take the light away by themselves.
engine::Task<> WagonSelectorHint::Highlight() {
  const auto look = _player->Get<EntityMaterialReplacer>();
  // A copy, so that taking out the locomotive leaves the train's own list as it is. Wagons added
  // later aren't lit until the next hint.
  std::vector<Ref<WagonView>> wagons = _player->WagonSpawnerView()->Wagons();
  std::erase_if(wagons, [](const auto& wagon) { return wagon->IsLocomotive(); });
  if (!look || wagons.empty()) co_return;
  // The look and the wagon are tested on each round, as either may be gone after a pause. With
  // three wagons i goes 0, 1, 2, 0, and the pause for a whole cycle follows 2.
  for (size_t i = 0; look; i = (i + 1) % wagons.size()) {
    if (wagons[i]) {
      look->SetMaterial(_highlightMaterial, EntityMaterialLayer::SelectionHighlight, Ref(&wagons[i]->Owner()));
    }
    const bool isLast = i + 1 == wagons.size();
    co_await engine::Seconds(isLast ? _highlightPauseAfterWholeCycle : _highlightPauseBetweenWagons);
  }
}

}  // namespace vantor
