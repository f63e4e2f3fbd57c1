/*
 * Runs the log console: it takes in what is logged, filters it and shows it as a list or as one
 * open message. Entries from any thread go into the queue of _logs, FillRoutine moves them into
 * the list at intervals, and OnFrame looks through the new ones a portion at a time.
 * _displayedLogs holds the indexes of the messages that pass the filter, and the scroll list fills
 * its cells from it through SetCell. Whatever changes the filter or clears the list must therefore
 * call UpdateViewport, which begins the search again.
 */
#include "devtools/console/LogSystem.h"

#include <cstring>

#include "backend/clients/ApplicationIdStatic.h"
#include "backend/identity/ApplicationIdService.h"
#include "core/objects/GameObjectExtensions.h"
#include "core/services/GetService.h"
#include "core/services/ServicesManagerEvents.h"
#include "devtools/console/LogTemplate.h"
#include "devtools/inspector/InGameEditorUI.h"
#include "engine/base/App.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/TextField.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Window.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

constexpr int kMostCounted = 999;
constexpr double kCopiedShownFor = 2;  // seconds of real time
// How much is looked through in a frame, in letters. A message takes some time besides its text.
constexpr size_t kConsideredPerFrame = 400'000;
// Without a filter text this alone counts, which makes 20'000 messages a frame. With one, a
// message of 480 letters costs 500, which makes 800.
constexpr size_t kCostOfMessage = 20;

}  // namespace

void LogFamilyToggle::Describe(engine::TypeBuilder& type) {
  type.Class<LogFamilyToggle>()
      .Field("background", &LogFamilyToggle::background)
      .Option("Required")
      .Field("icon", &LogFamilyToggle::icon)
      .Option("Required")
      .Field("count", &LogFamilyToggle::count)
      .Option("Required");
}

void LogSystem::Describe(engine::TypeBuilder& type) {
  type.Class<LogSystem>("Zelkor.InGame.Editor.LogSystem")
      .Base<Component>()
      .Field("recyclableScrollRect", &LogSystem::recyclableScrollRect)
      .Option("Required")
      .Field("filterText", &LogSystem::filterText)
      .Option("Required")
      .Field("resetFilterText", &LogSystem::resetFilterText)
      .Option("Required")
      .Field("toggles", &LogSystem::_toggles)
      .Field("playPauseImage", &LogSystem::playPauseImage)
      .Option("Required")
      .Field("playSprite", &LogSystem::playSprite)
      .Field("pauseSprite", &LogSystem::pauseSprite)
      .Field("versionBuildInfo", &LogSystem::versionBuildInfo)
      .Option("Required")
      .Field("clearLogsRequest", &LogSystem::clearLogsRequest)
      .Option("Required")
      .Field("copyTextPopup", &LogSystem::copyTextPopup)
      .Option("Required")
      .Field("logDetailView", &LogSystem::logDetailView)
      .Option("Required")
      .Field("detailedLogType", &LogSystem::detailedLogType)
      .Option("Required")
      .Field("logDetail", &LogSystem::logDetail)
      .Option("Required")
      .Field("showTime", &LogSystem::showTime)
      .Field("_routineDelay", &LogSystem::_routineDelay)
      .Operation("FilterText", &LogSystem::FilterText)
      .Operation("ResetFilterText", &LogSystem::ResetFilterText)
      .Operation("FilterLogType", &LogSystem::FilterLogType, {"family"})
      .Operation("BackToConsole", &LogSystem::BackToConsole)
      .Operation("CopyToClipboard", &LogSystem::CopyToClipboard)
      .Operation("ClearLogsPopupRequest", &LogSystem::ClearLogsPopupRequest)
      .Operation("CancelClearLogs", &LogSystem::CancelClearLogs)
      .Operation("ClearLogs", &LogSystem::ClearLogs)
      .Operation("StopRestartCoroutine", &LogSystem::StopRestartCoroutine);
}

// Whatever is neither Log nor Warning gets the colour of errors.
engine::Color LogSystem::ColorOf(LogFamily family) {
  if (family == LogFamily::Log) return ColorFromBytes(235, 235, 235);
  return family == LogFamily::Warning ? ColorFromBytes(255, 199, 0) : ColorFromBytes(255, 1, 62);
}

