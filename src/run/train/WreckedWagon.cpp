/*
 * Throws a copy of a wagon off the rails. Init takes over the wagon's pose and visible meshes;
 * from then on each frame moves a base point along the old direction and, once the wagon's delay
 * is over, adds a hop to the side with a turn and a roll. A single clock drives all of it,
 * starting below zero by the delay. The object is destroyed when the player spawns again.
 */
#include "run/train/WreckedWagon.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityService.h"

namespace vantor {

using engine::Vector3;

namespace {

constexpr float kHopSeconds = 0.4f, kHopHeight = 2.2f, kWayAside = 3.4f, kRoll = 74, kTurn = 16;
constexpr float kSlideSeconds = 0.9f;

// When each begins, as one hears it.
float Delay(int index) { return index == 0 ? 0 : 0.42f + 0.18f * static_cast<float>(index - 1); }

// Copies just the meshes that can be seen, without their hierarchy. Each copy hangs directly under
// the target, so the world scale can serve as local scale as long as the target itself is
// unscaled.
void CopyLook(engine::SceneObject& from, engine::Transform& to) {
  from.ForEachInTree([&to](engine::SceneObject& object) {
    const auto part = object.Get<engine::MeshRenderer>();
    if (!part || !part->IsActiveAndEnabled()) return;
    const auto copy = engine::SceneObject::Create(object.Name(), &to);
    copy->Transform().SetPose(object.Transform().Position(), object.Transform().Rotation());
    copy->Transform().SetLocalScale(object.Transform().LossyScale());
    auto& look = copy->Add<engine::MeshRenderer>();
    look.SetMesh(part->GetMesh());
    look.SetMaterial(part->SharedMaterial());
  });
}

}  // namespace

void WreckedWagon::Describe(engine::TypeBuilder& type) {
  type.Class<WreckedWagon>()
      .Base<Component>()
      .Field("_hopFeedback", &WreckedWagon::_hopFeedback)
      .Field("_firstHopFeedback", &WreckedWagon::_firstHopFeedback);
}

void WreckedWagon::Init(const engine::Transform& wagon, int index, float speed) {
  _start = wagon.Position();
  _direction = wagon.Rotation();
  _speed = speed;
  _side = index % 2 == 0 ? 1 : -1;
  _isFirst = index == 0;
  // Negative time is waiting time: the wagon with index 2 starts at -0.6 and hops when the clock
  // reaches zero.
  _seconds = -Delay(index);
  // Before CopyLook, because the parts get world poses and would be carried off if their parent
  // moved afterwards.
  Transform().SetPose(_start, _direction);
  CopyLook(wagon.Owner(), Transform());
}

void WreckedWagon::OnEnable() { _subscriptions.Subscribe(this, &WreckedWagon::OnPlayerSpawned); }

void WreckedWagon::OnPlayerSpawned(const PlayerEntitySpawnedEvent&) { Destroy(engine::Ref(&Owner())); }

void WreckedWagon::OnFrame() {
  if (_seconds > kSlideSeconds) return;
  const float before = _seconds;
  _seconds += engine::Time().unscaledDelta;
  // On the rails it only rolls on; beside them it soon comes to rest.
  const float slide = std::clamp(_seconds / kSlideSeconds, 0.f, 1.f);
  // Full speed during the delay, half of it after 0.45 seconds, none from 0.9 on.
  _start += _direction * engine::kForward * (_speed * (1 - slide) * (_seconds - before));
  if (_seconds < 0) return Transform().SetPosition(_start);
  if (!std::exchange(_hasHopped, true)) {
    if (_hopFeedback) _hopFeedback->Play();
    if (_isFirst && _firstHopFeedback) _firstHopFeedback->Play();
  }
  const float way = std::min(_seconds / kHopSeconds, 1.f);
  // The height is a parabola: 0 at the start, 2.2 halfway at 0.2 seconds, 0 again at 0.4. From
  // then on the capped way keeps the wagon 3.4 aside and tilted, while the base point slides on.
  const Vector3 aside = {_side * kWayAside * way, kHopHeight * 4 * way * (1 - way), 0};
  Transform().SetPose(_start + _direction * aside,
                      _direction * engine::Quaternion::FromEuler({0, _side * kTurn * way, -_side * kRoll * way}));
}

}  // namespace vantor
