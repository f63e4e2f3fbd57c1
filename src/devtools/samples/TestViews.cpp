/*
 * Wires the buttons of the sample pages and popups to their closing. Each OnWake runs that of its
 * base view first and then adds the listeners. Pages close through the UI service, popups through
 * their own Close.
 */
#include "devtools/samples/TestViews.h"

#include "devtools/samples/UIServiceTestScript.h"
#include "engine/interface/Button.h"
#include "engine/types/Describe.h"
#include "ui/components/ButtonView.h"
#include "ui/views/UIService.h"

namespace vantor {

// --- pages ---

void ATestPage::Describe(engine::TypeBuilder& type) {
  type.Class<ATestPage>().Base<IPage>().Field("_closeButton", &ATestPage::_closeButton).Option("Required");
}
void TestGamePage::Describe(engine::TypeBuilder& type) { type.Class<TestGamePage>("TestGamePage").Base<ATestPage>(); }
void TestMenuPage::Describe(engine::TypeBuilder& type) { type.Class<TestMenuPage>("TestMenuPage").Base<ATestPage>(); }

void ATestPage::OnWake() {
  ZelTweenAnimatedPageView<GenericAssetConfig>::OnWake();
  _closeButton->onClick.Add(this, &ATestPage::Hide);
}

void ATestPage::Hide() {
  // The name is taken now and moved into the callback as a copy, so the callback needs nothing of
  // the page when it runs. It comes from the actual type, so each derived page logs its own.
  uiService->HidePage([name = std::string(Type().ShortName())] { UIServiceTestScript::Log(name + " hidden"); });
}

// --- popups ---

void TestPopup::Describe(engine::TypeBuilder& type) {
  type.Class<TestPopup>("TestPopup")
      .Base<IPopup>()
      .Field("_closeButton", &TestPopup::_closeButton)
      .Option("Required")
      .Field("_okButton", &TestPopup::_okButton)
      .Option("Required");
}

void TestPopup::OnWake() {
  ZelTweenAnimatedPopupView<GenericAssetConfig>::OnWake();
  _closeButton->OnClick.Add(this, &TestPopup::TriggerHide);
  // A pointer to a virtual method calls the override, so in TestPopupStack2 this button gives the
  // answer true without any wiring of its own.
  _okButton->OnClick.Add(this, &TestPopup::OnOkClicked);
}

void TestPopupStack2::Describe(engine::TypeBuilder& type) {
  type.Class<TestPopupStack2>("Samples.TestPopupStack2").Base<TestPopup>();
}

}  // namespace vantor
