/*
 * Small components that don't depend on each other and mostly adjust the object they sit on, at
 * start, when enabled or in each frame. They keep heights, place and fade shadows, reset trails,
 * switch things off, copy a fill amount, scroll a pattern and start particles. RaycastedYPosition
 * has the longest path: a frame counter asks for a look at the ground, FindGround stores height
 * and normal, and Update moves the object towards them in every frame, looked or not.
 */
#include "entities/look/SmallComponents.h"

#include <array>
#include <cmath>

#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/base/Random.h"
#include "engine/base/Waits.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/interface/Image.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/particles/Trail.h"
#include "engine/picture/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Quaternion;
using engine::Ref;
using engine::Vector3;

namespace {

// The ground height that is assumed when the ray hits nothing, low enough to take the object out
// of sight.
constexpr float kUndergroundPositionY = -1000;
constexpr size_t kMostHits = 15;

void SetHeight(engine::Transform& transform, float height) {
  const Vector3 place = transform.Position();
  transform.SetPosition({place.x, height, place.z});
}

// The rotation that turns the up direction into this one.
Quaternion Upright(Vector3 normal) {
  // The axis is as long as the sine of the angle and the dot product is its cosine, so atan2 gives
  // the whole angle: a normal along x gives 1 and 0, hence 90 degrees. A normal straight up or
  // down leaves no axis to normalize and gives the default rotation.
  const Vector3 axis = Cross(engine::kUp, normal);
  const float degrees = std::atan2(axis.Length(), Dot(engine::kUp, normal)) * engine::kDegrees;
  return axis.Length() > 1e-6f ? Quaternion::FromAxis(axis.Normalized(), degrees) : Quaternion();
}

}  // namespace

void FixedYPosition::Describe(engine::TypeBuilder& type) {
  type.Class<FixedYPosition>()
      .Base<Component>()
      .Field("fixedYPosition", &FixedYPosition::fixedYPosition)
      .Field("continuousUpdate", &FixedYPosition::continuousUpdate);
}
void FixedYPosition::OnStart() { Apply(); }
// Without continuousUpdate the height is set at start only, and a moving parent can carry the
// object away from it.
void FixedYPosition::OnFrame() {
  if (continuousUpdate) Apply();
}
void FixedYPosition::Apply() { SetHeight(Transform(), fixedYPosition); }

// These names are also the keys under which records set the fields, as the test does with
// _smoothTime. A renamed key no longer matches data that uses the old one.
void RaycastedYPosition::Describe(engine::TypeBuilder& type) {
  type.Class<RaycastedYPosition>()
      .Base<Component>()
      .Field("_raycastAdditionalHeight", &RaycastedYPosition::_raycastAdditionalHeight)
      .Field("_offset", &RaycastedYPosition::_offset)
      .Field("_groundLayer", &RaycastedYPosition::_groundLayer)
      .Field("_raycastToGroundEachFrame", &RaycastedYPosition::_raycastToGroundEachFrame)
      .Field("_rotateToNormal", &RaycastedYPosition::_rotateToNormal)
      .Field("_smooth", &RaycastedYPosition::_smooth)
      .Field("_smoothTime", &RaycastedYPosition::_smoothTime)
      .Field("_heightJumpToDisableSmoothing", &RaycastedYPosition::_heightJumpToDisableSmoothing);
}

// Many of them look at different frames.
void RaycastedYPosition::OnEnable() {
  _shouldUpdateRaycast = true;
  // The random start spreads the raycasts of objects that were enabled together. With a setting of
  // zero or less there is no range to draw from.
  _raycastFramesLeft = _raycastToGroundEachFrame > 0 ? engine::SharedRandom().Range(0, _raycastToGroundEachFrame) : 0;
}

void RaycastedYPosition::OnFrame() {
  // With a setting of 10 the counter runs from 10 down to 0 in ten frames and the eleventh looks
  // again; with 0 each frame looks.
  if (--_raycastFramesLeft < 0) {
    _shouldUpdateRaycast = true;
    _raycastFramesLeft = _raycastToGroundEachFrame;
  }
  Update(false);
}

