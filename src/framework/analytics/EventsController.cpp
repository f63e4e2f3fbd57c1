/*
 * Gives user events an early copy before they take the usual way of the base class. During the
 * start-up, Send waits only for the centre itself, raises the copy, and then lets the event wait
 * for all services.
 */
#include "framework/analytics/EventsController.h"

#include "framework/analytics/EventParametersKeys.h"
#include "framework/analytics/IsZelkorUserStatic.h"

namespace vantor {

void UserEventsController::Start() {
  _earlyAnalyticItems.clear();
  EventsController::Start();
}

engine::Task<> UserEventsController::Send(engine::Ptr<UserEvent> item) {
  const auto& services = ServicesManager::Instance();
  if (!services.IsInitialized()) {
    co_await services.WaitForService<AnalyticsService>();
    SendEarlyCopy(*item);
  }
  co_await EventsController::Send(item);
}

void UserEventsController::SendEarlyCopy(const UserEvent& item) {
  const bool isZelkorer = IsZelkorUserStatic::IsZelkorUser();
  // The clone keeps the two parameters below off the event itself, which leaves later.
  const engine::Ptr<UserEvent> early = item.Clone();
  AddParameter(early->Parameters(), EventParametersKeys::IS_EARLY_EVENT, "true");
  AddParameter(early->Parameters(), EventParametersKeys::IS_ZELKORER, isZelkorer ? "true" : "false");
  if (!early->HasBeenNormalized()) _analytics->NormalizeEvent(*early);
  _earlyAnalyticItems.push_back(early);
  _analytics->OnEarlyEvent.Raise(early);
}

}  // namespace vantor
