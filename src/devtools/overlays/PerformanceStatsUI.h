/*
 * Shows frame rates over the game in three layers: a panel, a block for each set of statistics and
 * a bar for each group of rates. Statistics pass down through them by const reference, and the
 * blocks keep only the scene name, which serves as their key. Both the panel and the blocks reach
 * the service through CachedService, to read from it or to clear it.
 */
#pragma once

#include "core/services/ServicesManager.h"
#include "devtools/overlays/PerformanceStats.h"
#include "engine/base/Math.h"
#include "ui/views/Views.h"

namespace engine {
class Label;
class ScrollView;
}  // namespace engine

namespace vantor {

class PerformanceStatsService;

// Names the prefab of the HUD. The console command creates this config with its defaults when it
// shows the panel.
struct PerformanceStatsHudConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "PerformanceStatsHud"; }
  bool IsReusable() const override { return true; }
};
class PerformanceStatsHud : public ZelTweenAnimatedHUDView<PerformanceStatsHudConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
};

// How much of the time had frame rates of a group.
class FpsGroupUI : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(const std::string& groupName);
  void SetFraction(float fraction);
  static std::string FractionText(float fraction);

 private:
  engine::Ref<engine::Label> _groupNameText, _fractionText;
  // Its anchors are set from the share, so its width follows that of its parent.
  engine::Ref<engine::RectTransform> _bar;
};

// One block of figures, for a scene or for the total, which differ here only in their name.
class SceneStatsUI : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(const PerformanceStats& stats);
  void UpdateStats(const PerformanceStats& stats);
  const std::string& SceneName() const { return _sceneName; }
  void Clear();

 private:
  engine::Color GetColor(float fps) const;
  std::string HighlightFps(float fps) const;

  engine::Ref<engine::Label> _sceneNameText, _mainStatsText, _longestFramesText;
  // Serves both as the number in the heading and as the limit for the frames listed under it.
  int _maxLongestFramesCount = 5;
  engine::Ref<FpsGroupUI> _fpsGroupPrefab;
  engine::Ref<engine::RectTransform> _fpsGroupsContainer;
  bool _useColors = true;
  // In frames per second; used only while _useColors is set, otherwise the text is white.
  float _maxBadFpsLimit = 30, _maxCautionFpsLimit = 50;
  engine::Color _badFpsColor, _cautionFpsColor, _goodFpsColor;
  std::vector<engine::Ref<FpsGroupUI>> _fpsGroups;
  std::string _sceneName;
  CachedService<PerformanceStatsService> _performanceStatsService;
};

// The frame rates of this scene, of all together or of each. Folded up at first.
class PerformanceStatsUI : public engine::Component {
 public:
  ENGINE_NESTED_ENUM(Mode, CurrentSceneOnly, AggregatedOnly, AllScenes);
  static void Describe(engine::TypeBuilder& type);

  void Show() { ChangeVisibility(true); }
  void Hide() { ChangeVisibility(false); }
  // Steps through 0, 1, 2 and back to 0. The 3 is the number of modes and has to grow with the
  // enum, as do the names in SetMode.
  void SwitchMode() { SetMode(static_cast<Mode>((static_cast<int>(_mode) + 1) % 3)); }
  void ClearAll();

  void OnWake() override;
  void OnFrame() override;

 private:
  void ChangeVisibility(bool visible);
  void SetMode(Mode mode);
  SceneStatsUI& ShowStats(const PerformanceStats& stats);

  engine::Ref<engine::SceneObject> _foldoutedContainer, _statsContainer;
  engine::Ref<SceneStatsUI> _statsPrefab;
  engine::Ref<engine::RectTransform> _sceneStatsContainer;
  engine::Ref<engine::Label> _modeText;
  Mode _mode = Mode::CurrentSceneOnly;
  engine::Ref<engine::ScrollView> _scrollRect;
  // At most one for each name, including those switched off at the moment. ClearAll empties it.
  std::vector<engine::Ref<SceneStatsUI>> _sceneStatsUIs;
  CachedService<PerformanceStatsService> _performanceStatsService;
};

}  // namespace vantor