void RaycastedYPosition::FindGround() {
  // The request is used up here, even if the check of the distance below then skips the ray.
  if (!std::exchange(_shouldUpdateRaycast, false)) return;
  const engine::Transform* parent = Transform().Parent();
  Vector3 place = parent != nullptr ? parent->Position() : Transform().Position();
  // Without a parent the ray starts from a fixed height. The object's own height won't do, because
  // this component changes it.
  if (parent == nullptr) place.y = 10;
  // While the parent stays within a hundredth of a unit, the last result is kept. Ground that
  // moves under a resting parent is therefore noticed only once the parent moves.
  if (_previousParentPosition && Distance(*_previousParentPosition, place) < 0.01f) return;
  _previousParentPosition = place;

  const Vector3 own = Transform().Position();
  // Starts above the parent but at the object's own x and z, so ground slightly higher than the
  // parent's origin is still hit.
  const Vector3 start{own.x, place.y + _raycastAdditionalHeight, own.z};
  std::array<engine::RayHit, kMostHits> hits;
  const size_t count =
      engine::CollisionWorld::Current().RaycastAll({start, -engine::kUp}, hits, engine::kAnyDistance, _groundLayer);
  // The nearest comes first.
  _groundHeight = count > 0 ? hits[0].point.y : kUndergroundPositionY;
  _groundNormal = count > 0 ? hits[0].normal : engine::kUp;
}

void RaycastedYPosition::Update(bool forced) {
  engine::Transform& transform = Transform();
  FindGround();
  const Quaternion direction = Upright(_groundNormal);
  if (forced || !_smooth) {
    SetHeight(transform, _groundHeight);
    if (_rotateToNormal) transform.SetRotation(direction);
    // Smoothing that follows starts from rest, not with the speed of an earlier glide.
    _nextYVelocity = 0;
    _nextDirectionVelocity = {};
    return;
  }
  const float height = transform.Position().y, delta = engine::Time().delta;
  // Steps below the limit are smoothed, larger ones are taken at once. With the default of 5 a
  // drop of 3 glides, while losing the ground altogether jumps to -1000.
  if (std::abs(height - _groundHeight) < _heightJumpToDisableSmoothing) {
    // The offset is taken off before damping and added again after it, so the object settles at
    // the ground height plus the offset.
    SetHeight(transform,
              engine::SmoothDamp(height - _offset, _groundHeight, _nextYVelocity, _smoothTime, delta) + _offset);
    transform.SetRotation(SmoothDamp(transform.Rotation(), direction, _nextDirectionVelocity, _smoothTime, delta));
  } else {
    SetHeight(transform, _groundHeight + _offset);
    transform.SetRotation(direction);
  }
}

void ShadowBlurByDistance::ShadowSettings::Describe(engine::TypeBuilder& type) {
  type.Class<ShadowSettings>()
      .Field("distance", &ShadowSettings::distance)
      .Field("_alpha", &ShadowSettings::_alpha)
      .Field("_scale", &ShadowSettings::_scale);
}
void ShadowBlurByDistance::Describe(engine::TypeBuilder& type) {
  type.Class<ShadowBlurByDistance>()
      .Base<Component>()
      .Field("_nearShadow", &ShadowBlurByDistance::_nearShadow)
      .Field("_farShadow", &ShadowBlurByDistance::_farShadow)
      .Field("_spriteRenderer", &ShadowBlurByDistance::_spriteRenderer)
      .Option("Required");
}
void ShadowBlurByDistance::OnStart() {
  // OnFrame writes to the same renderer, so it needs the values from before. Scaling the current
  // ones would multiply frame after frame.
  _initialScale = _spriteRenderer->Transform().LocalScale();
  _initialAlpha = _spriteRenderer->Color().a;
  OnFrame();
}
void ShadowBlurByDistance::OnFrame() {
  const engine::Transform* parent = Transform().Parent();
  // Measured from this object up to its parent, so something else has to keep the object on the
  // ground. A parent below it counts as height 0.
  const float height = parent != nullptr ? std::max(parent->Position().y - Transform().Position().y, 0.0f) : 0;
  const float range = _farShadow.distance - _nearShadow.distance;
  // With distances 1 and 5, a height of 3 gives (3 - 1) / (5 - 1) = 0.5, halfway between both
  // settings. Equal distances would divide by zero and use the near setting.
  const float part = range != 0 ? (height - _nearShadow.distance) / range : 0;
  engine::Color color = _spriteRenderer->Color();
  color.a = _initialAlpha * engine::Lerp(_nearShadow._alpha, _farShadow._alpha, part);
  _spriteRenderer->SetColor(color);
  _spriteRenderer->Transform().SetLocalScale(_initialScale * engine::Lerp(_nearShadow._scale, _farShadow._scale, part));
}

