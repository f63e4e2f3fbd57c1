/*
 * Drives the UI service from four buttons and logs what comes back. OnWake disables the buttons
 * and waits for the event that the services are ready; its handler fetches the UI service and
 * enables them. From then on a click sets a page, with a callback or in a coroutine, or queues a
 * popup whose config reports each stage of showing and hiding.
 */
#include "devtools/samples/UIServiceTestScript.h"

#include "core/services/GetService.h"
#include "core/services/ServicesManagerEvents.h"
#include "devtools/samples/TestViews.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/interface/Button.h"
#include "engine/types/Describe.h"
#include "ui/views/UIService.h"

namespace vantor {

namespace {

// Success means that the reference to the view isn't null.
void LogLoaded(const std::string& what, const engine::Ref<AUIView>& view) {
  UIServiceTestScript::Log(engine::Format("{0} loaded! Success? {1}", what, static_cast<bool>(view)));
}

}  // namespace

void UIServiceTestScript::Describe(engine::TypeBuilder& type) {
  type.Class<UIServiceTestScript>("UIServiceTestScript")
      .Base<Component>()
      .Field("openPopup2Button", &UIServiceTestScript::openPopup2Button)
      .Option("Required")
      .Field("openPopup4Button", &UIServiceTestScript::openPopup4Button)
      .Option("Required")
      .Field("setGamePageButton", &UIServiceTestScript::setGamePageButton)
      .Option("Required")
      .Field("setMenuPageButton", &UIServiceTestScript::setMenuPageButton)
      .Option("Required");
}

void UIServiceTestScript::Log(const std::string& message) {
  engine::LogInfo(engine::Format("[{0}] {1}", engine::Time().frame, message));
}

void UIServiceTestScript::OnWake() {
  // Listeners are added at once, but the buttons stay disabled because _uiService is still null
  // and the actions use it unchecked.
  const auto bind = [this](engine::Button& button, void (UIServiceTestScript::*action)()) {
    button.SetInteractable(false);
    button.onClick.Add(this, action);
  };
  bind(*openPopup2Button, &UIServiceTestScript::OnOpenPopup2Clicked);
  bind(*openPopup4Button, &UIServiceTestScript::OnOpenPopup4Clicked);
  bind(*setGamePageButton, &UIServiceTestScript::OnSetGamePageButtonClicked);
  bind(*setMenuPageButton, &UIServiceTestScript::OnSetMenuPageButtonClicked);
  ServicesManagerEvents::OnServicesInitialized().Add(this, &UIServiceTestScript::OnServicesInitialized);
}

void UIServiceTestScript::OnServicesInitialized() {
  // Removes itself first, so the setup is done once even if the event is raised again.
  ServicesManagerEvents::OnServicesInitialized().Remove(this, &UIServiceTestScript::OnServicesInitialized);
  Log("Services Initialized");
  // Must come before the loop, as an enabled button may call the service.
  _uiService = GetService<UIService>();
  for (const auto& button : {openPopup2Button, openPopup4Button, setGamePageButton, setMenuPageButton}) {
    button->SetInteractable(true);
  }
}

// A callback hears of the page.
void UIServiceTestScript::OnSetGamePageButtonClicked() {
  Log("Setting Game Page");
  _uiService->SetPage<TestGamePage>(engine::New<GenericAssetConfig>("TestGamePage", true),
                                    [](const auto& page) { LogLoaded("Test Game Page", page); });
}

// The same in a coroutine.
void UIServiceTestScript::OnSetMenuPageButtonClicked() { StartRoutine(&UIServiceTestScript::SetMenuPage).Forget(); }
engine::Task<> UIServiceTestScript::SetMenuPage() {
  Log("Setting Menu Page");
  const auto config = engine::New<GenericAssetConfig>("TestMenuPage", true);
  // The coroutine pauses here until the page is there or has failed, and logs afterwards. The
  // config is a local of the coroutine and so lives across the wait.
  LogLoaded("Test Menu Page", co_await _uiService->SetPageAsync<TestMenuPage>(config));
}

void UIServiceTestScript::OpenPopup(const std::string& address) {
  const auto config = engine::New<GenericAssetConfig>(address, true);
  // The listeners are added before the popup is queued, so that not even the first stage is
  // missed.
  config->OnShowStarted.Add([] { Log("OnShowStarted"); });
  config->OnShowEnded.Add([] { Log("OnShowEnded"); });
  config->OnHideStarted.Add([] { Log("OnHideStarted"); });
  config->OnHideEnded.Add([] { Log("OnHideEnded"); });
  // The address is captured as a copy. The parameter refers to a temporary string of the click
  // handler, which is gone if the callback runs later.
  _uiService->EnqueuePopup<TestPopup>(config, [address](const auto& popup) { LogLoaded(address, popup); });
}

}  // namespace vantor
