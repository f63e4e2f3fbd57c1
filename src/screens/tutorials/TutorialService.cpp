/*
 * Holds the one tutorial that runs, and reports its steps and its end to listeners and analytics.
 * AsyncInit groups the steps of the remote settings by tutorial and collects a controller for each
 * step name; StartTutorial hands both to a new TutorialController, which calls back when a step or
 * the whole is done. That callback and EndTutorial meet in TriggerTutorialFinished. Meanwhile
 * FollowScenes checks frame by frame that the player is still where the tutorial began. What is
 * completed is asked of TutorialProgression, so AsyncInit has to come before such questions.
 */
#include "screens/tutorials/TutorialService.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "core/services/GetService.h"
#include "core/values/StringExtensions.h"
#include "engine/base/App.h"
#include "engine/base/Waits.h"
#include "engine/scene/Scene.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/SavedTogether.h"
#include "player/saves/GameProgressionService.h"
#include "player/store/DataCache.h"
#include "screens/tutorials/StepRows.h"
#include "screens/tutorials/TutorialProgression.h"
#include "screens/tutorials/TutorialProgressionController.h"
#include "ui/context/GameContextService.h"
#include "ui/loading/LoadingService.h"
#include "ui/views/UIService.h"

namespace vantor {

using namespace engine;

namespace {

constexpr const char* kStepCompleted = "tutorial_step_completed";

// The events have types of their own because App's Static is asked for them by type alone.
struct SkipEvent : Event<void()> {};
struct FinishEvent : Event<void(const std::string&, bool&)> {};

enum class Place { Station, Run, EndOfRun };

Place PlaceOfPlayer() {
  const auto service = TryGetService<GameContextService>();
  const EGameContext context = service ? service->GetContext() : EGameContext::NONE;
  if (context == EGameContext::GAMEPLAY) return Place::Run;
  // Every other context counts as the station, and so does a missing context service, by way of
  // NONE.
  return context == EGameContext::VICTORY || context == EGameContext::DEFEAT ? Place::EndOfRun : Place::Station;
}

bool HasPopup() {
  const auto ui = TryGetService<UIService>();
  return ui && ui->GetPopupCount() > 0;
}

}  // namespace

void TutorialServiceSettings::Describe(TypeBuilder& type) {
  type.Class<TutorialServiceSettings>("Zelkor.Tutorial.TutorialServiceSettings")
      .Base<DataAsset>()
      .Field("StepControllers", &TutorialServiceSettings::StepControllers);
}

Ptr<TutorialServiceSettings> TutorialServiceSettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<TutorialServiceSettings>("ZelkorServices/Tutorial",
                                                                          "TutorialServiceSettings");
}

// --- the service ---

void TutorialService::Describe(TypeBuilder& type) {
  type.Class<TutorialService>("Zelkor.Tutorial.TutorialService").Base<IService>().Base<IServiceWithDependencies>();
}

TutorialService::TutorialService() = default;
TutorialService::~TutorialService() = default;

std::vector<const TypeInfo*> TutorialService::GetDependencyClasses() const {
  // AsyncInit reads the remote settings, so what they depend on is needed besides the services
  // bound there.
  auto classes = IRemoteSettings::DependencyClasses();
  std::ranges::copy(ServiceTypes<GameProgressionService, AnalyticsService, DataCache>(), std::back_inserter(classes));
  return classes;
}

Task<ServiceInitializationResponse> TutorialService::AsyncInit() {
  Ref<DataCache> dataCache;
  BindService(dataCache);
  BindService(_progressionService);
  BindService(_analyticsService);
  // The member has the name of its class, hence the vantor:: before the type. The object keeps a
  // reference to this service, which owns it.
  TutorialProgressionController = std::make_unique<vantor::TutorialProgressionController>(dataCache, *this);
  _tutorialProgression = _progressionService->GetProgression<TutorialProgression>();

  using Steps = StepRows<TutorialStepData, "steps">;
  for (TutorialStepData& step : IRemoteSettings::Get<StepsDto<Steps>>().tutorial_steps.rows) {
    _tutorialProgression->AddTutorialToProgression(step.tutorialId);
    // The key is read before the step is emptied: std::move is only a cast, and the move itself
    // happens inside push_back. Steps keep the order of their rows.
    _tutorialSteps[step.tutorialId].push_back(std::move(step));
  }
  if (const auto settings = TutorialServiceSettings::Instance()) {
    for (const Ptr<AStepController>& controller : settings->StepControllers) {
      // Empty slots are skipped, and the first controller of a name wins; a second one is neither
      // kept nor initialized.
      if (controller && _stepTypes.try_emplace(controller->StepName(), controller).second) controller->Initialize();
    }
  }
  _consoleCommands = Ref(&SceneObject::Create("TutorialConsoleCommands")->Add<TutorialConsoleCommands>());
  _consoleCommands->Initialize(Ref(this));
  co_return ServiceInitializationResponse::Success;
}