void TrailReset::Describe(engine::TypeBuilder& type) { type.Class<TrailReset>().Base<Component>(); }
void TrailReset::OnEnable() {
  if (const Ref<engine::Trail> trail = Owner().Get<engine::Trail>()) trail->Clear();
}

void DisableOnStart::Describe(engine::TypeBuilder& type) {
  type.Class<DisableOnStart>()
      .Base<Component>()
      .Field("_objectsToDisable", &DisableOnStart::_objectsToDisable)
      .Field("_componentsToDisable", &DisableOnStart::_componentsToDisable);
}
void DisableOnStart::OnStart() {
  // Empty entries in either list are skipped. Objects go off as a whole, while a component in the
  // second list is disabled alone.
  for (const Ref<engine::SceneObject>& object : _objectsToDisable) {
    if (object) object->SetActive(false);
  }
  for (const Ref<engine::Component>& component : _componentsToDisable) {
    if (component) component->SetEnabled(false);
  }
}

void FillAmountCloner::Describe(engine::TypeBuilder& type) { type.Class<FillAmountCloner>().Base<Component>(); }
void FillAmountCloner::OnEnable() {
  _image = Owner().Get<engine::Image>();
  const engine::Transform* parent = Transform().Parent();
  // The search begins at the parent, so the object's own image can't be the one that is found. It
  // is repeated at each enabling, in case the object has been moved elsewhere.
  _parentImage = parent != nullptr ? parent->Owner().GetInParents<engine::Image>() : Ref<engine::Image>();
  OnFrame();
}
void FillAmountCloner::OnFrame() {
  if (_image && _parentImage) _image->SetFillAmount(_parentImage->FillAmount());
}

void PatternBGScroller::Describe(engine::TypeBuilder& type) {
  type.Class<PatternBGScroller>()
      .Base<Component>()
      .Field("_image", &PatternBGScroller::_image)
      .Option("Required")
      .Field("speed", &PatternBGScroller::speed);
}
void PatternBGScroller::OnFrame() {
  engine::Rect part = _image->Uv();
  // A speed of 100 moves the pattern by one whole picture a second, since 100 * 0.01 = 1.
  const float way = -speed * engine::Time().delta * 0.01f;
  // fmod drops whole pictures and keeps the sign: -0.98 - 0.05 = -1.03 becomes -0.03. The offset
  // stays small and doesn't lose precision over time.
  part.x = std::fmod(part.x + way, 1.0f);
  part.y = std::fmod(part.y + way, 1.0f);
  _image->SetUv(part);
}

void ParticleSystemAutoPlay::Describe(engine::TypeBuilder& type) {
  type.Class<ParticleSystemAutoPlay>().Base<Component>();
}
void ParticleSystemAutoPlay::OnEnable() { StartRoutine(&ParticleSystemAutoPlay::Play).Forget(); }
engine::Task<> ParticleSystemAutoPlay::Play() {
  co_await engine::EndOfFrame();
  // Looked up after the wait, so a system that was added during the frame is found as well.
  if (const Ref<engine::ParticleSystem> system = Owner().Get<engine::ParticleSystem>()) system->Play();
}

}  // namespace vantor
