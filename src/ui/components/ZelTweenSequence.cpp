/*
 * Turns authored steps into engine tweens and strings them together. ZelTweenSequence::Play gives
 * every step a runner of its own; the runner works out the end value, builds the tween through
 * TweenStep and keeps hold of it, so that Stop can kill it. In an ordered sequence the tweens are
 * appended to one TweenSequence. Parallel ones run by themselves, beside a sequence that only
 * measures the time until the finish event.
 */
#include "ui/components/ZelTweenSequence.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "engine/interface/InterfaceTweens.h"
#include "engine/motion/TransformTweens.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void ZelTweenData::Describe(TypeBuilder& type) {
  type.Class<ZelTweenData>("Zelkor.UI.Tweening.ZelTweenData")
      .Field("Target", &ZelTweenData::Target)
      .Field("AnimationType", &ZelTweenData::AnimationType)
      .Field("AnimationMethod", &ZelTweenData::AnimationMethod)
      .Field("EaseType", &ZelTweenData::EaseType)
      .Field("Duration", &ZelTweenData::Duration)
      .Field("Delay", &ZelTweenData::Delay)
      .Field("Loop", &ZelTweenData::Loop)
      .Field("PingPong", &ZelTweenData::PingPong)
      .Field("StartOffset", &ZelTweenData::StartOffset)
      .Field("From", &ZelTweenData::From)
      .Field("To", &ZelTweenData::To)
      .Field("OnFinishedCallback", &ZelTweenData::OnFinishedCallback);
}

void ZelTweenSequence::Describe(TypeBuilder& type) {
  type.Class<ZelTweenSequence>("Zelkor.UI.Tweening.ZelTweenSequence")
      .Field("method", &ZelTweenSequence::method)
      .Field("tweenDatas", &ZelTweenSequence::tweenDatas)
      .Field("OnFinishedCallback", &ZelTweenSequence::OnFinishedCallback);
}

namespace {

constexpr ValueName kColor = "_BaseColor";

float RendererAlpha(MeshRenderer& renderer) { return renderer.GetMaterial()->Color(kColor).a; }
void SetRendererAlpha(MeshRenderer& renderer, float alpha) {
  // Reading goes through GetMaterial, writing through OwnMaterial. Red, green and blue are kept,
  // only the alpha is replaced.
  Material& material = renderer.OwnMaterial();
  material.SetColor(kColor, material.Color(kColor).WithAlpha(alpha));
}

// A tween of what the step moves, to a value; none when the target has nothing to fade.
Tween TweenStep(const ZelTweenData& data, Vector3 to, float seconds) {
  Transform& transform = data.Target->Transform();
  switch (data.AnimationType) {
    case AnimationTypes::Move:
      return TweenLocalPosition(transform, to, seconds);
    case AnimationTypes::Scale:
      return TweenScale(transform, to, seconds);
    case AnimationTypes::Rotate:
      return TweenRotation(transform, Quaternion::FromEuler(to), seconds);
    case AnimationTypes::Fade:
      break;
  }
  // Whatever has a RectTransform fades through a CanvasGroup, which is added when it's missing, so
  // such a target can always be faded.
  if (data.Target->RectTransform()) {
    const Ref<CanvasGroup> group = data.Target->Get<CanvasGroup>();
    return TweenAlpha(group ? *group : data.Target->Add<CanvasGroup>(), to.x, seconds);
  }
  const Ref<MeshRenderer> renderer = data.Target->Get<MeshRenderer>();
  if (!renderer || !renderer->GetMaterial()) return {};
  return TweenTo<RendererAlpha, SetRendererAlpha>(*renderer, to.x, seconds);
}

// The value that a By step adds to. A fade has its alpha in x, and 1 where there is nothing to
// read it from: By -0.25 on a target without a group then ends at 0.75.
Vector3 PresentValue(const ZelTweenData& data) {
  const Transform& transform = data.Target->Transform();
  switch (data.AnimationType) {
    case AnimationTypes::Move:
      return transform.LocalPosition();
    case AnimationTypes::Scale:
      return transform.LocalScale();
    case AnimationTypes::Rotate:
      return transform.LocalEulerAngles();
    case AnimationTypes::Fade:
      break;
  }
  if (const auto group = data.Target->Get<CanvasGroup>()) return {group->Alpha(), 0};
  const auto renderer = data.Target->Get<MeshRenderer>();
  return {renderer && renderer->GetMaterial() ? RendererAlpha(*renderer) : 1, 0};
}

}  // namespace

