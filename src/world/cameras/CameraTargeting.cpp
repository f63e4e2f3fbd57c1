/*
 * Fills the target group that the camera follows, anew in each frame that isn't paused. AddTrain
 * sets a transform to the middle of the living train, and AddOthers weighs other entities by their
 * distance from it, so it has to come second. ReplaceLost compares the targets with those of the
 * frame before and puts a placeholder where one is missing; FadeDestroyed ages the placeholders
 * and returns them to a pool. _realTargets holds no placeholders, so one that has faded out isn't
 * replaced in turn.
 */
#include "world/cameras/CameraTargeting.h"

#include <algorithm>
#include <cmath>

#include "engine/base/App.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"

namespace vantor {

namespace {

constexpr float kEasingSpeed = 3;  // a second leaves a twentieth of the way

}  // namespace

void CameraTargeting::Describe(engine::TypeBuilder& type) {
  type.Class<CameraTargeting>()
      .Base<engine::Component>()
      .Field("_trainSearcher", &CameraTargeting::_trainSearcher)
      .Field("_trainCenterGroup", &CameraTargeting::_trainCenterGroup)
      .Option("Required")
      .Field("_trainWeight", &CameraTargeting::_trainWeight)
      .Field("_trainRadius", &CameraTargeting::_trainRadius)
      .Field("_otherTargetsSearcher", &CameraTargeting::_otherTargetsSearcher)
      .Field("_otherTargetDistanceWithZeroWeight", &CameraTargeting::_otherTargetDistanceWithZeroWeight)
      .Field("_otherTargetDistanceWithMaxWeight", &CameraTargeting::_otherTargetDistanceWithMaxWeight)
      .Field("_otherTargetMaxWeight", &CameraTargeting::_otherTargetMaxWeight)
      .Field("_otherTargetRadius", &CameraTargeting::_otherTargetRadius)
      .Field("_destroyedTargetsDelay", &CameraTargeting::_destroyedTargetsDelay)
      .Field("_destroyedTargetsParent", &CameraTargeting::_destroyedTargetsParent)
      .Option("Required")
      .Field("_virtualCamera", &CameraTargeting::_virtualCamera)
      .Option("Required")
      .Field("_targetGroup", &CameraTargeting::_targetGroup)
      .Option("Required");
}

void CameraTargeting::OnStart() { _virtualCamera->SetFollowTarget(engine::Ref(&_targetGroup->Transform())); }

void CameraTargeting::OnFrame() {
  if (_simulationService->IsPaused()) return;
  _realTargets.clear();
  _targetGroup->targets.clear();
  const TargetBehaviourRequest request(*_virtualCamera);
  // Without a living part there is no fresh middle to measure from: the others stay out, and
  // ReplaceLost takes them for lost.
  if (AddTrain(request)) AddOthers(request);
  ReplaceLost();
  FadeDestroyed(engine::Time().delta);
}

void CameraTargeting::Add(const engine::Ref<engine::Transform>& target, float weight, float radius) {
  _targetGroup->targets.push_back({target, weight, radius});
  _realTargets.push_back({target, target->Position(), weight});
}

// Answers whether any of it is alive.
bool CameraTargeting::AddTrain(const TargetBehaviourRequest& request) {
  const auto items = _trainSearcher.TryGettingTarget(request);
  if (items.empty()) return false;
  engine::Vector3 sum;
  int count = 0;
  for (const EntityController* item : items) {
    if (item->Destroyed()) continue;
    sum += item->TargetPosition();
    ++count;
  }
  if (count > 0) {
    const engine::Vector3 center = sum / static_cast<float>(count);
    // The middle jumps when the count changes, so the gap is kept and shrinks from frame to frame.
    // If the group is at z = 0 and the new middle at 2, the easing starts at -2; after 1/60 s it
    // is about -1.9 and the group is at 0.1. A count of 1 before, as at the start, gives no new
    // easing.
    if (_trainItemsCount != count && _trainItemsCount > 1) {
      _centerEasing = _trainCenterGroup->Position() - center;
    }
    _centerEasing *= std::exp(-kEasingSpeed * engine::Time().delta);
    _trainCenterGroup->SetPosition(center + _centerEasing);
  }
  _trainItemsCount = std::max(count, 1);
  Add(_trainCenterGroup, _trainWeight, _trainRadius);
  return count > 0;
}

void CameraTargeting::AddOthers(const TargetBehaviourRequest& request) {
  const engine::Vector3 center = _trainCenterGroup->Position();
  const float range = _otherTargetDistanceWithZeroWeight - _otherTargetDistanceWithMaxWeight;
  for (const EntityController* other : _otherTargetsSearcher.TryGettingTarget(request)) {
    if (other->Destroyed()) continue;
    const float distance = Distance(center, other->TargetPosition());
    if (distance > _otherTargetDistanceWithZeroWeight) continue;
    // With limits of 5 and 15 m, one at 10 m is halfway and gets half the greatest weight. Equal
    // limits would divide by zero; then all within them get the full weight.
    const float far = range == 0 ? 0 : std::clamp((distance - _otherTargetDistanceWithMaxWeight) / range, 0.0f, 1.0f);
    Add(other->Transforms().target, (1 - far) * _otherTargetMaxWeight, _otherTargetRadius);
  }
  for (const DestroyedTarget& lost : _destroyedTargets) {
    _targetGroup->targets.push_back({lost.transform, lost.Weight(), _otherTargetRadius});
  }
}

void CameraTargeting::ReplaceLost() {
  for (const StaticTarget& before : _previousTargets) {
    const bool isLost = std::ranges::find(_realTargets, before.target, &StaticTarget::target) == _realTargets.end();
    // A transform that is gone itself gets no placeholder, since TakePlaceholder needs it for the
    // name.
    if (!isLost || !before.target) continue;
    const engine::Ref<engine::Transform> placeholder = TakePlaceholder(*before.target);
    // The place and the weight are those of the last frame in which it was a target, wherever it
    // is now.
    placeholder->SetPosition(before.position);
    _destroyedTargets.push_back({placeholder, before.weight, _destroyedTargetsDelay});
  }
  _previousTargets = _realTargets;
}

void CameraTargeting::FadeDestroyed(float seconds) {
  std::erase_if(_destroyedTargets, [&](DestroyedTarget& lost) {
    lost.timePassed += seconds;
    // A delay of 0 ends here in the frame of the loss, before Weight() could divide by it. What
    // stays in the list has a duration above 0.
    if (lost.timePassed < lost.duration) return false;
    lost.transform->Owner().SetActive(false);
    _destroyedTargetsPool.push_back(lost.transform);
    return true;
  });
}

engine::Ref<engine::Transform> CameraTargeting::TakePlaceholder(const engine::Transform& lost) {
  // A pooled placeholder keeps the name of the target it was first made for.
  if (_destroyedTargetsPool.empty()) {
    const auto made = engine::SceneObject::Create("DestroyedTarget:" + lost.Name(), _destroyedTargetsParent.Get());
    return engine::Ref(&made->Transform());
  }
  const engine::Ref<engine::Transform> placeholder = std::move(_destroyedTargetsPool.back());
  _destroyedTargetsPool.pop_back();
  placeholder->Owner().SetActive(true);
  return placeholder;
}

}  // namespace vantor
