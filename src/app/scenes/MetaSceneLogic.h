#pragma once

#include "engine/scene/Component.h"

namespace vantor {

class AUIView;
class IToken;
class StageGeneratorView;

// Opens the station when its scene comes: the bars, a page, and behind them the player's train in a country that looks
// like the next stage. The screen is covered until all is there.
class MetaSceneLogic : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnStart() override { StartRoutine(&MetaSceneLogic::Open).Forget(); }
  void OnDestroy() override;

 private:
  engine::Task<> Open();
  engine::Task<> LoadHudAsync();
  engine::Task<> LoadLevelAsync();

  engine::Ref<StageGeneratorView> _stageGeneratorView;
  engine::Ref<engine::SceneObject> _chapterView, _progressView;  // before the first stage of a chapter, and on the way
  engine::Ref<AUIView> _metaTopHud, _metaBotHud;
  engine::Ptr<IToken> _loadingToken;
};

}  // namespace vantor