void LogSystem::OnWake() {
  const auto canvas = GetInParents<InGameEditorUI>();
  canvas->OnShown.Add(this, &LogSystem::FilterText);
  canvas->OnLogShown.Add(this, &LogSystem::UpdateViewport);
  canvas->OnHidden.Add(this, &LogSystem::Hide);
  ServicesManagerEvents::OnServicesInitialized().Add(this, &LogSystem::ShowVersion);
  // The services may have been ready before this object woke, and then the event alone wouldn't be
  // enough.
  if (ServicesManager::Instance().IsInitialized()) ShowVersion();
  UpdateToggles();
}

void LogSystem::OnStart() { recyclableScrollRect->Initialize(engine::Ref<IScrollListDataSource>(this)); }

void LogSystem::ShowVersion() {
  if (!TryGetService<ApplicationIdService>()) return;
  versionBuildInfo->SetText("v" + ApplicationIdStatic::Version() + " (" +
                            std::to_string(ApplicationIdStatic::BuildNumber()) + ")");
}

// --- what comes in ---

void LogSystem::OnEnable() {
  // The handler holds _logs and not this, because it runs on the thread that logs; it touches
  // nothing else of the component.
  _hearing = engine::App::Current().Console().OnEntryThreaded.Subscribe(
      [logs = _logs](const engine::LogEntry& entry) { logs->Capture(entry); });
  // A pause outlasts disabling. Messages are still captured then, but they wait in the queue.
  if (!_isPaused) _filling = StartRoutine(&LogSystem::FillRoutine);
}
void LogSystem::OnDisable() { _hearing.Dispose(); }

engine::Task<> LogSystem::FillRoutine() {
  while (true) {
    co_await engine::RealSeconds(_routineDelay);
    // Only the counts are renewed here. OnFrame finds the new messages by itself, since
    // _considered is now behind the count.
    if (_logs->MoveAll()) UpdateToggles();
  }
}

// Pausing stops the moving, not the capturing: what is logged meanwhile appears together after
// resuming, once the delay has passed.
void LogSystem::StopRestartCoroutine() {
  _isPaused = !_isPaused;
  playPauseImage->SetSprite(_isPaused ? playSprite : pauseSprite);
  if (_isPaused) {
    StopRoutine(_filling);
  } else {
    _filling = StartRoutine(&LogSystem::FillRoutine);
  }
}

// --- what is seen ---

void LogSystem::FilterText() {
  resetFilterText->SetActive(!filterText->Text().empty());
  // A filter text applies to the messages that are there now. With 50 of them, indexes 0 to 49 are
  // searched, and later ones stay hidden until this runs again. Without a text the limit has no
  // effect.
  _filtered = _logs->Count();
  UpdateViewport();
}

void LogSystem::ResetFilterText() { filterText->SetText(""); }

void LogSystem::FilterLogType(LogFamily family) {
  bool& isSelected = _toggles[family].isSelected;
  isSelected = !isSelected;
  UpdateToggles();
  UpdateViewport();
}

void LogSystem::UpdateToggles() {
  for (const auto& [family, toggle] : _toggles.Pairs()) {
    const bool isOn = toggle.isSelected;
    toggle.background->SetColor(isOn ? ColorFromBytes(33, 34, 37) : ColorFromBytes(45, 46, 50));
    toggle.icon->SetColor(isOn ? ColorOf(family) : ColorFromBytes(102, 102, 102));
    toggle.count->SetColor(isOn ? engine::kWhite : ColorFromBytes(125, 123, 123));
    const int count = _logs->Count(family);
    // 999 is shown as it is, 1000 and more as "999+".
    toggle.count->SetText(std::to_string(std::min(count, kMostCounted)) + (count > kMostCounted ? "+" : ""));
  }
}

void LogSystem::UpdateViewport() {
  _displayedLogs.clear();
  _considered = 0;
  OnFrame();
  // OnFrame repaints only when it has found something, so without this the old rows would remain
  // when nothing fits.
  if (_displayedLogs.empty()) recyclableScrollRect->RepaintItems();
}