void ZelTweenRunner::Play(ZelTweenData& data, bool waitsForTurn) {
  // One runner holds one tween, so the earlier one has to go before its handle is overwritten.
  Stop();
  if (!data.Target) {
    ZelLog::Error("Tried to animate an object with no target");
    return data.OnFinishedCallback.Raise();
  }
  // The end is fixed here, before any jump to From. At y 20 a To of 100 ends at 120 with By, and
  // at 100 otherwise.
  const Vector3 end = data.AnimationMethod == AnimationMethods::By ? PresentValue(data) + data.To : data.To;
  Tween tween = TweenStep(data, end, data.Duration);
  // Stop has already emptied the handle, so the runner is left without a tween.
  if (!tween) return;
  tween.SetDelay(data.Delay).SetEase(data.EaseType).SetUnscaled();
  if (data.Loop) tween.SetLoops(-1, LoopMode::Restart);
  if (data.PingPong) tween.SetLoops(-1, LoopMode::PingPong);
  if (data.OnFinishedCallback.HasAuthored()) {
    // The step may be gone by the time its tween completes, hence the check.
    tween.OnComplete([step = Ref(&data)] {
      if (step) step->OnFinishedCallback.Raise();
    });
  }
  if (data.StartOffset) {
    const Tween jump = TweenStep(data, data.From, 0);
    // A step that waits gets its jump as a tween of no length in front of its own, so its target
    // stays untouched until its turn. Both become one tween, which the runner can kill as a whole.
    if (waitsForTurn) {
      tween = TweenSequence().Append(jump).Append(tween);
    } else {
      jump.Complete();  // at once, so that nothing is seen where it was before
    }
  }
  _tweenObj = tween;
}

void ZelTweenRunner::Stop() {
  _tweenObj.Kill();
  _tweenObj = {};
}

Task<> ZelTweenSequence::Play() {
  // Runners from an earlier Play that are still moving something are kept, so that Stop reaches
  // them too.
  std::erase_if(_tweenRunners, [](const ZelTweenRunner& runner) { return !runner.RunningTween().IsRunning(); });
  const bool isOrdered = method == SequenceMethod::Sequence;
  TweenSequence sequence;
  sequence.SetUnscaled();
  float longest = 0;
  for (ZelTweenData& data : tweenDatas) {
    ZelTweenRunner runner;
    // The first step of an ordered sequence has nobody to wait for, so it jumps to its start at
    // once, as parallel steps do.
    runner.Play(data, isOrdered && &data != &tweenDatas.front());
    if (isOrdered) sequence.Append(runner.RunningTween());
    longest = std::max(longest, data.Delay + data.Duration);
    _tweenRunners.push_back(std::move(runner));
  }
  // Parallel steps aren't part of the sequence, so an interval stands in for them. Steps of 0.2 +
  // 0.3 s and 0 + 0.4 s make it 0.5 s; an endless step adds no more than one round.
  if (!isOrdered) sequence.AppendInterval(longest);
  sequence.AppendCallback([self = Ref(this)] {
    if (self) self->OnFinishedCallback.Raise();
  });
  _sequence = sequence;
  return sequence.Ended();
}

void ZelTweenSequence::Stop() {
  _sequence.Kill();
  _sequence = {};
  // Killing the sequence doesn't reach parallel steps, since they were never appended to it.
  for (ZelTweenRunner& runner : _tweenRunners) runner.Stop();
  _tweenRunners.clear();
}

void ZelTweenSequence::FillTargets(const Ref<SceneObject>& target) {
  for (ZelTweenData& data : tweenDatas) {
    // A target that is already there is kept, so a second call with another object changes nothing
    // for steps filled by the first.
    if (!data.Target) data.Target = target;
  }
}

}  // namespace vantor
