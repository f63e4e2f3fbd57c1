#pragma once

#include "framework/tokens/Tokens.h"
#include "ui/views/Views.h"

namespace vantor {

class GameButton;
class StageSequenceView;

struct MetaPageConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "MetaPage"; }
  bool IsReusable() const override { return false; }
};

// Where players are between two runs: the next stage, and the way there.
class MetaPage : public ZelTweenAnimatedPageView<MetaPageConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;

 private:
  void Play();
  static engine::Task<> LeaveForRun(engine::Ref<UIService> ui);

  engine::Ref<StageSequenceView> _stages;
  engine::Ref<GameButton> _playButton;
  bool _isLeaving = false;
};

// Opens that page when its scene comes, before a place that looks like the next stage.
class MetaSceneLogic : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override { StartRoutine(&MetaSceneLogic::Open).Forget(); }

 private:
  engine::Task<> Open();

  engine::Ref<engine::SceneObject> _environment;
};

}  // namespace vantor