// Goes on where the last frame stopped and appends what fits, so the indexes stay in rising order.
// Nothing happens when all messages have been considered or the list isn't active.
void LogSystem::OnFrame() {
  if (_considered == _logs->Count() || !recyclableScrollRect->Owner().IsActive()) return;
  const size_t before = _displayedLogs.size();
  // The cost is compared before each message, so even one that is longer than the whole budget
  // gets its turn.
  for (size_t cost = 0; _considered < _logs->Count() && cost < kConsideredPerFrame; ++_considered) {
    const CapturedLog& log = *_logs->All()[static_cast<size_t>(_considered)];
    if (IsDisplayed(log)) _displayedLogs.push_back(_considered);
    cost += kCostOfMessage + (filterText->Text().empty() ? 0 : log.description.size());
  }
  if (_displayedLogs.size() != before) recyclableScrollRect->RepaintItems();
}

bool LogSystem::IsDisplayed(const CapturedLog& log) const {
  if (!_toggles[log.Family()].isSelected) return false;
  const std::string& text = filterText->Text();
  // Upper and lower case are the same here, and the stack trace is searched along with the
  // message.
  return text.empty() || (log.index < _filtered && strcasestr(log.description.c_str(), text.c_str()) != nullptr);
}

void LogSystem::SetCell(engine::Transform& cell, int index) {
  // The index counts the rows shown, not the messages: with 2, 5 and 9 displayed, row 1 is message
  // 5.
  const CapturedLog& log = *_logs->All()[static_cast<size_t>(_displayedLogs[static_cast<size_t>(index)])];
  cell.Get<LogTemplate>()->SetLog(log, TimeBefore(log), *_toggles[log.Family()].icon, index % 2 == 0);
}

// --- one message ---

void LogSystem::ShowLogDetails(int index) {
  BackToConsole();
  _openLog = _logs->All()[static_cast<size_t>(index)];
  const LogFamily family = _openLog->Family();
  detailedLogType->SetSprite(_toggles[family].icon->Sprite());
  detailedLogType->SetColor(ColorOf(family));
  logDetailView->Owner().SetActive(true);

  const std::string text = TimeBefore(*_openLog) + _openLog->description;
  bool isEven = true;
  // One row for each line. After the last line break find returns npos, substr takes all that is
  // left, and the loop ends. A break at the very end gives one more, empty row.
  for (size_t begin = 0, end = 0; end != text.npos; begin = end + 1, isEven = !isEven) {
    end = text.find('\n', begin);
    const auto row = engine::SceneObject::Instantiate(*logDetail, logDetailView->Content().Get());
    row->SetText(text.substr(begin, end - begin), isEven);
  }
  logDetailView->SetVerticalNormalizedPosition(1);
}

void LogSystem::BackToConsole() {
  for (const auto& row : GetChildren(logDetailView->Content()->Owner())) engine::Destroy(row);
  logDetailView->Owner().SetActive(false);
  // From here on there is nothing to copy, and LogSharing sends the whole list instead of one
  // message.
  _openLog.reset();
}

void LogSystem::CopyToClipboard() {
  if (!_openLog) return;
  engine::Window::Current().SetClipboard(TimeBefore(*_openLog) + _openLog->description);
  // Copying again starts the time of the popup anew.
  StopRoutine(_copied);
  _copied = StartRoutine(ShowForAMoment, copyTextPopup, kCopiedShownFor);
}

// --- clearing ---

void LogSystem::ClearLogsPopupRequest() {
  if (_logs->Count() > 0) clearLogsRequest->SetActive(true);
}
void LogSystem::CancelClearLogs() { clearLogsRequest->SetActive(false); }

void LogSystem::ClearLogs() {
  CancelClearLogs();
  BackToConsole();
  // The displayed indexes point into this list, so UpdateViewport has to follow before a cell is
  // filled again. A share that is under way keeps its own copy.
  _logs->Clear();
  _filtered = 0;
  UpdateToggles();
  UpdateViewport();
}

// Runs when the editor is hidden, so that it opens with the list the next time and not with an old
// message or question.
void LogSystem::Hide() {
  BackToConsole();
  CancelClearLogs();
}

}  // namespace vantor
