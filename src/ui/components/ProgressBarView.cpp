/*
 * Moves the fill of an image to a given progress, at once or by a tween, and sets a label beside
 * it in two derived views. Both of these pass the movement on to the base class, which owns the
 * one tween, and then change their text. The text does not wait for the bar.
 */
#include "ui/components/ProgressBarView.h"

#include <cmath>

#include "engine/interface/InterfaceTweens.h"
#include "engine/interface/Label.h"
#include "engine/types/Describe.h"

namespace vantor {

void ProgressBarView::Describe(engine::TypeBuilder& type) {
  type.Class<ProgressBarView>("Zelkor.UI.ProgressBarView")
      .Base<engine::Component>()
      .Field("_progressBarFill", &ProgressBarView::_progressBarFill)
      .Option("Required");
}

void PercentProgressBarView::Describe(engine::TypeBuilder& type) {
  type.Class<PercentProgressBarView>("Zelkor.UI.PercentProgressBarView")
      .Base<ProgressBarView>()
      .Field("_progressBarText", &PercentProgressBarView::_progressBarText)
      .Option("Required");
}

void TextualProgressBarView::Describe(engine::TypeBuilder& type) {
  type.Class<TextualProgressBarView>("Zelkor.UI.TextualProgressBarView")
      .Base<ProgressBarView>()
      .Field("_progressBarText", &TextualProgressBarView::_progressBarText)
      .Option("Required");
}

void ProgressBarView::SetProgress(float progress, float durationSeconds, bool ignoreTimeScale) {
  // The former tween has to end first, or it would go on writing the fill amount against the jump
  // or the new tween.
  StopAnimation();
  if (durationSeconds <= 0) return _progressBarFill->SetFillAmount(progress);
  _fillBarTween = engine::TweenFillAmount(*_progressBarFill, progress, durationSeconds).SetUnscaled(ignoreTimeScale);
}

// The label names the goal from the start: a move to 0.5 within a second reads 50% while the bar
// is still on its way.
void PercentProgressBarView::SetProgress(float progress, float durationSeconds, bool ignoreTimeScale) {
  ProgressBarView::SetProgress(progress, durationSeconds, ignoreTimeScale);
  // Halves go to the even neighbour.
  _progressBarText->SetText(std::to_string(std::lrint(progress * 100)) + "%");
}

void TextualProgressBarView::SetProgress(float progress, std::string loadingMessage, float durationSeconds,
                                         bool ignoreTimeScale) {
  // A float in second place picks the overload of the base class, so this does not call itself.
  SetProgress(progress, durationSeconds, ignoreTimeScale);
  SetText(std::move(loadingMessage));
}

void TextualProgressBarView::SetText(std::string text) { _progressBarText->SetText(std::move(text)); }

}  // namespace vantor
