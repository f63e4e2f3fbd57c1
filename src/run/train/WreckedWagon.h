#pragma once

#include "engine/scene/Transform.h"
#include "framework/events/EventSubscriptions.h"

namespace engine {
class FeedbackPlayer;
}

namespace vantor {

struct PlayerEntitySpawnedEvent;

// What is left of a wagon of a lost train: it hops off the rails and lies beside them until another train comes.
class WreckedWagon : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Looks like the wagon, and goes on at its speed. The next one follows a little later, to the other side.
  void Init(const engine::Transform& wagon, int index, float speed);

  void OnEnable() override;
  void OnDisable() override { _subscriptions.Clear(); }
  void OnFrame() override;

 private:
  void OnPlayerSpawned(const PlayerEntitySpawnedEvent&);

  engine::Ref<engine::FeedbackPlayer> _hopFeedback, _firstHopFeedback;

  engine::Vector3 _start;
  engine::Quaternion _direction;
  float _seconds = 0, _speed = 0, _side = 1;  // in real time, since the page that follows stops the run
  bool _isFirst = false, _hasHopped = false;
  DefaultEventSubscriptions _subscriptions;
};

}  // namespace vantor
