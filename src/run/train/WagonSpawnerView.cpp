/*
 * Brings the wagons of a train in line with the loadout. A change is gathered into a mask, and one
 * running update works it off: it keeps the wagons that still fit, loads and instantiates the
 * missing ones, then sorts, places and couples the whole train and gives the locomotive its
 * weapon. The steps share the wagon list, which has the locomotive in front once it is sorted.
 * Loading spans frames, so after each wait the code checks whether this component or a wagon has
 * gone.
 */
#include "run/train/WagonSpawnerView.h"

#include <algorithm>

#include "assets/address/AddressableAssetsUtility.h"
#include "engine/collision/Collider.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "loadout/items/LoadoutService.h"

namespace vantor {

using engine::Ref;

void WagonSpawnerView::Describe(engine::TypeBuilder& type) {
  type.Class<WagonSpawnerView>()
      .Base<Component>()
      .Field("distanceBetweenWagons", &WagonSpawnerView::distanceBetweenWagons)
      .Field("_trainEntityView", &WagonSpawnerView::_trainEntityView)
      .Option("Required")
      .Field("_couplingFeedback", &WagonSpawnerView::_couplingFeedback)
      .Field("_middle", &WagonSpawnerView::_middle);
}

void WagonSpawnerView::OnWake() { _loadoutService->OnLoadoutChanged.Add(this, &WagonSpawnerView::OnLoadoutChanged); }

int WagonSpawnerView::NotLocomotiveCount() const {
  return static_cast<int>(std::ranges::count_if(_wagons, [](const auto& wagon) { return !wagon->IsLocomotive(); }));
}

// Changes that come while wagons are loading are made together afterwards.
void WagonSpawnerView::OnLoadoutChanged(ELoadoutMask mask) {
  _deferredRequest |= mask;
  // A running update finds the new bits in its own loop; a second one beside it would change the
  // same wagon list while the first is waiting.
  if (!_inInitialization) Update().Forget();
}

engine::Task<> WagonSpawnerView::Update() {
  _inInitialization = true;
  // Held until the coroutine ends, so the early return clears the flag too. If it stayed set,
  // later changes would be gathered but never worked off.
  const engine::Subscription end([this] { _inInitialization = false; });
  while (_deferredRequest != ELoadoutMask::NONE) {
    // Emptied before the work, not after it: a WEAPON change that comes while wagons load stays in
    // the member and gets a round of its own.
    const ELoadoutMask mask = std::exchange(_deferredRequest, ELoadoutMask::NONE);
    if (Has(mask, ELoadoutMask::WAGON)) co_await RespawnWagons();
    if (IsDying()) co_return;
    // A WAGON change counts as well, since the locomotive may be another one now and has to be
    // given the weapon.
    if (Has(mask, ELoadoutMask::WAGON | ELoadoutMask::WEAPON)) UpdateLocomotiveWeapon();
  }
}

// Moves the wagons that are still wanted into a fresh list, in loadout order, and destroys the
// rest except for a locomotive.
std::vector<const WagonConfigDTO*> WagonSpawnerView::KeepWagons() {
  std::vector<Ref<WagonView>> present = std::exchange(_wagons, {});
  std::vector<const WagonConfigDTO*> missing;
  for (const WagonConfigDTO* config : _loadoutService->GetWagons(true)) {
    const auto same =
        std::ranges::find_if(present, [&](const auto& wagon) { return wagon && wagon->WagonId() == config->id; });
    if (same != present.end()) {
      // The emptied slot can't match again, so two configs with the same id claim two wagons. What
      // is left in the old list afterwards is surplus.
      _wagons.push_back(std::exchange(*same, nullptr));
    } else if (!config->id.empty()) {
      missing.push_back(config);
    }
  }
  for (const Ref<WagonView>& wagon : present) {
    if (!wagon) continue;
    if (wagon->IsLocomotive()) {
      _wagons.insert(_wagons.begin(), wagon);  // until another one has come
    } else {
      Destroy(Ref(&wagon->Owner()));
    }
  }
  for (const Ref<WagonView>& wagon : _wagons) {
    if (wagon->EntityWagonView()->UpdateMesh()) wagon->Celebrate();
  }
  return missing;
}

engine::Task<> WagonSpawnerView::RespawnWagons() {
  const std::vector<const WagonConfigDTO*> missing = KeepWagons();
  // Asked after KeepWagons: true only if nothing was kept. Wagons of a new train simply stand
  // there, without rolling in or celebrating.
  const bool isNewTrain = _wagons.empty();
  std::vector<engine::Task<Ref<WagonView>>> loads;
  for (const WagonConfigDTO* config : missing) loads.push_back(LoadWagon(config));
  const std::vector<Ref<WagonView>> prefabs = co_await engine::WhenAll(std::move(loads));
  if (IsDying()) co_return;

  for (size_t i = 0; i < missing.size(); ++i) {
    // The results are in the order of the missing configs, so one index serves both. A wagon that
    // couldn't be loaded is left out, and an old locomotive then stays.
    if (!prefabs[i]) continue;
    const auto wagon = engine::SceneObject::Instantiate(*prefabs[i], &Transform());
    // This is the id of the wanted config even if LoadWagon fell back to another locomotive, so
    // the next KeepWagons finds the wagon and doesn't load again.
    wagon->Init(missing[i]->id);
    // Must come before the push below, because it destroys every locomotive in the list.
    if (wagon->IsLocomotive()) RemoveLocomotive();
    _wagons.push_back(wagon);
    if (isNewTrain) continue;
    if (wagon->IsLocomotive()) {
      wagon->Celebrate();
    } else {
      StartRoutine(&WagonSpawnerView::RollIn, wagon).Forget();
    }
  }
  std::erase_if(_wagons, [](const Ref<WagonView>& wagon) { return !wagon; });  // gone meanwhile
  ResortWagons();
  // The sort has put a locomotive first if there is one, so looking at the first wagon is enough.
  _locomotive = !_wagons.empty() && _wagons[0]->IsLocomotive() ? _wagons[0] : nullptr;
  _trainEntityView->ChangeCollider(_locomotive ? _locomotive->Collider() : nullptr);
  if (_locomotive) LocomotiveChanged.Raise();
}

void WagonSpawnerView::RemoveLocomotive() {
  std::erase_if(_wagons, [](const Ref<WagonView>& wagon) {
    if (!wagon || !wagon->IsLocomotive()) return false;
    Destroy(Ref(&wagon->Owner()));
    return true;
  });
}

engine::Task<> WagonSpawnerView::RollIn(Ref<WagonView> wagon) {
  constexpr float kWay = 8;  // in metres
  constexpr double kSeconds = 0.5;
  const double start = SimulationService::Now();
  for (double seconds = 0; seconds < kSeconds; seconds = SimulationService::Now() - start) {
    if (!wagon) co_return;
    // The lag shrinks evenly: 8 at the start, 4 after 0.25 seconds, 0 at the end. AlignWagons sets
    // the linear offset instead, so it can place the wagon meanwhile.
    wagon->RailwayFollower()->SetLag(kWay * static_cast<float>(1 - seconds / kSeconds));
    co_await engine::NextFrame();
  }
  if (!wagon) co_return;
  wagon->RailwayFollower()->SetLag(0);
  if (_couplingFeedback) _couplingFeedback->Play();
  wagon->Celebrate();
  // The nod runs from the last wagon to the first; with four wagons the front one follows 0.18
  // seconds after the rear one. The list can shrink during the waits, so the index is checked
  // again each time.
  for (size_t i = _wagons.size(); i-- > 0; co_await engine::Seconds(0.06)) {
    if (i < _wagons.size() && _wagons[i]) _wagons[i]->Nod();
  }
}

// None, after a word to the log, when it can't be had. The others go without it, but the player's own locomotive pulls
// where that of his gear is missing.
engine::Task<Ref<WagonView>> WagonSpawnerView::LoadWagon(const WagonConfigDTO* config) {
  const auto load = [this](const WagonConfigDTO* each) {
    return AddressableAssetsUtility::LoadPrefabAsync<WagonView>(each->wagonId, &Owner());
  };
  const Ref<WagonView> prefab = co_await load(config);
  if (prefab || IsDying() || !config->IsLocomotive()) co_return prefab;
  for (const WagonConfigDTO* own : _loadoutService->GetWagons(false)) {
    // The entry that has just failed isn't tried again, and there is only one substitute: if that
    // fails too, the answer is none.
    if (own->IsLocomotive() && own != config) co_return co_await load(own);
  }
  co_return {};
}

void WagonSpawnerView::ResortWagons() {
  SortWagons();
  AlignWagons();
}

void WagonSpawnerView::SortWagons() {
  std::ranges::stable_sort(_wagons, {}, [this](const Ref<WagonView>& wagon) {
    // False sorts before true, so the locomotive leads whatever its own order is; the others go by
    // the player's order.
    return std::pair(!wagon->IsLocomotive(), _loadoutService->GetOrder(wagon->WagonId()));
  });
  // Moving each to the end in turn leaves the siblings in the order of the list.
  for (const Ref<WagonView>& wagon : _wagons) wagon->Transform().MoveLast();
}

void WagonSpawnerView::AlignWagons() {
  float offset = 0;
  for (const Ref<WagonView>& wagon : _wagons) {
    wagon->Transform().SetLocalPosition(engine::kZero);
    wagon->RailwayFollower()->SetLinearOffset(offset);
    // Each offset is that of a wagon's front end. With lengths 6 and 4 and a gap of 1, the wagons
    // get 0 and -7, the train length is 12 and the middle lies at -6.
    offset -= wagon->Collider()->Size().z + distanceBetweenWagons;
  }
  _trainLength = -offset;
  if (_middle) _middle->SetLocalPosition({0, _middle->LocalPosition().y, -_trainLength / 2});
  SetCouplings();
}

void WagonSpawnerView::SetCouplings() {
  for (size_t i = 0; i < _wagons.size(); ++i) {
    const Ref<WagonCouplingGroupView>&front = _wagons[i]->FrontCoupling(), &back = _wagons[i]->BackCoupling();
    // Of three wagons, the last two show their front coupling and the first two their back one;
    // the outer ends have no neighbour.
    if (front) front->Owner().SetActive(i > 0);
    if (back) back->Owner().SetActive(i + 1 < _wagons.size());
    if (i > 0 && front && _wagons[i - 1]->BackCoupling()) {
      WagonCouplingGroupView::Couple(*_wagons[i - 1]->BackCoupling(), *front);
    }
  }
}

// That of the gear, which takes the place of its own one.
void WagonSpawnerView::UpdateLocomotiveWeapon() {
  if (!_locomotive) return;
  const std::vector<const WeaponConfigDTO*> weapons = _loadoutService->GetWeapons(true);
  _locomotive->EntityWagonView()->SetCustomWeapon(weapons.empty() ? nullptr : weapons[0]);
}

}  // namespace vantor
