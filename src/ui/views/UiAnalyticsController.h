#pragma once

#include <string>

#include "engine/base/Shared.h"

namespace Zelkor::Analytics {
class AnalyticsService;
}

namespace Zelkor::UI {

class AUIView;
class UIServiceSettings;

// Tells analytics which pages and popups open and close.
class UiAnalyticsController : public engine::Shared {
 public:
  UiAnalyticsController(engine::Ref<Analytics::AnalyticsService> analyticsService,
                        engine::Ptr<UIServiceSettings> settings);

  void TrackShowPageEvent(const AUIView& view) { TrackUiEvent("open_menu", view, false); }
  void TrackHidePageEvent(const AUIView& view) { TrackUiEvent("close_menu", view, true); }
  void TrackShowPopupEvent(const AUIView& view) { TrackUiEvent("show_popup", view, false); }
  void TrackHidePopupEvent(const AUIView& view) { TrackUiEvent("close_popup", view, true); }

 private:
  void TrackUiEvent(std::string eventName, const AUIView& view, bool isHide);

  engine::Ref<Analytics::AnalyticsService> _analyticsService;
  engine::Ptr<UIServiceSettings> _settings;
};

}  // namespace Zelkor::UI
