/*
 * Lets the player reorder the train's wagons by dragging one along the rails. A touch records
 * every wagon's offset from the train in _wagonStates and opens a Drag; move reports only update
 * that Drag, and OnFrame does the work. There all wagons glide towards their target offsets, the
 * dragged one follows the finger, and once it passes another the new order is stored in the
 * loadout and the homes are dealt out anew. After the release the states live on until every wagon
 * is home.
 */
#include "meta/wagons/WagonSelector.h"

#include <algorithm>
#include <cmath>

#include "engine/base/App.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "entities/look/EntityMaterialReplacer.h"
#include "entities/model/EntityService.h"
#include "entities/movement/EntityRailsMovement.h"
#include "framework/storage/SavedTogether.h"
#include "loadout/items/LoadoutService.h"
#include "meta/wagons/WagonInputRaycaster.h"
#include "run/train/EntityPlayer.h"
#include "run/train/TrainBrake.h"
#include "run/train/WagonSpawnerView.h"
#include "world/cameras/CamerasManager.h"

namespace vantor {

using engine::Ref;

// All of it is there, or nothing.
struct WagonSelector::Train {
  EntityController* entity = nullptr;
  Ref<EntityRailsMovement> rails;
  Ref<WagonSpawnerView> wagons;
  // The entity isn't asked for, since FindTrain sets it whenever it sets the others.
  explicit operator bool() const { return rails && wagons; }
};

// Lives from the touch to EndOrdering, and the brake and the camera's rest with it.
struct WagonSelector::Drag {
  Ref<WagonView> wagon;
  RaycastData moved;        // the last report
  float touchedOffset = 0;  // where along the wagon the finger holds it
  TrainBrake brake;
  TokenHold cameraRests;
};

namespace {

// Reduces a place in the world to a position along the rails, so that finger, wagon and train can
// be compared as single numbers.
float NearestLinearPosition(engine::Vector3 position) {
  return RailwaySearcher(RailwaysController::Current()).SearchNearestPoint(position).reference.EvaluateLinearPosition();
}

void Play(const Ref<engine::FeedbackPlayer>& feedback) {
  if (feedback) feedback->Play();
}

}  // namespace

WagonSelector::WagonSelector() = default;
// Drag is complete only in this source file, and the unique_ptr that holds it needs the complete
// type to delete it.
WagonSelector::~WagonSelector() = default;

void WagonSelector::Describe(engine::TypeBuilder& type) {
  type.Class<WagonSelector>("Game.Meta.WagonsOrdering.WagonSelector")
      .Base<Component>()
      .Requires<WagonInputRaycaster>()
      .Field("_selectionMaterial", &WagonSelector::_selectionMaterial)
      .Field("_movementSmoothTime", &WagonSelector::_movementSmoothTime)
      .Field("_distanceToSnapping", &WagonSelector::_distanceToSnapping)
      .Field("_distanceToMoveWithSmoothing", &WagonSelector::_distanceToMoveWithSmoothing)
      .Field("_additionalSpaceBehindWagons", &WagonSelector::_additionalSpaceBehindWagons)
      .Field("_backLimit", &WagonSelector::_backLimit)
      .Field("_frontLimit", &WagonSelector::_frontLimit)
      .Field("_startFeedback", &WagonSelector::_startFeedback)
      .Field("_changeFeedback", &WagonSelector::_changeFeedback)
      .Field("_endFeedback", &WagonSelector::_endFeedback);
}

void WagonSelector::OnWake() {
  _wagonInputRaycaster = Get<WagonInputRaycaster>();
  _wagonInputRaycaster->WagonTouched.Add(this, &WagonSelector::OnWagonTouched);
  _wagonInputRaycaster->WagonMoved.Add(this, &WagonSelector::OnWagonMoved);
  _wagonInputRaycaster->WagonReleased.Add(this, &WagonSelector::OnWagonReleased);
}

WagonSelector::Train WagonSelector::FindTrain() const {
  EntityController* entity = _entityService->TryGettingPlayerEntity();
  const auto player = entity != nullptr ? entity->GetEntityComponent<EntityPlayer>() : Ref<EntityPlayer>();
  if (!player) return {};
  return {entity, entity->GetEntityComponent<EntityRailsMovement>(), player->WagonSpawnerView()};
}

// --- the beginning and the end of a drag ---

void WagonSelector::OnWagonTouched(const RaycastData& data) {
  const Train train = FindTrain();
  // The locomotive can't be dragged, and fewer than two other wagons have no order to change.
  if (!train || data.wagonView->IsLocomotive() || train.wagons->NotLocomotiveCount() < 2) return;
  // The homes must be recorded before LimitTrainPosition shifts the offsets, or the shifted ones
  // would become the homes.
  SaveWagonStates(train);
  LimitTrainPosition(train);
  const auto cameras = _managers->TryGet<CamerasManager>();
  _drag =
      std::make_unique<Drag>(Drag{.wagon = data.wagonView,
                                  .moved = data,
                                  .touchedOffset = NearestLinearPosition(data.hit.groundPosition) -
                                                   data.wagonView->RailwayFollower()->LinearPosition(),
                                  .brake = TrainBrake(*train.entity),
                                  .cameraRests = TokenHold(cameras ? cameras->PauseCamera() : engine::Ptr<IToken>())});
  Mark(data.wagonView, true);
  DisableCouplings();
  Play(_startFeedback);
}

void WagonSelector::OnWagonMoved(const RaycastData& data) {
  if (_drag) _drag->moved = data;
}

void WagonSelector::EndOrdering() {
  // The drag leaves the member first but lives until the end of this method, so brake and camera
  // hold outlast the steps below.
  const std::unique_ptr<Drag> drag = std::exchange(_drag, nullptr);
  if (!drag) return;
  // The wagons aren't moved here. They get their homes as targets, and OnFrame lets them glide
  // there.
  for (WagonState& state : _wagonStates) state.targetLinearOffset = state.initialLinearOffset;
  if (drag->wagon) Mark(drag->wagon, false);
  if (const Train train = FindTrain()) train.wagons->SetCouplings();
  Play(_endFeedback);
}

// Those that still glide home from the drag before belong where they did.
void WagonSelector::SaveWagonStates(const Train& train) {
  for (const Ref<WagonView>& wagon : train.wagons->Wagons()) {
    // A wagon still at -14 on its way to -12 would otherwise get -14 as its new home.
    if (std::ranges::find(_wagonStates, wagon, &WagonState::wagonView) != _wagonStates.end()) continue;
    const float offset = wagon->RailwayFollower()->LinearOffset();
    _wagonStates.push_back({wagon, offset, offset});
  }
  // From the lowest offset to the highest, which is the order that TryUpdateOrdering compares
  // against.
  std::ranges::sort(_wagonStates, {}, &WagonState::initialLinearOffset);
}

// The train makes room behind itself, and its wagons glide after it.
void WagonSelector::LimitTrainPosition(const Train& train) {
  if (train.rails->MinLinearPosition() >= _additionalSpaceBehindWagons) return;
  const float before = train.rails->LinearPosition();
  train.rails->SetLinearPosition(before + _additionalSpaceBehindWagons - train.rails->MinLinearPosition());
  // The way is measured, not assumed. If 10 is wanted behind and the minimum is 3, the train moves
  // from 20 to 27, and a wagon at -12 is set to -19, which keeps its place on the rails. Its
  // target is still -12, so it glides after the train.
  const float way = train.rails->LinearPosition() - before;
  for (const WagonState& state : _wagonStates) {
    const Ref<RailwayDependentFollower>& follower = state.wagonView->RailwayFollower();
    follower->SetLinearOffset(follower->LinearOffset() - way);
  }
}

void WagonSelector::DisableCouplings() const {
  for (const WagonState& state : _wagonStates) {
    for (const auto& coupling : {state.wagonView->FrontCoupling(), state.wagonView->BackCoupling()}) {
      if (coupling) coupling->Owner().SetActive(false);
    }
  }
}

void WagonSelector::Mark(const Ref<WagonView>& wagon, bool isSelected) const {
  wagon->MarkAsSelected(isSelected);
  if (const auto look = wagon->GetInParents<EntityMaterialReplacer>()) {
    look->SetMaterial(isSelected ? _selectionMaterial : nullptr, EntityMaterialLayer::Selection, Ref(&wagon->Owner()));
  }
}

// --- in each frame ---

void WagonSelector::OnFrame() {
  if (_wagonStates.empty()) return;
  // Wagons that are gone must leave before the steps below, which use wagonView without asking.
  std::erase_if(_wagonStates, [](const WagonState& state) { return !state.wagonView; });
  const Train train = FindTrain();
  // After this, a drag that remains has both a train and a wagon, as FollowFinger needs.
  if (_drag && (!train || !_drag->wagon)) EndOrdering();
  // The glide comes first, so that FollowFinger can overrule it for the dragged wagon in the same
  // frame.
  const bool areHome = UpdateWagonMovement();
  if (_drag) {
    FollowFinger(train);
  } else if (areHome) {
    // An empty list lets OnFrame return at once until the next touch.
    _wagonStates.clear();
  }
}

bool WagonSelector::UpdateWagonMovement() {
  constexpr float kThere = 0.001f;
  bool areHome = true;
  for (WagonState& state : _wagonStates) {
    const Ref<RailwayDependentFollower>& follower = state.wagonView->RailwayFollower();
    const float offset = engine::SmoothDamp(follower->LinearOffset(), state.targetLinearOffset, state.linearVelocity,
                                            _movementSmoothTime, engine::Time().delta);
    const bool isThere = std::abs(offset - state.targetLinearOffset) < kThere;
    // The damping only creeps up to its target, so the last 0.001 is skipped and the wagon rests
    // exactly there.
    follower->SetLinearOffset(isThere ? state.targetLinearOffset : offset);
    areHome &= isThere;
  }
  return areHome;
}

// Turns the finger's place into an offset from the train: a finger at 45, a train at 60 and a
// touch 2 along the wagon give -17. The lower limit, _backLimit less the train's length, must not
// exceed _frontLimit, as std::clamp requires.
void WagonSelector::FollowFinger(const Train& train) {
  const auto state = std::ranges::find(_wagonStates, _drag->wagon, &WagonState::wagonView);
  if (state == _wagonStates.end()) return;
  // Also the wish stays behind the locomotive, or the order would change anew in each frame.
  const float wish = std::clamp(
      NearestLinearPosition(_drag->moved.hit.groundPosition) - train.rails->LinearPosition() - _drag->touchedOffset,
      _backLimit - train.wagons->TrainLength(), _frontLimit);
  // Near its home the wagon snaps to it: with a snapping distance of 1 and a home of -12, a wish
  // of -12.6 becomes -12.
  const bool isHome = std::abs(wish - state->initialLinearOffset) <= _distanceToSnapping;
  state->targetLinearOffset = isHome ? state->initialLinearOffset : wish;
  const Ref<RailwayDependentFollower>& follower = state->wagonView->RailwayFollower();
  // Close to the finger the wagon sticks to it without delay; from farther away the glide brings
  // it nearer first.
  if (!isHome && std::abs(wish - follower->LinearOffset()) < _distanceToMoveWithSmoothing) {
    follower->SetLinearOffset(wish);
  }
  // This has to come last, since sorting the states leaves the iterator above pointing at another
  // wagon.
  TryUpdateOrdering(train);
}

// As soon as the dragged wagon has passed another one.
void WagonSelector::TryUpdateOrdering(const Train& train) {
  // The others count by their homes, not by where they are, so wagons that are still gliding can't
  // trigger a change.
  const auto placeOf = [this](const WagonState& state) {
    return state.wagonView == _drag->wagon ? state.targetLinearOffset : state.initialLinearOffset;
  };
  // With homes at -30, -20 and -10, dragging the last one to -21 gives -30, -20, -21, which is no
  // longer sorted; the two then swap.
  if (std::ranges::is_sorted(_wagonStates, {}, placeOf)) return;
  std::ranges::stable_sort(_wagonStates, {}, placeOf);
  {
    const SavedTogether save;
    // The highest number goes to the lowest offset: of three wagons the rearmost gets 3 and the
    // foremost 1.
    int order = static_cast<int>(_wagonStates.size());
    for (const WagonState& state : _wagonStates)
      _loadoutService->ChangeOrder(state.wagonView->WagonId(), order--, false);
  }
  ResortWagons(train);
  Play(_changeFeedback);
}

// Takes over the homes of the new order without a visible jump: what is seen now is noted, the
// train sorts its wagons, and then each is put back to where it was, to glide from there.
void WagonSelector::ResortWagons(const Train& train) {
  struct Place {
    float offset;
    engine::Vector3 position;
  };
  std::vector<Place> seen;
  for (const WagonState& state : _wagonStates) {
    seen.push_back({state.wagonView->RailwayFollower()->LinearOffset(), state.wagonView->Transform().Position()});
  }
  train.wagons->ResortWagons();
  // Sorting may bring couplings back, and they have to stay off during the drag.
  DisableCouplings();
  for (size_t i = 0; i < seen.size(); ++i) {
    // The states aren't reordered in between, so the index still finds the same wagon in both
    // lists.
    WagonState& state = _wagonStates[i];
    const Ref<RailwayDependentFollower>& follower = state.wagonView->RailwayFollower();
    // The new home must be read before the old offset is written back below.
    state.initialLinearOffset = follower->LinearOffset();
    // The dragged wagon keeps the target that the finger gave it.
    if (state.wagonView != _drag->wagon) state.targetLinearOffset = state.initialLinearOffset;
    follower->SetLinearOffset(seen[i].offset);
    state.wagonView->Transform().SetPosition(seen[i].position);
  }
}

}  // namespace vantor
