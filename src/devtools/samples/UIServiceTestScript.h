#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {
class Button;
}

namespace vantor {

class UIService;

// Shows how screens use the UI service, with a line in the log for each step. The buttons react once all services have
// started.
class UIServiceTestScript : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  static void Log(const std::string& message);  // with the number of the frame

  void OnWake() override;

 private:
  void OnServicesInitialized();
  void OnSetGamePageButtonClicked();
  void OnSetMenuPageButtonClicked();
  engine::Task<> SetMenuPage();
  void OnOpenPopup2Clicked() { OpenPopup("TestPopupQueue"); }
  void OnOpenPopup4Clicked() { OpenPopup("TestPopupQueue2"); }
  void OpenPopup(const std::string& address);

  engine::Ref<engine::Button> openPopup2Button, openPopup4Button, setGamePageButton, setMenuPageButton;
  engine::Ref<UIService> _uiService;
};

}  // namespace vantor
