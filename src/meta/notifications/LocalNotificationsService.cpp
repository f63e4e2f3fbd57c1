/*
 * Ties the notifications to the app's focus: they are scheduled when the player leaves and
 * cancelled when he returns. AsyncInit builds the controller with the document's changes, may ask
 * for the permission, and then subscribes to the focus. The controller does the platform work, and
 * its events are passed on to the listeners of the service and of the settings asset. ResetService
 * and AsyncInit may overlap while the player is being asked, so the steps after the wait must bear
 * being run more than once.
 */
#include "meta/notifications/LocalNotificationsService.h"

#include <algorithm>

#include "backend/clock/OnlineDateService.h"
#include "configuration/remote/IRemoteSettings.h"
#include "core/services/Implementers.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/startup/DeveloperTools.h"
#include "framework/startup/IConsentQuestion.h"
#include "framework/storage/DataCacheLocal.h"
#include "meta/notifications/AnalyticsNotificationService.h"
#include "meta/notifications/AndroidNotificationsController.h"
#include "meta/notifications/LocalNotificationsDebug.h"
#include "meta/notifications/LocalNotificationsSettings.h"

namespace vantor {

void LocalNotificationsService::Describe(engine::TypeBuilder& type) {
  type.Class<LocalNotificationsService>("Zelkor.LocalNotifications.LocalNotificationsService").Base<IService>();
}

std::vector<const engine::TypeInfo*> LocalNotificationsService::GetDependencyClasses() const {
  auto classes = ServiceTypes<AnalyticsService, DataCacheLocal, OnlineDateService, AnalyticsNotificationService>();
  // AsyncInit reads the document, so whatever provides the remote settings has to be started
  // before.
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(classes));
  std::ranges::copy(ImplementerTypes<IConsentQuestion>(), std::back_inserter(classes));
  return classes;
}

engine::Task<ServiceInitializationResponse> LocalNotificationsService::AsyncInit() {
  const auto settings = LocalNotificationsSettings::Instance();
  // Leaves before a controller is made; the methods that forward to it need a start that got past
  // this point.
  if (!settings) co_return ServiceInitializationResponse::Failure;
  LocalNotificationsRemoteController remoteController;
  remoteController.Init();
  _controller = engine::New<AndroidNotificationsController>(std::move(remoteController));
  // Connected before the question and the resume check below, so that the answer and a launch by a
  // notification reach the listeners.
  _controller->OnNotificationsSettingsChanged.Add(this, &LocalNotificationsService::NotifyNotificationsSettingsChanged);
  _controller->OnAppLaunchedFromNotification.Add(this, &LocalNotificationsService::NotifyAppLaunchedFromNotification);
  if (settings->AskForPermissionOnStartup) {
    // The two events enclose the time that depends on the player and not on the service.
    OnUserInteractionStart.Raise();
    co_await AskForNotificationsAsync("startup");
    OnUserInteractionEnd.Raise();
  }
  // Before the store saves, which it does when the focus has changed.
  _focusChanged = engine::App::Current().FocusHooks.Subscribe(this, &LocalNotificationsService::OnFocusChanged);
  // The start counts as a return: the notification that opened the game is looked up, and those
  // still pending are cancelled.
  PerformResumeActions();
  // There is one already when a reset came while the player was asked.
  if (kDeveloperTools && !_debug) {
    _debug = &engine::SceneObject::Create("LocalNotificationsDebug")->Add<LocalNotificationsDebug>();
  }
  ServicesManagerEvents::OnServicesInitialized().Add(this, &LocalNotificationsService::OnServicesInitialized);
  co_return ServiceInitializationResponse::Success;
}

void LocalNotificationsService::ResetService() {
  // Emptied before the object is destroyed, so that the next start makes a new one.
  if (const auto debug = std::exchange(_debug, {})) engine::Destroy(&debug->Owner());
  if (!_controller) return;
  _controller->OnNotificationsSettingsChanged.Clear();
  _controller->OnAppLaunchedFromNotification.Clear();
}

// Who left during the start is called back, too. Not everybody had a scheduler then.
void LocalNotificationsService::OnServicesInitialized() {
  if (engine::App::Current().HasFocus()) return;
  // Whatever was scheduled at the leaving would otherwise be sent a second time by the call below.
  _controller->CancelAllLocalNotifications();
  OnFocusChanged(false);
}

void LocalNotificationsService::OnFocusChanged(bool hasFocus) {
  if (hasFocus) return PerformResumeActions();
  // Arms PerformResumeActions for the next return.
  _hasPerformedResumeActions = false;
  _controller->ScheduleLocalNotifications();
}

void LocalNotificationsService::PerformResumeActions() {
  // The first call after a leaving gets through and later ones end here, so a repeated focus event
  // doesn't report the same launch again.
  if (std::exchange(_hasPerformedResumeActions, true)) return;
  _controller->CheckAppResumedFromNotification();
  _controller->CancelAllLocalNotifications();
}

void LocalNotificationsService::NotifyNotificationsSettingsChanged(bool accepted) {
  OnNotificationsSettingsChanged.Raise(accepted);
  // Needs no check for null, since the controller that raises this exists only after AsyncInit has
  // found the settings.
  LocalNotificationsSettings::Instance()->OnNotificationsSettingsChanged.Raise(accepted);
}

void LocalNotificationsService::NotifyAppLaunchedFromNotification(const std::string& callbackData) {
  OnAppLaunchedFromNotification.Raise(callbackData);
  LocalNotificationsSettings::Instance()->OnAppLaunchedFromNotification.Raise(callbackData);
}

}  // namespace vantor