void TutorialService::ResetService() {
  if (_consoleCommands) Destroy(Ref(&std::exchange(_consoleCommands, {})->Owner()));
  // The running tutorial was given the step types and its steps, so it ends before both are
  // cleared.
  InterruptTutorial();
  _stepTypes.clear();
  _tutorialSteps.clear();
}

// --- the running tutorial ---

void TutorialService::StartTutorial(const std::string& tutorialId) {
  const auto steps = _tutorialSteps.find(tutorialId);
  if (steps == _tutorialSteps.end()) {
    ZelLog::Exception(
        std::make_exception_ptr(KeyNotFoundError("Tried to start a tutorial not registered " + tutorialId)));
  }
  // Neither an unknown id nor a completed one disturbs the tutorial that runs. Both leave here
  // with a result for analytics, and OnTutorialFinished isn't raised.
  if (steps == _tutorialSteps.end() || IsTutorialCompleted(tutorialId)) {
    return SendResult({tutorialId, "Already Completed"});
  }
  InterruptTutorial();
  const auto tutorial = New<TutorialController>(
      tutorialId, _progressionService->gameProgression, _tutorialProgression, _stepTypes, steps->second,
      TutorialController::StepCompletedCallback(this, &TutorialService::TriggerStepCompleted));
  // Stored before it starts: a tutorial that finishes within its own start must already be found
  // here by TriggerTutorialFinished, or its end would be ignored.
  _tutorialController = tutorial;
  FollowScenes(Ref(this), tutorial).Forget();
  tutorial->StartTutorial({this, &TutorialService::TriggerTutorialFinished});
}

void TutorialService::CompleteTutorial(const std::string& tutorialId) {
  // Completion goes by the flag alone, so the step of 0 says nothing about how many steps there
  // are. A tutorial that is running isn't ended by this.
  if (!IsTutorialCompleted(tutorialId)) _tutorialProgression->SaveTutorialProgression(tutorialId, 0, true);
}

const std::string* TutorialService::TryGetActiveTutorial() const {
  // The id belongs to the controller, so the pointer must not be kept beyond the tutorial's end.
  return _tutorialController ? &_tutorialController->CurrentTutorialId() : nullptr;
}

void TutorialService::EndTutorial(std::string error) {
  if (_tutorialController) TriggerTutorialFinished({_tutorialController->CurrentTutorialId(), std::move(error)});
}

void TutorialService::TriggerTutorialFinished(const TutorialResult& result) {
  // Taken out of the member first, so a second call made during Cleanup or by a listener finds
  // nothing and returns. Listeners of OnTutorialFinished thus see no active tutorial and can start
  // the next one.
  const Ptr<TutorialController> tutorial = std::exchange(_tutorialController, {});
  if (!tutorial) return;
  tutorial->Cleanup();
  SendResult(result);
  OnTutorialFinished.Raise(result);
}

void TutorialService::SendResult(const TutorialResult& result) const {
  // The end of a tutorial goes out under the same event name as a step; step_error in place of the
  // step's own values tells them apart.
  _analyticsService->SendEvent(kStepCompleted, {{"tutorial_id", result.TutorialId}, {"step_error", result.Error}});
}

void TutorialService::TriggerStepCompleted(const TutorialStepData& step) {
  OnStepCompleted.Raise(step);
  // step_name carries the number of the referenced row and step_desc the type, and it takes both
  // to find that row.
  _analyticsService->SendEvent(kStepCompleted, {{"tutorial_id", step.tutorialId},
                                                {"step_id", step.stepId},
                                                {"step_name", step.referencedStepId},
                                                {"step_desc", step.stepType}});
}

// What was meant for a run ends with it, and what was meant for the station when a run begins.
Task<> TutorialService::FollowScenes(Ref<TutorialService> self, Ref<TutorialController> tutorial) {
  const Place place = PlaceOfPlayer();
  // Tested anew after each frame, since the service or the tutorial may be gone by then. The
  // comparison ends this loop once another tutorial has taken the place, as that one has a loop of
  // its own.
  while (self && tutorial && self->_tutorialController == tutorial) {
    // Begun at the station, a tutorial is interrupted when the context becomes GAMEPLAY; begun in
    // a run, when it becomes VICTORY or DEFEAT. A change between those two is none, as both are
    // EndOfRun.
    if (PlaceOfPlayer() != place) co_return self->InterruptTutorial();
    tutorial->ShowAgain(!IsLoading() && !HasPopup());
    co_await NextFrame();
  }
}

