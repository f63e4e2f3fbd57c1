#pragma once

#include "core/services/ServicesManager.h"
#include "run/completion/EndGamePageConfig.h"
#include "ui/popups/GameAnimatedPopupView.h"

namespace engine {
class Label;
}

namespace vantor {

class AddressableImage;
class EventDispatcherService;
class GameButton;
class IToken;
class RewardView;
class SimulationService;

// Greets the player in a new chapter, with what he gets for coming. Afterwards the place where he is has changed.
class NewChapterPopup : public GameAnimatedPopupView<NewChapterPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;
  void Deactivate() override;
  void OnHideEnded() override;

 private:
  void ShowChapter();
  void InitRewards();
  void OnContinueButtonClicked();

  engine::Ref<engine::Label> _chapterNameText, _chapterSubtitleText;
  engine::Ref<AddressableImage> _chapterPreview;
  engine::Ref<engine::SceneObject> _rewardsContainer;
  engine::Ref<RewardView> _rewardsView;
  engine::Ref<GameButton> _continueButton;
  CachedService<SimulationService> _simulationService;
  CachedService<EventDispatcherService> _eventDispatcherService;
  engine::Ptr<IToken> _pauseToken;
};

}  // namespace vantor
