/*
 * Puts a sign with two lines of text over the run and takes it away by itself. StageNews, once
 * enabled, wraps its text in a config and hands it to UIService. Activate turns the config into
 * the two labels, starts HideAfterDuration and returns without waiting for it. That routine then
 * decides when the sign goes, and asks UIService to hide it.
 */
#include "screens/stages/StageInfoPopup.h"

#include "configuration/game/GameConfigDTO.h"
#include "core/services/GetService.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "engine/interface/Label.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "progress/chapters/StagesService.h"
#include "ui/views/UIService.h"

namespace vantor {

void StageInfoPopup::Describe(engine::TypeBuilder& type) {
  type.Class<StageInfoPopup>("Zelkor.UI.StageInfoPopup")
      .Base<AUIView>()
      .Field("_chapterNameText", &StageInfoPopup::_chapterNameText)
      .Option("Required")
      .Field("_stageNameText", &StageInfoPopup::_stageNameText)
      .Option("Required")
      .Field("_showFeedback", &StageInfoPopup::_showFeedback)
      .Field("_hideFeedback", &StageInfoPopup::_hideFeedback)
      .Field("_duration", &StageInfoPopup::_duration);
}

engine::Task<bool> StageInfoPopup::Activate() {
  co_await AUIView::Activate();
  const auto stages = GetService<StagesService>();
  const StageInfo stage = stages->GetCurrentStage(EStageVisibility::Actual);
  const size_t count = stages->GetStagesInChapter(stage.chapterIndex).size();
  const bool isBeginning = config->news.empty();
  // News moves the stage's name to the upper label and takes the lower one itself. Without news
  // the upper label counts: index 1 in a chapter of 5 stages gives "Stage 2/5", while a chapter
  // with a single stage gives its own name.
  _chapterNameText->SetText(!isBeginning ? stage.config->name
                            : count > 1  ? engine::Format("Stage {0}/{1}", stage.index + 1, count)
                                         : stage.chapterConfig->name);
  _stageNameText->SetText(isBeginning ? stage.config->name : config->news);
  if (_showFeedback) _showFeedback->Play();
  StartRoutine(&StageInfoPopup::HideAfterDuration).Forget();
  co_return true;
}

// A run often begins with a choice, which covers the sign. The page at the end of a run has the screen to itself.
engine::Task<> StageInfoPopup::HideAfterDuration() {
  // Only frames without a popup add to the time: with a duration of 2, a popup that opens after
  // 0.5 seconds leaves 1.5 to go once it is closed. Another page than the one at the start ends
  // the wait at once, but no page at all doesn't.
  co_await engine::Until([this, pageBefore = uiService->GetCurrentPage(), seen = 0.0f]() mutable {
    if (uiService->GetPopupCount() == 0) seen += engine::Time().delta;
    const engine::Ref<AUIView> page = uiService->GetCurrentPage();
    return seen >= _duration || (page && page != pageBefore);
  });
  if (_hideFeedback) {
    _hideFeedback->Play();
    // The sign has to stay until the feedback is over, or HideHUD would cut it off.
    co_await engine::Seconds(_hideFeedback->TotalDuration());
  }
  uiService->HideHUD(engine::Ref<AUIView>(this));
}

void StageNews::Describe(engine::TypeBuilder& type) {
  type.Class<StageNews>().Base<Component>().Field("_text", &StageNews::_text).Field("_feedback", &StageNews::_feedback);
}

void StageNews::OnEnable() {
  if (_feedback) _feedback->Play();
  const auto config = engine::New<StageInfoPopupConfig>();
  config->news = _text;
  // Without a UIService the news is dropped, though the feedback has already started.
  if (const auto ui = TryGetService<UIService>()) ui->ShowHUD(config);
}

}  // namespace vantor
