/*
 * Sets up the parts that show pages, popups and HUDs, and takes them down again. Initialization
 * binds the other services, finds or loads the root canvas, and then builds the controllers, which
 * share that canvas and one instantiator. The calls in the header pass straight through to these
 * controllers, so they need an initialization that got that far. Once it's done, each analytics
 * event is also given the current page and popup.
 */
#include "ui/views/UIService.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "core/async/MainThreadExecutor.h"
#include "core/services/ServicesManager.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsObject.h"
#include "framework/analytics/AnalyticsService.h"
#include "session/tracker/SessionTrackerService.h"
#include "ui/views/AAssetConfig.h"
#include "ui/views/Instantiator.h"
#include "ui/views/UIRoot.h"
#include "ui/views/UIServiceSettings.h"
#include "ui/views/UiAnalyticsController.h"

namespace vantor {

using namespace engine;

namespace {

constexpr const char* UI_ROOT_ADDRESS = "UIRoot_Template";

// Takes both arguments by value, because the coroutine outlives the call that starts it. If the
// task fails or is cancelled, the await throws and the callback isn't called.
Task<> CallAfter(Task<> task, std::function<void()> callback) {
  co_await task;
  if (callback) callback();
}

}  // namespace

void UIService::Describe(TypeBuilder& type) { type.Class<UIService>("Zelkor.UI.UIService").Base<IService>(); }
UIService::UIService() = default;
UIService::~UIService() = default;

// These are the services that AsyncInit binds; a new one bound there belongs in this list too, so
// that it is ready first.
std::vector<const TypeInfo*> UIService::GetDependencyClasses() const {
  return ServiceTypes<AnalyticsService, MainThreadExecutor, SessionTrackerService>();
}

Task<ServiceInitializationResponse> UIService::AsyncInit() {
  const Ptr<UIServiceSettings> settings = UIServiceSettings::Instance();
  // Counts as success, but the controllers stay null: nothing may be asked of pages, HUDs or
  // popups then.
  if (!settings->CreateUIRoot()) co_return ServiceInitializationResponse::Success;
  Ref<SessionTrackerService> sessionTracker;
  BindService(_analyticsService);
  BindService(_mainThreadExecutor);
  BindService(sessionTracker);

  // A root that is already in the scene is preferred, and the template is loaded only when there
  // is none.
  _uiRoot = SceneWorld::Current().FindFirst<UIRoot>();
  if (!_uiRoot) {
    _uiRoot = co_await AddressableAssetsUtility::InstantiateAssetAsync<UIRoot>(UI_ROOT_ADDRESS, {}, false);
  }
  // What is open stays so when scenes change.
  SceneWorld::Current().KeepForever(_uiRoot->Owner());

  const auto analytics = New<UiAnalyticsController>(_analyticsService, settings);
  const auto instantiator = New<Instantiator>(_mainThreadExecutor, Ref(this), sessionTracker);
  _popupController = New<PopupController>(_uiRoot, instantiator, analytics);
  _pageController = New<PageController>(_uiRoot, instantiator, Ref(this), analytics);
  _hudController = New<HUDController>(_uiRoot, instantiator);
  // Comes after the controllers are made, since the setter uses the popup and page controllers
  // without checking them.
  _analyticsService->AddEventContextSetter("UIService", {this, &UIService::SetEventContext});
  co_return ServiceInitializationResponse::Success;
}

// Each part is checked, so this also works when initialization stopped early or never ran. The
// controllers are reset but kept until the next initialization replaces them.
void UIService::ResetService() {
  if (_uiRoot) {
    _uiRoot->Owner().SetActive(false);  // its screens would look for the other services for the rest of this frame
    Destroy(&_uiRoot->Owner());
  }
  _uiRoot = {};
  if (_popupController) _popupController->Reset();
  if (_pageController) _pageController->Reset();
}

// Nobody awaits this task, so Forget lets it run on by itself.
void UIService::HidePage(std::function<void()> onDone) { CallAfter(HidePageAsync(), std::move(onDone)).Forget(); }

void UIService::HideHUD(Ref<AUIView> hud, std::function<void()> onDone) {
  CallAfter(HideHUDAsync(std::move(hud)), std::move(onDone)).Forget();
}

void UIService::TriggerOnPageChanged(const Ref<AUIView>& page) { OnPageChanged.Raise(engine::As<IPage>(page)); }

// Reads the state at the moment of the event and leaves out what isn't there: with just the sample
// test's page open, an event gets "menu" as "GenericPageView" and no "popup".
void UIService::SetEventContext(AnalyticsObject& analyticsObject) {
  if (const auto& config = _popupController->CurrentPopupConfig()) {
    AddParameter(analyticsObject.Parameters(), "popup", config->AnalyticsId());
  }
  if (const auto& page = _pageController->CurrentPage()) {
    AddParameter(analyticsObject.Parameters(), "menu", page->baseConfig->AnalyticsId());
  }
}

}  // namespace vantor
