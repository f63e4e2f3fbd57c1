/*
 * Draws the frame statistics of PerformanceStatsService as text and bars, anew in each frame while
 * the panel is unfolded. PerformanceStatsUI picks the statistics its mode asks for and passes them
 * to ShowStats, which finds or creates the SceneStatsUI of that scene name. That view fills its
 * labels and hands each FpsGroupUI its share of the time. Clearing goes the other way, from a view
 * or the panel to the service. A view needs Init once before UpdateStats, as Init creates its
 * bars.
 */
#include "devtools/overlays/PerformanceStatsUI.h"

#include <algorithm>
#include <cmath>

#include "core/values/ColorExtensions.h"
#include "devtools/overlays/PerformanceStatsService.h"
#include "engine/base/Format.h"
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Format;

void PerformanceStatsHud::Describe(engine::TypeBuilder& type) {
  type.Class<PerformanceStatsHud>("Game.Core.Performance.PerformanceStatsHud").Base<AUIView>();
}

// --- a group of frame rates ---

void FpsGroupUI::Describe(engine::TypeBuilder& type) {
  type.Class<FpsGroupUI>("Game.Core.Performance.FpsGroupUI")
      .Base<Component>()
      .Field("_groupNameText", &FpsGroupUI::_groupNameText)
      .Option("Required")
      .Field("_fractionText", &FpsGroupUI::_fractionText)
      .Option("Required")
      .Field("_bar", &FpsGroupUI::_bar)
      .Option("Required");
}

void FpsGroupUI::Init(const std::string& groupName) { _groupNameText->SetText(groupName); }

// A share outside the range is either no share at all, shown as a dash when negative or not
// finite, or is cut to 100% when above 1. Less than 0.05% would be rounded to 0 by the format, so
// it gets a text of its own that tells it from a true zero.
std::string FpsGroupUI::FractionText(float fraction) {
  if (!std::isfinite(fraction) || fraction < 0) return "-";
  const float percent = std::min(fraction, 1.f) * 100;
  return percent > 0 && percent < 0.05f ? ">0.0%" : Format("{0:0.#}%", percent);
}

void FpsGroupUI::SetFraction(float fraction) {
  _fractionText->SetText(FractionText(fraction));
  // The finite check comes before the clamp, so that the anchors never receive NaN or infinity.
  // The right anchor then carries the share: 0.25 lets the bar reach a quarter of the way across
  // its parent.
  const float shown = std::isfinite(fraction) ? engine::Clamp01(fraction) : 0;
  _bar->SetAnchors({0, 0}, {shown, 1});
}

// --- a scene ---

void SceneStatsUI::Describe(engine::TypeBuilder& type) {
  type.Class<SceneStatsUI>("Game.Core.Performance.SceneStatsUI")
      .Base<Component>()
      .Field("_sceneNameText", &SceneStatsUI::_sceneNameText)
      .Option("Required")
      .Field("_mainStatsText", &SceneStatsUI::_mainStatsText)
      .Option("Required")
      .Field("_longestFramesText", &SceneStatsUI::_longestFramesText)
      .Option("Required")
      .Field("_maxLongestFramesCount", &SceneStatsUI::_maxLongestFramesCount)
      .Field("_fpsGroupPrefab", &SceneStatsUI::_fpsGroupPrefab)
      .Option("Required")
      .Field("_fpsGroupsContainer", &SceneStatsUI::_fpsGroupsContainer)
      .Option("Required")
      .Field("_useColors", &SceneStatsUI::_useColors)
      .Field("_maxBadFpsLimit", &SceneStatsUI::_maxBadFpsLimit)
      .Field("_badFpsColor", &SceneStatsUI::_badFpsColor)
      .Field("_maxCautionFpsLimit", &SceneStatsUI::_maxCautionFpsLimit)
      .Field("_cautionFpsColor", &SceneStatsUI::_cautionFpsColor)
      .Field("_goodFpsColor", &SceneStatsUI::_goodFpsColor)
      .Operation("Clear", &SceneStatsUI::Clear);
}

// Call it once for each view, since a second call would append another set of bars. They are
// stored in the order of the groups, and UpdateStats relies on that when it uses the position of a
// bar as the number of its group.
void SceneStatsUI::Init(const PerformanceStats& stats) {
  _sceneName = stats.Scene();
  _sceneNameText->SetText(_sceneName);
  for (int i = 0; i < PerformanceStats::kGroups; ++i) {
    _fpsGroups.push_back(engine::SceneObject::Instantiate(*_fpsGroupPrefab, _fpsGroupsContainer.Get()));
    _fpsGroups.back()->Init(stats.GetPercentileRange(i).name);
  }
}

void SceneStatsUI::UpdateStats(const PerformanceStats& stats) {
  _sceneNameText->SetColor(GetColor(stats.AvgFps()));
  _mainStatsText->SetText("min: " + HighlightFps(stats.MinFps()) + ", max: " + HighlightFps(stats.MaxFps()) +
                          ", avg: " + HighlightFps(stats.AvgFps()));
  for (size_t i = 0; i < _fpsGroups.size(); ++i) {
    _fpsGroups[i]->SetFraction(stats.GetPercentileRange(static_cast<int>(i)).timeFraction);
  }
  // The first line break belongs to the heading, so the list of frames starts on a line of its
  // own.
  _longestFramesText->SetText(Format("Top {0} slowest frames (ms): \n", _maxLongestFramesCount) +
                              stats.SlowestFramesText(static_cast<size_t>(_maxLongestFramesCount)));
}

