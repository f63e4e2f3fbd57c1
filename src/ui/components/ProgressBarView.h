#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace vantor {

// Shows a progress from 0 to 1 as the filled part of an image.
class ProgressBarView : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Moves there within the time, which stands still with the game unless told; without a time it jumps.
  virtual void SetProgress(float progress, float durationSeconds = 0.2f, bool ignoreTimeScale = false);
  // Leaves the bar where it is.
  virtual void StopAnimation() { _fillBarTween.Kill(); }
  engine::Task<> WaitForAnimationEnd() const { return _fillBarTween.Ended(); }

 private:
  engine::Ref<engine::Image> _progressBarFill;
  engine::Tween _fillBarTween;
};

// With the percentage that it moves to.
class PercentProgressBarView : public ProgressBarView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void SetProgress(float progress, float durationSeconds = 0.2f, bool ignoreTimeScale = false) override;

 private:
  engine::Ref<engine::Label> _progressBarText;
};

// With a message.
class TextualProgressBarView : public ProgressBarView {
 public:
  static void Describe(engine::TypeBuilder& type);
  using ProgressBarView::SetProgress;
  virtual void SetProgress(float progress, std::string loadingMessage, float durationSeconds = 0.2f,
                           bool ignoreTimeScale = false);
  void SetText(std::string text);

 private:
  engine::Ref<engine::Label> _progressBarText;
};

}  // namespace vantor
