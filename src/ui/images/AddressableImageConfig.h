#pragma once

#include "engine/content/DataAsset.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine

namespace vantor {

// What an image shows while its picture loads. By default it keeps the one that it has.
class LoadingBehaviour : public engine::Shared {
 public:
  explicit LoadingBehaviour(engine::Ref<engine::Image> target) : _target(std::move(target)) {}
  // A routine of the image.
  virtual engine::Task<> ShowAnimation() { return engine::Task<>::From(); }
  // Comes before the picture does, or when nobody wants it any longer. The image may be gone.
  virtual void StopAnimation() {}

 protected:
  engine::Ref<engine::Image> _target;
};

// How addressable images load, and what they show in place of a picture that isn't there.
class AddressableImageConfig : public engine::DataAsset {
 public:
  ENGINE_NESTED_ENUM(SetBehaviour, ShowAnimation, HideImage, ShowEmptyImage, ShowPreviousImage);
  static void Describe(engine::TypeBuilder& type);

  engine::Ptr<LoadingBehaviour> GetLoadingBehaviour(engine::Ref<engine::Image> target) const;

  engine::Ptr<engine::Sprite> missingSprite;

 private:
  SetBehaviour _setBehaviour = SetBehaviour::ShowAnimation;

  // A spinner, for loads that take longer than a moment.
  engine::Ptr<engine::Sprite> _spinnerSprite;
  float _delay = 0.3f;  // seconds of real time
  engine::Color _color = engine::kWhite;
  float _scale = 0.3f;         // of the image
  float _rotationSpeed = 180;  // degrees a second
};

}  // namespace vantor