// Drops the data in the service only. The view itself stays and keeps its name, by which later
// statistics of the scene find it again.
void SceneStatsUI::Clear() { _performanceStatsService->ClearSceneData(_sceneName); }

// Each limit belongs to the better side. With 30 and 50, a rate of 29.9 is bad, 30 is caution and
// 50 is good. The limit for bad is tested first, so it should not lie above the one for caution.
engine::Color SceneStatsUI::GetColor(float fps) const {
  if (!_useColors) return engine::kWhite;
  if (fps < _maxBadFpsLimit) return _badFpsColor;
  return fps < _maxCautionFpsLimit ? _cautionFpsColor : _goodFpsColor;
}

// The color goes into the text as a tag, since one label holds three rates that may each need
// another color.
std::string SceneStatsUI::HighlightFps(float fps) const {
  const std::string text = Format("{0:0.#}", fps);
  return _useColors ? "<color=#" + ToHexadecimal(GetColor(fps), false) + ">" + text + "</color>" : text;
}

// --- the panel ---

void PerformanceStatsUI::Describe(engine::TypeBuilder& type) {
  // The serialized _defaultMode is stored in _mode itself, so the setting is the mode at the start
  // and SwitchMode moves on from there.
  type.Class<PerformanceStatsUI>("Game.Core.Performance.PerformanceStatsUI")
      .Base<Component>()
      .Field("_foldoutedContainer", &PerformanceStatsUI::_foldoutedContainer)
      .Option("Required")
      .Field("_statsContainer", &PerformanceStatsUI::_statsContainer)
      .Option("Required")
      .Field("_statsPrefab", &PerformanceStatsUI::_statsPrefab)
      .Option("Required")
      .Field("_sceneStatsContainer", &PerformanceStatsUI::_sceneStatsContainer)
      .Option("Required")
      .Field("_modeText", &PerformanceStatsUI::_modeText)
      .Option("Required")
      .Field("_defaultMode", &PerformanceStatsUI::_mode)
      .Field("_scrollRect", &PerformanceStatsUI::_scrollRect)
      .Option("Required")
      .Operation("Show", &PerformanceStatsUI::Show)
      .Operation("Hide", &PerformanceStatsUI::Hide)
      .Operation("SwitchMode", &PerformanceStatsUI::SwitchMode)
      .Operation("ClearAll", &PerformanceStatsUI::ClearAll);
}

void PerformanceStatsUI::OnWake() {
  // The mode came from the stored fields without passing through SetMode, so the caption and the
  // scroll view are brought into line with it here.
  SetMode(_mode);
  Hide();
}

// Exactly one of the two containers is active after this. OnFrame reads the state of the second to
// learn whether the panel is unfolded, so no separate flag is kept.
void PerformanceStatsUI::ChangeVisibility(bool visible) {
  _foldoutedContainer->SetActive(!visible);
  _statsContainer->SetActive(visible);
}

void PerformanceStatsUI::SetMode(Mode mode) {
  // Indexed by the value of the mode, so the names must keep the order of the enum.
  static constexpr const char* kNames[] = {"Current Scene", "Aggregated", "All Scenes"};
  _mode = mode;
  _modeText->SetText(kNames[static_cast<int>(mode)]);
  _scrollRect->SetVerticalNormalizedPosition(1);
  // Only the list of all scenes holds several views at once. The other modes show a single one,
  // and the position is reset above so that it isn't left scrolled away.
  _scrollRect->SetEnabled(mode == Mode::AllScenes);
}

void PerformanceStatsUI::ClearAll() {
  _performanceStatsService->ClearAllData();
  // The list is emptied before the objects are destroyed, so no later search can meet a dead view.
  // The next unfolded frame creates the views it needs again.
  for (const auto& view : std::exchange(_sceneStatsUIs, {})) engine::Destroy(engine::Ref(&view->Owner()));
}

void PerformanceStatsUI::OnFrame() {
  // Folded up, the panel costs no search and no text, while the service goes on measuring.
  if (!_statsContainer->IsActiveSelf()) return;
  const PerformanceStatsService& service = *_performanceStatsService;
  if (_mode != Mode::AllScenes) {
    const SceneStatsUI& shown =
        ShowStats(_mode == Mode::AggregatedOnly ? service.AggregatedStats() : service.CurrentSceneStats());
    // Views of other scenes are switched off, not destroyed, so changing the mode or the scene can
    // use them again. ShowStats has switched on the one to be seen.
    for (const auto& view : _sceneStatsUIs) view->Owner().SetActive(view.Get() == &shown);
  } else {
    for (const PerformanceStats& stats : service.AllStats()) ShowStats(stats);
    // Each call moves a view to the front, so the last one wins: the total ends up first, the
    // current scene second and the others behind. The current scene gets a view even when the
    // service has no entry for it.
    ShowStats(service.CurrentSceneStats()).Transform().SetSiblingIndex(0);
    ShowStats(service.AggregatedStats()).Transform().SetSiblingIndex(0);
  }
}

SceneStatsUI& PerformanceStatsUI::ShowStats(const PerformanceStats& stats) {
  auto view = std::ranges::find(_sceneStatsUIs, stats.Scene(), [](const auto& one) { return one->SceneName(); });
  if (view == _sceneStatsUIs.end()) {
    // The search stopped at the end, so this appends. The vector may move its elements, and view
    // must be set to the returned iterator before it is used below.
    view = _sceneStatsUIs.insert(view, engine::SceneObject::Instantiate(*_statsPrefab, _sceneStatsContainer.Get()));
    (*view)->Init(stats);
  }
  (*view)->Owner().SetActive(true);
  (*view)->UpdateStats(stats);
  return **view;
}

}  // namespace vantor
