/*
 * Brings the game to its entry scene behind a loading screen. OnStart creates the screen and
 * starts LoadGame, whose task HandleLoadingViewAnimation awaits before it closes the screen.
 * LoadGame passes through services, checks, the steps of subclasses and the scene, and reports its
 * main steps through SetLoadingProgress, which also restarts the support timer. A failed try goes
 * to OnInitializationFailed, which can reset the services and call LoadGame again.
 */
#include "app/road/PersistentSceneLogic.h"

#include <algorithm>

#include "app/road/GameLoadingConfig.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/scenes/ScenesCommands.h"
#include "framework/scenes/ScenesService.h"
#include "framework/startup/ServicesInitializer.h"
#include "ui/loading/ALoadingScreenView.h"

namespace vantor {

using namespace engine;

namespace {

constexpr float kServicesPart = 0.7f;  // of the whole way

double RealTime() { return App::Current().Clock().RealTime(); }

}  // namespace

void PersistentSceneLogic::Describe(TypeBuilder& type) {
  type.Class<PersistentSceneLogic>("Zelkor.GameLoading.PersistentSceneLogic")
      .Base<Component>()
      .Field("_secondsDelay", &PersistentSceneLogic::_secondsDelay)
      .Field("_loadingScreenContainer", &PersistentSceneLogic::_loadingScreenContainer);
}

void PersistentSceneLogic::OnStart() {
  // Has to come first, since LoadGame writes its progress to this view from its first step.
  _loadingScreenView = CreateLoadingScreen();
  StartRoutine(&PersistentSceneLogic::HandleLoadingViewAnimation, StartRoutine(&PersistentSceneLogic::LoadGame))
      .Forget();
}

Ref<ALoadingScreenView> PersistentSceneLogic::CreateLoadingScreen() const {
  return SceneObject::Instantiate(*GameLoadingConfig::Instance()->LoadingScreenViewPrefab(),
                                  _loadingScreenContainer.Get());
}

void PersistentSceneLogic::OnDestroy() {
  if (_loadingScreenView) _loadingScreenView->Close(false).Forget();
}

Task<> PersistentSceneLogic::HandleLoadingViewAnimation(Task<bool> gameLoadingTask) {
  _loadingScreenView->Owner().SetActive(true);
  // Fixed before the wait, so loading counts towards the delay: with 0.8 seconds and a load of 0.5
  // another 0.3 are waited, and after a load of 2 none.
  const double end = RealTime() + _secondsDelay;
  // After a failed try the screen stays open, because OnInitializationFailed asks its question on
  // it.
  if (!co_await gameLoadingTask) co_return;
  if (RealTime() < end) co_await RealSeconds(end - RealTime());
  co_await _loadingScreenView->Close(false);
}

// --- the road ---

Task<bool> PersistentSceneLogic::LoadGame() {
  try {
    SetLoadingProgress(0, "Loading services...", -1);
    if (co_await InitializeZelkorServicesManager()) {
      // Checked by hand before the first use, because the start-up can succeed as a whole while
      // single services have failed.
      Require(ServiceTypes<AnalyticsService>());
      _analyticsService->SendEvent("services_initialized");
      SetLoadingProgress(kServicesPart, "Loaded services !", 0.5f);
      co_await AfterServicesLoaded();
      _analyticsService->SendEvent("after_services_initialized");

      SetLoadingProgress(0.8f, "Loading scene...", 0.5f);
      Require(ServiceTypes<ScenesService>());
      const auto config = GameLoadingConfig::Instance();
      // Named before the entry scene is loaded, so the service already knows which scene has to
      // stay.
      _scenesService->SetPersistentScene(config->PersistentSceneName());
      co_await _scenesService->LoadScene(config->EntrySceneName(), true, true);
      _analyticsService->SendEvent("scene_loaded");
      SetLoadingProgress(0.9f, "Loaded scene...", 0.5f);
      co_await AfterSceneLoaded();

      // From here the view is called directly, because SetLoadingProgress would start the support
      // timer anew.
      StopRoutine(_supportTimer);
      _loadingScreenView->HideTimeoutSupportButton();
      _analyticsService->SendEvent("loading_complete");
      _loadingScreenView->SetLoadingProgress(1, 0.3f);
      co_await _loadingScreenView->WaitForAnimationEnd();
      _loadingScreenView->SetLoadingProgress(1, "Loading complete!", 0);
      co_await RealSeconds(0.1);
      co_return true;
    }
  } catch (const engine::CancelledError&) {  // the game begins anew, with a road of its own
    co_return false;
  } catch (...) {
    ZelLog::Exception(std::current_exception());
  }
  // Reached both when the services report no success and after an exception. The question runs as
  // a routine of its own, so this try returns false without waiting for the answer.
  StartRoutine(&PersistentSceneLogic::OnInitializationFailed).Forget();
  co_return false;
}

Task<bool> PersistentSceneLogic::InitializeZelkorServicesManager() {
  StartupEvent& progress = ServicesManagerEvents::OnServicesInitProgress();
  progress.Add(this, &PersistentSceneLogic::OnServicesInitProgress);
  const ServicesLocatorStatus status = co_await ServicesInitializer::Instance()->InitializeServices();
  progress.Remove(this, &PersistentSceneLogic::OnServicesInitProgress);
  co_return status == ServicesLocatorStatus::INITIALIZED;
}

// Stops at the first service that is missing or not in SUCCESS. Inside LoadGame the error is
// caught and logged, and the try counts as failed.
void PersistentSceneLogic::Require(const std::vector<const TypeInfo*>& services) {
  for (const TypeInfo* type : services) {
    const ServiceWrapper* service = ServicesManager::Instance().FindWrapper(*type);
    if (service != nullptr && service->Status() == ServiceStatus::SUCCESS) continue;
    throw InvalidOperationError("The game can't begin without " + type->FullName());
  }
}

// Squeezes the services' progress into their part of the bar: 0.5 of them done shows as 0.35.
void PersistentSceneLogic::OnServicesInitProgress() {
  _loadingScreenView->SetLoadingProgress(ServicesManager::Instance().InitProgress() * kServicesPart, 0.2f);
}

Task<> PersistentSceneLogic::OnInitializationFailed() {
  // Stopped first, so the support button doesn't appear during the question.
  StopRoutine(_supportTimer);
  if (co_await _loadingScreenView->OnFailure() != FAILURE_RESPONSE::RETRY) co_return;
  ServicesInitializer::Instance()->ResetServices({}, RESET_MODE::ALSO_FAILED, true);
  // The screen is closed here because HandleLoadingViewAnimation ended with the first try. If this
  // try fails too, LoadGame itself starts a new OnInitializationFailed.
  if (co_await StartRoutine(&PersistentSceneLogic::LoadGame)) co_await _loadingScreenView->Close(false);
}

void PersistentSceneLogic::OnGameFailed() { StartRoutine(&PersistentSceneLogic::OfferRestart).Forget(); }

// Uses a screen of its own, since the one from loading may be closed by now. The answer isn't
// looked at: whichever it is, the game restarts.
Task<> PersistentSceneLogic::OfferRestart() {
  const Ref<ALoadingScreenView> screen = CreateLoadingScreen();
  screen->Owner().SetActive(true);
  co_await screen->OnFailure();
  ScenesCommands::RestartGame();
}

// --- what the player sees of it ---

void PersistentSceneLogic::SetLoadingProgress(float progress, std::string title, float durationSeconds) {
  _loadingScreenView->HideTimeoutSupportButton();
  _loadingScreenView->SetLoadingProgress(progress, std::move(title), durationSeconds);
  StopRoutine(_supportTimer);
  // Kept so that the next step, the end or a failure can stop it. Each step thus begins a full
  // delay of 7 seconds again.
  _supportTimer = StartRoutine(&PersistentSceneLogic::ShowTimeoutSupportButtonAfterDelay);
}

// Looks for a waiting service only after each full delay. If one asks the player at second 7 and
// is answered at second 8, the button comes at 14.
Task<> PersistentSceneLogic::ShowTimeoutSupportButtonAfterDelay() {
  do {  // while the player is asked something, he waits for nobody
    co_await RealSeconds(kSupportDelay);
  } while (std::ranges::any_of(ServicesManager::Instance().Services(), &ServiceWrapper::IsWaitingForPlayer,
                               [](const auto& service) -> const ServiceWrapper& { return *service; }));
  _loadingScreenView->ShowTimeoutSupportButton();
}

}  // namespace vantor
