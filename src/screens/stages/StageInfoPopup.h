#pragma once

#include "screens/stages/StageInfoPopupConfig.h"
#include "ui/views/Views.h"

namespace engine {
class FeedbackPlayer;
class Label;
}  // namespace engine

namespace vantor {

class StageInfoPopup : public ZelTweenAnimatedHUDView<StageInfoPopupConfig> {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  engine::Task<bool> Activate() override;

 private:
  engine::Task<> HideAfterDuration();

  engine::Ref<engine::Label> _chapterNameText, _stageNameText;
  engine::Ref<engine::FeedbackPlayer> _showFeedback, _hideFeedback;
  float _duration = 0;
};

}  // namespace vantor
