#pragma once

#include <optional>

#include "engine/content/LayerMask.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
class SpriteRenderer;
class TextureImage;
}  // namespace engine

// Plain helpers for effects, shadows and screens.
namespace vantor {

// Stays at one height of the world.
class FixedYPosition : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;
  void OnFrame() override;

 private:
  void Apply();
  float fixedYPosition = 0;
  bool continuousUpdate = false;
};

// Lies on the ground below its parent: a shadow, a ring of dust.
class RaycastedYPosition : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnStart() override { Update(true); }
  void OnFrame() override;

 private:
  void FindGround();
  void Update(bool forced);

  float _raycastAdditionalHeight = 2, _offset = 0;
  engine::LayerMask _groundLayer = engine::kAllLayers;
  int _raycastToGroundEachFrame = 10;
  bool _rotateToNormal = true, _smooth = true;
  float _smoothTime = 10, _heightJumpToDisableSmoothing = 5;

  bool _shouldUpdateRaycast = true;
  int _raycastFramesLeft = 0;
  float _groundHeight = 0;
  engine::Vector3 _groundNormal = engine::kUp;
  float _nextYVelocity = 0;
  engine::Quaternion _nextDirectionVelocity;
  std::optional<engine::Vector3> _previousParentPosition;
};

// A shadow that fades and grows as its parent rises above it.
class ShadowBlurByDistance : public engine::Component {
 public:
  struct ShadowSettings {
    static void Describe(engine::TypeBuilder& type);
    float distance = 0, _alpha = 1, _scale = 1;
  };
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;
  void OnFrame() override;

 private:
  ShadowSettings _nearShadow, _farShadow;
  engine::Ref<engine::SpriteRenderer> _spriteRenderer;
  engine::Vector3 _initialScale;
  float _initialAlpha = 1;
};

// A pooled object leaves no streak from where it was before.
class TrailReset : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
};

class DisableOnStart : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;

 private:
  std::vector<engine::Ref<engine::SceneObject>> _objectsToDisable;
  std::vector<engine::Ref<engine::Component>> _componentsToDisable;
};

// Is filled as far as the nearest image above it.
class FillAmountCloner : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;
  void OnFrame() override;

 private:
  engine::Ref<engine::Image> _image, _parentImage;
};

// A pattern that moves across its picture.
class PatternBGScroller : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;

 private:
  engine::Ref<engine::TextureImage> _image;
  float speed = 0;
};

// Plays at the end of the frame in which it is switched on, when everything is in its place.
class ParticleSystemAutoPlay : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnEnable() override;

 private:
  engine::Task<> Play();
};

}  // namespace vantor
