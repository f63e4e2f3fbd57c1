#pragma once

#include <optional>

#include "engine/base/Math.h"

namespace engine {
class Component;
class TypeBuilder;
}  // namespace engine

namespace vantor {

class EntityComponent;
class EntityController;
class TargetingEventQueue;

// Who looks for targets, and from where:
//
//   TargetBehaviourRequest(Controller()).Range(20).EventQueue(_queue.Get())
struct TargetBehaviourRequest {
  static void Describe(engine::TypeBuilder& type);

  TargetBehaviourRequest() = default;
  // From where others aim at it, as far as its RANGE.
  TargetBehaviourRequest(EntityController& entity);
  TargetBehaviourRequest(const EntityComponent& component);
  // From a place, for nobody.
  explicit TargetBehaviourRequest(const engine::Component& place);

  TargetBehaviourRequest Entity(EntityController* value) const { return With(&TargetBehaviourRequest::entity, value); }
  TargetBehaviourRequest Position(engine::Vector3 value) const {
    return With(&TargetBehaviourRequest::position, value);
  }
  TargetBehaviourRequest Direction(engine::Vector3 value) const {
    return With(&TargetBehaviourRequest::direction, value);
  }
  TargetBehaviourRequest Range(std::optional<float> value) const { return With(&TargetBehaviourRequest::range, value); }
  TargetBehaviourRequest EventQueue(TargetingEventQueue* value) const {
    return With(&TargetBehaviourRequest::eventQueue, value);
  }

  EntityController* entity = nullptr;
  engine::Vector3 position, direction;
  std::optional<float> range;  // absent means any distance
  TargetingEventQueue* eventQueue = nullptr;

 private:
  template <class T>
  TargetBehaviourRequest With(T TargetBehaviourRequest::* field, T value) const {
    TargetBehaviourRequest copy = *this;
    copy.*field = value;
    return copy;
  }
};

}  // namespace vantor
