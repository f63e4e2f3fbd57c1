#pragma once

#include "devtools/console/LogList.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Button;
class CanvasGroup;
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace vantor {

class DropdownHandler;
class LogSystem;

// Sends the log to a channel or a person of the team's chat: as messages, or as a file.
class LogSharing : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void ShareLogsPopupRequest();
  void CancelShareLogs();
  void ShareLogsWithText() { Begin(false); }
  void ShareLogsWithFile() { Begin(true); }

  // The text in pieces that the service takes.
  static std::vector<std::string> ListSeparation(std::string_view logs);

  void OnWake() override;

 private:
  struct Share;
  void Begin(bool asFile);
  engine::Task<> Run(std::shared_ptr<Share> share);
  static engine::Task<> FindUser(std::shared_ptr<Share> share);
  static engine::Task<> PostSummary(std::shared_ptr<Share> share);
  static engine::Task<> PostLogs(std::shared_ptr<Share> share);
  static engine::Task<> UploadLogs(std::shared_ptr<Share> share);
  engine::Task<> LockShareButton();
  void ShowResult(const Share& share, const std::string& error);

  engine::Ref<DropdownHandler> dropdownHandler;
  engine::Ref<engine::CanvasGroup> validationPopupRequest;
  engine::Ref<engine::Button> shareButton;
  engine::Ref<engine::SceneObject> validationPopup;
  engine::Ref<engine::Image> statusImage;
  engine::Ptr<engine::Sprite> successImage, failureImage;
  engine::Ref<engine::Label> textPopupStatus, textPopup;
  engine::Ref<LogSystem> _console;
  engine::Task<> _result;
};

}  // namespace vantor
