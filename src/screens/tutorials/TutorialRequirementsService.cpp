/*
 * Turns changes of requirements into tutorials. AsyncInit subscribes to the requirement of each
 * configured rule; a change starts a wait, unless one is under way, and after it StartFirst goes
 * through the rules in their configured order. Validity is asked again at that point, so what
 * counts is the state after the wait and not the change that began it.
 */
#include "screens/tutorials/TutorialRequirementsService.h"

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "configuration/remote/IRemoteSettings.h"
#include "core/services/ServicesManager.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/RequirementsService.h"
#include "screens/tutorials/TutorialService.h"

namespace vantor {

using namespace engine;

void TutorialRequirementsService::Describe(TypeBuilder& type) {
  type.Class<TutorialRequirementsService>("_Game.Core.Tutorial.TutorialRequirementsService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const TypeInfo*> TutorialRequirementsService::GetDependencyClasses() const {
  auto classes = IRemoteSettings::DependencyClasses();
  std::ranges::copy(ServiceTypes<RequirementsService, TutorialService, GameConfigService>(),
                    std::back_inserter(classes));
  return classes;
}

Task<ServiceInitializationResponse> TutorialRequirementsService::AsyncInit() {
  BindService(_gameConfigService);
  BindService(_requirementsService);
  BindService(_tutorialService);
  // Starting from an empty list keeps it at one subscription per rule when the service is
  // initialized again.
  _changes.clear();
  for (const TutorialRequirementsDTO& rule : _gameConfigService->GameConfig().economy.tutorialRequirements) {
    _changes.push_back(_requirementsService->RegisterToValidityChange(
        rule.requirementId, {this, &TutorialRequirementsService::OnValidityChange}));
  }
  co_return ServiceInitializationResponse::Success;
}

void TutorialRequirementsService::OnValidityChange(const std::string&, const RequirementValidity&) {
  // The exchange gives back the old value: the first change gets false and starts the wait, later
  // ones get true and are covered by it. Which requirement changed doesn't matter, since
  // StartFirst looks at all the rules.
  if (!std::exchange(_isWaiting, true)) StartWhenSeen(Ref(this)).Forget();
}

// Whatever else the change brings up comes first, such as the greeting of a new chapter, or the cogs of a purchase. In
// a run there is no time to lose.
Task<> TutorialRequirementsService::StartWhenSeen(Ref<TutorialRequirementsService> self) {
  constexpr double kPause = 1;
  do {
    // The place is asked anew each round. At the station with a popup open, this looks again every
    // second until the popup is gone.
    co_await RealSeconds(TutorialService::IsInRun() ? 0 : kPause);
  } while (!TutorialService::CanBeSeen());
  // The wait can outlast the service, so self is tested before its members are used.
  if (!self) co_return;
  // This comes before StartFirst, so that a change raised by starting or interrupting a tutorial
  // gets a wait of its own.
  self->_isWaiting = false;
  self->StartFirst();
}

void TutorialRequirementsService::StartFirst() {
  if (_changes.empty()) return;  // reset meanwhile
  const auto& rules = _gameConfigService->GameConfig().economy.tutorialRequirements;
  // A run doesn't wait: what a lesson speaks about may have gone, and it comes again with that.
  for (const TutorialRequirementsDTO& rule : rules) {
    // Asked again for each rule, because an interruption ends the tutorial whose id this points
    // to.
    const std::string* running = TutorialService::IsInRun() ? _tutorialService->TryGetActiveTutorial() : nullptr;
    if (running == nullptr || rule.tutorialId != *running) continue;
    if (!_requirementsService->GetValidity(rule.requirementId).IsValid) _tutorialService->InterruptTutorial();
  }
  for (const TutorialRequirementsDTO& rule : rules) {
    if (!_requirementsService->GetValidity(rule.requirementId).IsValid) continue;
    // No break is needed: once a tutorial runs, it holds back the remaining rules. If a start
    // leaves none active, as with an unregistered id, the next valid rule gets its turn.
    if (_tutorialService->IsTutorialCompleted(rule.tutorialId) || _tutorialService->TryGetActiveTutorial()) continue;
    _tutorialService->StartTutorial(rule.tutorialId);
  }
}

}  // namespace vantor
