#pragma once

#include "ui/views/AUIView.h"

namespace vantor {

class Instantiator;
class UiAnalyticsController;
class UIRoot;

// Keeps the one page that is on the screen. Switches come one after another.
class PageController : public engine::Shared {
 public:
  PageController(engine::Ref<UIRoot> uiRoot, engine::Ptr<Instantiator> instantiator, engine::Ref<UIService> uiService,
                 engine::Ptr<UiAnalyticsController> analyticsController);

  const engine::Ref<AUIView>& CurrentPage() const noexcept { return _currentPage; }
  engine::Task<engine::Ref<AUIView>> LoadPage(engine::Ptr<AAssetConfig> config, bool isPreloading);
  // Ends when the page has come, and the old one has gone.
  engine::Task<engine::Ref<AUIView>> SetPageAsync(engine::Ptr<AAssetConfig> config, ViewTest isExpected);
  engine::Task<> HidePageAsync();
  void Reset() { _currentPage = {}; }

 private:
  engine::Task<> HideCurrentPage();

  engine::Ref<UIRoot> _uiRoot;
  engine::Ptr<Instantiator> _instantiator;
  engine::Ref<UIService> _uiService;
  engine::Ptr<UiAnalyticsController> _analyticsController;
  engine::Ref<AUIView> _currentPage;
  engine::Ptr<engine::AsyncSemaphore> _switches = engine::New<engine::AsyncSemaphore>();
};

}  // namespace vantor
