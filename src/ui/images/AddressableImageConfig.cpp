/*
 * Picks, by a configured value, the object that alters an image during a load, and implements the
 * variants that hide it, empty it or replace it with a delayed spinner. The loading image starts
 * ShowAnimation as a routine and calls StopAnimation before it shows the result; the hiding
 * variant and the spinner undo there what they did to the image. They keep state between the two
 * calls, so GetLoadingBehaviour makes a new object each time.
 */
#include "ui/images/AddressableImageConfig.h"

#include "core/objects/TransformHelper.h"
#include "engine/interface/Image.h"
#include "engine/motion/TransformTweens.h"
#include "engine/picture/Sprite.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void AddressableImageConfig::Describe(TypeBuilder& type) {
  type.Class<AddressableImageConfig>("Game.Core.Components.AddressableImageConfigRotationSO")
      .Base<DataAsset>()
      .Field("_setBehaviour", &AddressableImageConfig::_setBehaviour)
      .Field("_missingSprite", &AddressableImageConfig::missingSprite)
      .Field("_spinnerSprite", &AddressableImageConfig::_spinnerSprite)
      .Field("_delay", &AddressableImageConfig::_delay)
      .Field("_color", &AddressableImageConfig::_color)
      .Field("_scale", &AddressableImageConfig::_scale)
      .Field("_rotationSpeed", &AddressableImageConfig::_rotationSpeed);
}

namespace {

class HideImageLoadingBehaviour : public LoadingBehaviour {
 public:
  using LoadingBehaviour::LoadingBehaviour;
  Task<> ShowAnimation() override {
    _previousState = _target->IsEnabled();
    _target->SetEnabled(false);
    return Task<>::From();
  }
  void StopAnimation() override {
    if (_target) _target->SetEnabled(_previousState);
  }

 private:
  bool _previousState = false;
};

class ShowEmptyImageLoadingBehaviour : public LoadingBehaviour {
 public:
  using LoadingBehaviour::LoadingBehaviour;
  Task<> ShowAnimation() override {
    _target->SetSprite(nullptr);
    return Task<>::From();
  }
};

struct Spinner {
  Ptr<Sprite> sprite;
  float delay;
  Color color;
  float scale, rotationSpeed;
};

class SpinnerLoadingBehaviour : public LoadingBehaviour {
 public:
  SpinnerLoadingBehaviour(Ref<Image> target, Spinner settings)
      : LoadingBehaviour(std::move(target)), _settings(std::move(settings)) {}

  Task<> ShowAnimation() override {
    // Without a spinner sprite the image is left as it was.
    if (!_settings.sprite) co_return;
    // Nothing has changed yet during this wait; a stop within it leaves _spinner empty, and
    // StopAnimation has nothing to undo.
    co_await RealSeconds(_settings.delay);
    _target->SetEnabled(false);
    _spinner = SceneObject::CreateRect("Spinner", &_target->Transform());
    auto& image = _spinner->Add<Image>();
    image.SetSprite(_settings.sprite);
    image.SetColor(_settings.color);
    image.SetPreservesAspect(true);
    image.SetTakesPointers(false);
    StretchToParent(_spinner->RectTransform());
    SetAllScale(_spinner->Transform(), _settings.scale);
    // A speed of zero or less gives a still spinner, and keeps zero out of the division below.
    if (_settings.rotationSpeed <= 0) co_return;
    // A full turn of 360 degrees at the default 180 a second takes 360 / 180 = 2 seconds. Linear
    // easing keeps the speed even from one loop to the next.
    TweenTurn(_spinner->Transform(), {0, 0, -360}, 360 / _settings.rotationSpeed)
        .SetEase(Ease::Linear)
        .SetLoops(-1)
        .SetUnscaled();
  }
  void StopAnimation() override {
    if (!_spinner) return;
    Destroy(_spinner);
    if (_target) _target->SetEnabled(true);
  }

 private:
  Spinner _settings;
  Ref<SceneObject> _spinner;
};

}  // namespace

Ptr<LoadingBehaviour> AddressableImageConfig::GetLoadingBehaviour(Ref<Image> target) const {
  switch (_setBehaviour) {
    case SetBehaviour::ShowAnimation:
      return New<SpinnerLoadingBehaviour>(std::move(target),
                                          Spinner{_spinnerSprite, _delay, _color, _scale, _rotationSpeed});
    case SetBehaviour::HideImage:
      return New<HideImageLoadingBehaviour>(std::move(target));
    case SetBehaviour::ShowEmptyImage:
      return New<ShowEmptyImageLoadingBehaviour>(std::move(target));
    case SetBehaviour::ShowPreviousImage:
      // The base class does nothing, which leaves the old picture in place.
      return New<LoadingBehaviour>(std::move(target));
  }
  // Reached only by a value that matches no case; the image is then hidden.
  return New<HideImageLoadingBehaviour>(std::move(target));
}

}  // namespace vantor
