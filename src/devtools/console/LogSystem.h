#pragma once

#include "core/values/EnumArray.h"
#include "devtools/console/LogList.h"
#include "ui/lists/RecyclingScrollList.h"

namespace engine {
class Graphic;
class Image;
class Label;
class Sprite;
class TextField;
}  // namespace engine

namespace vantor {

class LogTemplate;

// What tells of a kind of messages, and switches it on and off.
struct LogFamilyToggle {
  static void Describe(engine::TypeBuilder& type);
  engine::Ref<engine::Graphic> background;
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> count;
  bool isSelected = true;
};

// The editor's view of the log. It keeps every message until developers clear them, and finds those that they look for
// little by little, so that no frame is late however many there are.
class LogSystem : public engine::Component, public IScrollListDataSource {
 public:
  static void Describe(engine::TypeBuilder& type);
  static engine::Color ColorOf(LogFamily family);

  const LogList& Logs() const { return *_logs; }
  // The one whose details are seen, if any.
  const std::shared_ptr<const CapturedLog>& OpenLog() const { return _openLog; }

  // Messages that come later stay away until the filter is applied again.
  void FilterText();
  void ResetFilterText();
  void FilterLogType(LogFamily family);
  void UpdateViewport();

  void ShowLogDetails(int index);
  void BackToConsole();
  void CopyToClipboard();

  void ClearLogsPopupRequest();
  void CancelClearLogs();
  void ClearLogs();
  // Meanwhile the list stands still, and messages wait.
  void StopRestartCoroutine();

  int GetItemCount() const override { return static_cast<int>(_displayedLogs.size()); }
  void SetCell(engine::Transform& cell, int index) override;

  void OnWake() override;
  void OnEnable() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDisable() override;

 private:
  engine::Task<> FillRoutine();
  bool IsDisplayed(const CapturedLog& log) const;
  std::string TimeBefore(const CapturedLog& log) const { return showTime ? log.Time() + " " : ""; }
  void UpdateToggles();
  void ShowVersion();
  void Hide();

  engine::Ref<RecyclingScrollList> recyclableScrollRect;
  engine::Ref<engine::TextField> filterText;
  engine::Ref<engine::SceneObject> resetFilterText;
  EnumArray<LogFamilyToggle, LogFamily> _toggles;
  engine::Ref<engine::Image> playPauseImage;
  engine::Ptr<engine::Sprite> playSprite, pauseSprite;
  engine::Ref<engine::Label> versionBuildInfo;
  engine::Ref<engine::SceneObject> clearLogsRequest, copyTextPopup;
  engine::Ref<engine::ScrollView> logDetailView;
  engine::Ref<engine::Image> detailedLogType;
  engine::Ref<LogTemplate> logDetail;
  bool showTime = true;
  float _routineDelay = 1;  // seconds of real time

  const std::shared_ptr<LogList> _logs = std::make_shared<LogList>();  // threads that log keep it
  engine::Subscription _hearing;
  std::vector<int> _displayedLogs;  // by index, the oldest first
  int _considered = 0;              // so many were compared with the filters
  int _filtered = 0;                // so many were there when the text was applied
  std::shared_ptr<const CapturedLog> _openLog;
  bool _isPaused = false;
  engine::Task<> _filling, _copied;
};

}  // namespace vantor
