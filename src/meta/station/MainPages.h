#pragma once

#include "ui/views/Views.h"

namespace vantor {

class ButtonView;
class StageSequenceView;
class StagesService;

struct MainPageConfig : AAssetConfig {
  bool IsReusable() const override { return false; }
};
struct MainChapterPageConfig : MainPageConfig {
  std::string PrefabAddress() const override { return "MainChapterPageView"; }
};
struct MainProgressPageConfig : MainPageConfig {
  std::string PrefabAddress() const override { return "MainProgressPageView"; }
};

// Where players are between two runs: the next stage, and the way there.
class AMainPageView : public ZelTweenAnimatedPageView<MainPageConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;

 protected:
  engine::Task<bool> Activate() override;

 private:
  void Play();

  float _secondsInView = 0;

  engine::Ref<ButtonView> _playButton;
  engine::Ref<StageSequenceView> _stageButtonHolder;
};

// Before the first stage of a chapter, above the navigation bar.
class MainChapterPageView : public AMainPageView {
 public:
  using Config = MainChapterPageConfig;
  static void Describe(engine::TypeBuilder& type);
};

// On the way through the chapter.
class MainProgressPageView : public AMainPageView {
 public:
  using Config = MainProgressPageConfig;
  static void Describe(engine::TypeBuilder& type);
};

struct MainPageHelper {
  // Ends when the run's scene is there and the page has gone.
  static engine::Task<> LeaveForRun(engine::Ref<UIService> ui);
  // Shows the one that suits the player's stage. Ends when it stands.
  static engine::Task<> SetSuitablePageAsync(engine::Ref<UIService> ui, engine::Ref<StagesService> stages);
};

}  // namespace vantor
