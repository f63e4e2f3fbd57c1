/*
 * Turns the opening and closing of pages and popups into named analytics events. Four small
 * methods pick the event's name and whether the view is going, and one private method does the
 * sending, so that the settings are asked in a single place.
 */
#pragma once

#include <string>

#include "engine/base/Shared.h"

namespace vantor {
class AnalyticsService;

class AUIView;
class UIServiceSettings;

// Tells analytics which pages and popups open and close.
class UiAnalyticsController : public engine::Shared {
 public:
  UiAnalyticsController(engine::Ref<AnalyticsService> analyticsService, engine::Ptr<UIServiceSettings> settings);

  void TrackShowPageEvent(const AUIView& view) { TrackUiEvent("open_menu", view, false); }
  void TrackHidePageEvent(const AUIView& view) { TrackUiEvent("close_menu", view, true); }
  void TrackShowPopupEvent(const AUIView& view) { TrackUiEvent("show_popup", view, false); }
  void TrackHidePopupEvent(const AUIView& view) { TrackUiEvent("close_popup", view, true); }

 private:
  // With isHide the event also carries how long the view was shown.
  void TrackUiEvent(std::string eventName, const AUIView& view, bool isHide);

  engine::Ref<AnalyticsService> _analyticsService;
  engine::Ptr<UIServiceSettings> _settings;
};

}  // namespace vantor
