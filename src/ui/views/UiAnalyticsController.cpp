/*
 * Builds and sends the analytics events for views that open or close, unless the settings turn
 * tracking off.
 */
#include "ui/views/UiAnalyticsController.h"

#include "framework/analytics/AnalyticsService.h"
#include "ui/views/AAssetConfig.h"
#include "ui/views/AUIView.h"
#include "ui/views/UIServiceSettings.h"

namespace vantor {

UiAnalyticsController::UiAnalyticsController(engine::Ref<AnalyticsService> analyticsService,
                                             engine::Ptr<UIServiceSettings> settings)
    : _analyticsService(std::move(analyticsService)), _settings(std::move(settings)) {}

// The view has to have its configuration set, which supplies the id and any parameters of its own.
// These are appended after the common ones.
void UiAnalyticsController::TrackUiEvent(std::string eventName, const AUIView& view, bool isHide) {
  if (_settings->DisableTracking()) return;
  AnalyticsContext parameters{{"item_id", view.baseConfig->AnalyticsId()}};
  // The play time is known once the view goes, so opening events don't carry it.
  if (isHide) parameters.AddParameter("time", view.showPlaytimeDuration);
  view.baseConfig->AppendAnalyticsContext(parameters);
  _analyticsService->SendEvent(std::move(eventName), parameters);
}

}  // namespace vantor
