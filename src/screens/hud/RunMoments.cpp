/*
 * Turns the state of a run into four named requirements, judged anew in each frame and passed on
 * when one flips. OnFrame makes sure of a run and a player, lets FollowCards restart the clock
 * that the card and wagon delays share, and hands its verdicts to Tell. _told remembers what was
 * said last, which AreBurrsAboard reads as well. The end of the run and disabling both take
 * everything back through TellEnd.
 */
#include "screens/hud/RunMoments.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"
#include "inventory/requirements/RequirementsService.h"
#include "screens/tutorials/HighlightTargetTutorial.h"
#include "screens/tutorials/TutorialRequirementsService.h"
#include "screens/tutorials/TutorialService.h"
#include "ui/components/ButtonView.h"
#include "ui/context/GameContextService.h"

namespace vantor {

void RunMoments::Describe(engine::TypeBuilder& type) {
  type.Class<RunMoments>()
      .Base<Component>()
      .Field("_burrs", &RunMoments::_burrs)
      .Field("_distance", &RunMoments::_distance)
      .Field("_runIsSeen", &RunMoments::_runIsSeen)
      .Field("_cardsArrive", &RunMoments::_cardsArrive)
      .Field("_wagonArrives", &RunMoments::_wagonArrives)
      .Field("_trickIsSeen", &RunMoments::_trickIsSeen);
}

void RunMoments::OnEnable() { _subscriptions.Subscribe(this, &RunMoments::OnAbilityUsed); }

// Who has used one needs nobody to tell him that he can.
void RunMoments::OnAbilityUsed(const AnalyticsAbilityUsedEvent&) {
  // A clock that already runs is kept, so a second ability doesn't begin the delay again.
  _secondsSinceTrick = _secondsSinceTrick.value_or(0);
  if (const auto& tutorials = _tutorialService.TryCache()) tutorials->CompleteTutorial(TutorialKey::AbilityTutorial);
}

void RunMoments::OnFrame() {
  const bool isRunning = _gameContextService->GetContext() == EGameContext::GAMEPLAY;
  if (!isRunning || _entityService->TryGettingPlayerEntity() == nullptr) return TellEnd();
  FollowCards();
  const bool haveArrived = _areCardsShown && _secondsSoFar >= _cardsArrive;
  Tell(kCardsShown, haveArrived && CanCardsBeTaken());
  // Nothing here takes this back but TellEnd, while kCardsShown goes off as soon as the cards
  // can't be taken.
  if (haveArrived) Tell(kSuitcaseOpened, true);
  _secondsOfRun += engine::Time().unscaledDelta;
  const bool isFree = !_areCardsShown && _secondsSoFar >= _wagonArrives;
  Tell(kBurrsAboard, isFree && _secondsOfRun >= _runIsSeen && IsTrickReady() && AreBurrsAboard());
  if (_secondsSinceTrick) *_secondsSinceTrick += engine::Time().unscaledDelta;
  // An empty optional compares as less than a number, so this stays false until an ability is
  // used.
  Tell(kTrickUsed, isFree && _secondsSinceTrick >= _trickIsSeen);
}

void RunMoments::FollowCards() {
  const bool areShown = static_cast<bool>(HighlightTargetTutorial::Find("upgrade_cards"));
  // Restarts when cards appear and also when they go. With frames of 0.25 seconds and a delay of
  // 0.4, the cards have arrived in the second frame that shows them.
  if (std::exchange(_areCardsShown, areShown) != areShown) _secondsSoFar = 0;
  _secondsSoFar += engine::Time().unscaledDelta;
}

// The buttons of a choice are off once it is made.
bool RunMoments::CanCardsBeTaken() {
  const auto cards = HighlightTargetTutorial::Find("upgrade_cards");
  return cards && std::ranges::any_of(cards->Owner().GetAllInChildren<ButtonView>(), &ButtonView::IsActiveAndEnabled);
}

void RunMoments::OnDisable() {
  _subscriptions.Clear();
  TellEnd();
}

void RunMoments::TellEnd() {
  _secondsSinceTrick.reset();
  _secondsOfRun = 0;
  for (const char* moment : {kCardsShown, kSuitcaseOpened, kBurrsAboard, kTrickUsed}) Tell(moment, false);
}

void RunMoments::Tell(const char* moment, bool isSo) {
  // A name that is new to the map starts as false, so TellEnd can run in each frame without a run
  // and still inject nothing twice.
  if (std::exchange(_told[moment], isSo) == isSo) return;
  if (const auto& requirements = _requirementsService.TryCache()) {
    requirements->InjectRequirement(StaticRequirementDto(moment, isSo ? 1 : 0));
  }
}

bool RunMoments::IsTrickReady() const {
  const auto button = Owner().GetInChildren<CastAbilityButton>();
  return button && button->GetAvailabilityStatus().IsAvailable();
}

// Once so many are, until the last of them has gone.
bool RunMoments::AreBurrsAboard() {
  std::vector<engine::Vector3> wagons;
  for (const EntityController& wagon : _entityService->GetControllers(EEntityGroup::VEHICLE)) {
    wagons.push_back(wagon.TargetPosition());
  }
  int count = 0;
  for (const EntityController& burr : _entityService->GetControllers(EEntityGroup::ENEMY)) {
    const engine::Vector3 place = burr.TargetPosition();
    // Adds one at most for each burr, however many wagons it is near.
    count += std::ranges::any_of(wagons, [&](engine::Vector3 wagon) { return Distance(place, wagon) < _distance; });
  }
  // With the default of 5, the fifth burr turns it on; once told, it holds with four or one, so it
  // doesn't flicker around the threshold.
  return count >= (_told[kBurrsAboard] ? 1 : _burrs);
}

}  // namespace vantor