bool TutorialService::IsInRun() { return PlaceOfPlayer() == Place::Run; }

bool TutorialService::IsLoading() {
  const auto loading = TryGetService<LoadingService>();
  return loading && loading->IsLoading();
}

// With a popup open this is true in a run and false elsewhere. FollowScenes is stricter: it passes
// false to ShowAgain for a popup in a run too.
bool TutorialService::CanBeSeen() { return !IsLoading() && (IsInRun() || !HasPopup()); }

// --- what is done ---

bool TutorialService::IsTutorialCompleted(const std::string& tutorialId) const {
  return _tutorialProgression->IsTutorialCompleted(tutorialId);
}

bool TutorialService::AreAllTutorialsCompleted() const {
  // With no tutorials registered this is true. Only those of the current settings count, whatever
  // else the save holds.
  return std::ranges::all_of(_tutorialSteps, [&](const auto& each) { return IsTutorialCompleted(each.first); });
}

std::vector<std::string> TutorialService::GetAllTutorialIds() const {
  std::vector<std::string> ids;
  for (const auto& [id, steps] : _tutorialSteps) ids.push_back(id);
  return ids;
}

std::vector<std::string> TutorialService::GetCompletedTutorialIds() const {
  // This goes by the save, so it can name tutorials that the settings no longer have.
  return _tutorialProgression->GetCompletedTutorials();
}

void TutorialService::SkipTutorial() {
  {
    // Each call below saves by itself; this scope holds them together, and its end also stores the
    // toggles still pending in TutorialProgressionController. The block closes it before
    // OnTutorialSkipped is raised.
    const SavedTogether save;
    for (const auto& [id, steps] : _tutorialSteps) _tutorialProgression->SaveTutorialProgression(id, 0, true);
    // Comes after the loop, so that whoever hears of the end finds every tutorial completed and
    // starts none of them again.
    EndTutorial("Skipped tutorial");
  }
  OnTutorialSkipped().Raise();
}

void TutorialService::ResetTutorialProgression() { _tutorialProgression->ResetProgression(); }

// --- shared by all ---

Event<void(const std::string&, bool&)>& TutorialService::OnTryToFinishStepWithTag() {
  // Kept by the app and reached through static methods, so that listeners need no instance of the
  // service.
  return App::Current().Static<FinishEvent>();
}
Event<void()>& TutorialService::OnTutorialSkipped() { return App::Current().Static<SkipEvent>(); }

bool TutorialService::TryFinishTaggedStep(const std::string& tag) {
  // Listeners get this by reference and answer by setting it; if none does, the step counts as not
  // finished.
  bool answer = false;
  OnTryToFinishStepWithTag().Raise(tag, answer);
  return answer;
}

// --- commands ---

void TutorialConsoleCommands::Describe(TypeBuilder& type) {
  // Each Option applies to what stands before it: ExposeClass to the class, each ExposeMethod to
  // the operation above it.
  type.Class<TutorialConsoleCommands>("Zelkor.Tutorial.TutorialConsoleCommands")
      .Option("ExposeClass")
      .Base<Component>()
      .Operation("GetAllTutorialIds", &TutorialConsoleCommands::GetAllTutorialIds)
      .Option("ExposeMethod")
      .Operation("GetCompletedTutorialIds", &TutorialConsoleCommands::GetCompletedTutorialIds)
      .Option("ExposeMethod")
      .Operation("SkipTutorial", &TutorialConsoleCommands::SkipTutorial)
      .Option("ExposeMethod")
      .Operation("ResetTutorialProgression", &TutorialConsoleCommands::ResetTutorialProgression)
      .Option("ExposeMethod");
}

void TutorialConsoleCommands::Initialize(Ref<TutorialService> tutorialService) {
  _tutorialService = std::move(tutorialService);
  // Keeps the object when scenes change; TutorialService destroys it in ResetService.
  SceneWorld::Current().KeepForever(Owner());
}

void TutorialConsoleCommands::GetAllTutorialIds() {
  ZEL_LOG(INFO, "Available tutorials " + Joined(_tutorialService->GetAllTutorialIds(), ""));
}
void TutorialConsoleCommands::GetCompletedTutorialIds() {
  ZEL_LOG(INFO, "Completed tutorials " + Joined(_tutorialService->GetCompletedTutorialIds(), ""));
}
void TutorialConsoleCommands::SkipTutorial() { _tutorialService->SkipTutorial(); }
void TutorialConsoleCommands::ResetTutorialProgression() { _tutorialService->ResetTutorialProgression(); }

}  // namespace vantor
