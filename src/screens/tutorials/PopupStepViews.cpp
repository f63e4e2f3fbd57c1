/*
 * Runs the tutorial steps that take over the screen: a clip played to its end, slides to page
 * through, and a plain wait. InternalShowView switches the object on and starts the clip, the
 * slides or the wait; the end is reported through onStepCompleted. The clip and the slides hold
 * the time scale at 0, so their players run unscaled, and the hold ends when the object is
 * disabled. The slides leave with a clip of their own, which a new show can interrupt.
 */
#include "screens/tutorials/PopupStepViews.h"

#include "assets/address/AddressableAssetsUtility.h"
#include "engine/base/Format.h"
#include "engine/input/Input.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/picture/Sprite.h"
#include "screens/tutorials/StepRows.h"
#include "ui/components/ButtonView.h"

namespace vantor {

using namespace engine;

// --- an animation ---

void FullScreenPopupStepView::Describe(TypeBuilder& type) {
  type.Class<FullScreenPopupStepView>("Zelkor.Tutorial.FullScreenPopupStepView")
      .Base<AnyStepView>()
      .Field("_animation", &FullScreenPopupStepView::_animation)
      .Option("Required")
      .Field("_clip", &FullScreenPopupStepView::_clip)
      .Option("Required");
}

void FullScreenPopupStepView::InternalShowView() {
  Owner().SetActive(true);
  _timeStop.emplace(0.0f);
  // Time is held at 0 from here on, and a clip in scaled time would never move.
  _animation->unscaled = true;
  _animation->AddClip(_clip, "show");
  // Stopped first, so that a clip still running from an earlier show starts over.
  _animation->Stop();
  _animation->Play("show");
}

void FullScreenPopupStepView::OnFrame() {
  // Tested before the flag is updated, so a touch in the very frame in which the end is noticed
  // doesn't count. The next one does.
  if (canBeSkipped && Input::Current().CurrentPointer().phase == PointerPhase::Began) return onStepCompleted();
  canBeSkipped = canBeSkipped || !_animation->IsPlaying();
}

// Switching the object off leads to OnDisable, which lets time run again.
void FullScreenPopupStepView::HideView() { Owner().SetActive(false); }

// --- slides ---

void SlidesPopupStepView::Describe(TypeBuilder& type) {
  type.Class<SlidesPopupStepView>("Zelkor.Tutorial.SlidesPopupStepView")
      .Base<AnyStepView>()
      .Field("_title", &SlidesPopupStepView::_title)
      .Option("Required")
      .Field("_subtitle", &SlidesPopupStepView::_subtitle)
      .Option("Required")
      .Field("_description", &SlidesPopupStepView::_description)
      .Option("Required")
      .Field("_popupCount", &SlidesPopupStepView::_popupCount)
      .Option("Required")
      .Field("_image", &SlidesPopupStepView::_image)
      .Option("Required")
      .Field("_icon", &SlidesPopupStepView::_icon)
      .Option("Required")
      .Field("_nextButton", &SlidesPopupStepView::_nextButton)
      .Option("Required")
      .Field("_previousButton", &SlidesPopupStepView::_previousButton)
      .Option("Required")
      .Field("_closeButton", &SlidesPopupStepView::_closeButton)
      .Option("Required")
      .Field("_animation", &SlidesPopupStepView::_animation)
      .Option("Required")
      .Field("_showAnimation", &SlidesPopupStepView::_showAnimation)
      .Option("Required")
      .Field("_hideAnimation", &SlidesPopupStepView::_hideAnimation)
      .Option("Required");
}

void SlidesPopupStepView::OnStart() {
  // Connected once for the life of the view, not at each show, or one click would page several
  // times.
  _nextButton->OnClick.Add(this, &SlidesPopupStepView::SetNextPopup);
  _previousButton->OnClick.Add(this, &SlidesPopupStepView::SetPreviousPopup);
  _closeButton->OnClick.Add(this, &SlidesPopupStepView::OnStepCompleted);
}

void SlidesPopupStepView::InternalShowView() {
  StopRoutine(_leaving);  // it comes back while it leaves
  currentIndex = 0;
  _configData = IRemoteSettings::Get<StepsDto<StepRows<SlidesPopupStepData, "popupSteps">>>().tutorial_steps.rows;
  // Keeps the slides that the step names. With slidesId "c", "a" and rows a, b, c, b is dropped
  // here, and the sort below puts c (place 0) before a (place 1).
  std::erase_if(_configData, [&](const auto& each) { return !std::ranges::count(Row().slidesId, each.id); });
  // Thrown before the object is switched on and time is held, so a failed show changes neither.
  // The methods below rely on at least one slide.
  if (_configData.empty()) throw KeyNotFoundError("There are no slides to show.");
  std::ranges::sort(_configData, {}, [&](const auto& each) { return std::ranges::find(Row().slidesId, each.id); });
  Owner().SetActive(true);
  UpdateView();
  _timeStop.emplace(0.0f);
  Play(_showAnimation);
}

void SlidesPopupStepView::UpdateView() {
  const SlidesPopupStepData& slide = _configData[currentIndex];
  // Close takes the place of next on the last slide. Of three slides, index 1 shows "2/3" with
  // previous and next, and index 2 shows "3/3" with previous and close. A single slide has just
  // close.
  const bool isLast = currentIndex + 1 == _configData.size();
  _title->SetText(slide.title);
  _subtitle->SetText(slide.subtitle);
  _description->SetText(slide.description);
  _popupCount->SetText(Format("{0}/{1}", currentIndex + 1, _configData.size()));
  _previousButton->Owner().SetActive(currentIndex > 0);
  _nextButton->Owner().SetActive(!isLast);
  _closeButton->Owner().SetActive(isLast);
  ShowPicture(_image, slide.imageId);
  ShowPicture(_icon, slide.iconId);
}

void SlidesPopupStepView::ShowPicture(const Ref<Image>& image, const std::string& address) {
  image->SetEnabled(!address.empty());
  if (address.empty()) return;
  // The callback holds copies of the image reference and the address, because it may run after
  // this call has returned. A picture that arrives late is used only if the slide now shown still
  // names its address.
  AddressableAssetsUtility::LoadAsset<Sprite>(address, Ref(&Owner()), [=, this](const Ptr<Sprite>& sprite) {
    const SlidesPopupStepData& slide = _configData[currentIndex];  // the player may have gone on meanwhile
    if (sprite && (address == slide.imageId || address == slide.iconId)) image->SetSprite(sprite);
  });
}

void SlidesPopupStepView::SetNextPopup() {
  // Stays on the last slide when there is no next one. The list is never empty here, so size() - 1
  // can't wrap around.
  currentIndex = std::min(currentIndex + 1, _configData.size() - 1);
  UpdateView();
}
void SlidesPopupStepView::SetPreviousPopup() {
  // The index is unsigned: taking 1 from 0 would give a huge number, not -1.
  currentIndex -= currentIndex > 0 ? 1 : 0;
  UpdateView();
}

void SlidesPopupStepView::Play(const Ptr<AnimationClip>& clip) {
  // Showing and leaving both happen while time is held at 0.
  _animation->unscaled = true;
  _animation->AddClip(clip, "clip");
  _animation->Stop();
  _animation->Play("clip");
}

void SlidesPopupStepView::HideView() {
  // A second call would otherwise leave two routines waiting to switch the object off.
  StopRoutine(_leaving);
  _leaving = StartRoutine(&SlidesPopupStepView::Leave);
}

Task<> SlidesPopupStepView::Leave() {
  Play(_hideAnimation);
  // The object has to stay on until the clip has ended, or nobody would see it leave. Time is held
  // until then too, as the hold ends in OnDisable.
  co_await Until([this] { return !_animation->IsPlaying(); });
  Owner().SetActive(false);
}

// --- a wait ---

void WaitForSecondsStepView::Describe(TypeBuilder& type) {
  type.Class<WaitForSecondsStepView>("Zelkor.Tutorial.WaitForSecondsStepView").Base<AnyStepView>();
}

void WaitForSecondsStepView::InternalShowView() {
  Owner().SetActive(true);
  // A wait left from an earlier show would end the new step too soon.
  StopRoutine(_step);
  _step = StartRoutine(&WaitForSecondsStepView::ShowStep);
}

Task<> WaitForSecondsStepView::ShowStep() {
  co_await Seconds(Row().secondsToWait);
  // The callback is read after the wait, so it is the one set at that moment.
  onStepCompleted();
}

void WaitForSecondsStepView::HideView() { Owner().SetActive(false); }

}  // namespace vantor
