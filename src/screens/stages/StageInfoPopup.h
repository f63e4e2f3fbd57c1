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

// Tells the player that somebody comes, as soon as he is there.
class StageNews : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;

 private:
  std::string _text;
  engine::Ref<engine::FeedbackPlayer> _feedback;
};

}  // namespace vantor
