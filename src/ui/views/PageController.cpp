/*
 * Swaps the one current page under a semaphore: the new page is loaded first, then the old one is
 * hidden, then the new one is announced, tracked and shown. Because loading precedes hiding, a
 * page that fails to load leaves the present one in place.
 */
#include "ui/views/PageController.h"

#include "ui/views/AAssetConfig.h"
#include "ui/views/Instantiator.h"
#include "ui/views/UIRoot.h"
#include "ui/views/UIService.h"
#include "ui/views/UiAnalyticsController.h"

namespace vantor {

using namespace engine;

PageController::PageController(Ref<UIRoot> uiRoot, Ptr<Instantiator> instantiator, Ref<UIService> uiService,
                               Ptr<UiAnalyticsController> analyticsController)
    : _uiRoot(std::move(uiRoot)),
      _instantiator(std::move(instantiator)),
      _uiService(std::move(uiService)),
      _analyticsController(std::move(analyticsController)) {}

Task<Ref<AUIView>> PageController::LoadPage(Ptr<AAssetConfig> config, bool isPreloading) {
  return _instantiator->LoadView(std::move(config), _uiRoot->PagesHolder(), isPreloading);
}

Task<Ref<AUIView>> PageController::SetPageAsync(Ptr<AAssetConfig> config, ViewTest isExpected) {
  // Blocks input before waiting for the turn, so queued switches keep it blocked too.
  const Subscription block = _uiRoot->BlockInput();
  co_await _switches->WaitAsync();
  // Gives the turn back however the coroutine ends, also by an exception.
  const Subscription turn([switches = _switches] { switches->Release(); });

  const Ref<AUIView> page = co_await LoadPage(config, false);
  if (!isExpected(*page)) {
    if (page != _currentPage) _instantiator->UnloadView(page);
    throw InvalidCastError("Could not cast page " + config->Key() + " to AUIView");
  }
  // Asking for the page that is up announces and tracks nothing.
  if (page == _currentPage) co_return page;
  co_await HideCurrentPage();
  if (!page || page->IsDying()) throw CancelledError();  // the screens were reset meanwhile
  _currentPage = page;
  _uiService->TriggerOnPageChanged(page);
  _analyticsController->TrackShowPageEvent(*page);
  co_await page->Show();
  co_return page;
}

Task<> PageController::HidePageAsync() {
  co_await _switches->WaitAsync();
  const Subscription turn([switches = _switches] { switches->Release(); });
  co_await HideCurrentPage();
}

Task<> PageController::HideCurrentPage() {
  // Emptied before the hide, so CurrentPage gives nothing while the old page leaves.
  const Ref<AUIView> page = std::exchange(_currentPage, {});
  if (!page) co_return;
  co_await _instantiator->HideAndUnload(page);
  if (page) _analyticsController->TrackHidePageEvent(*page);
}

}  // namespace vantor
