/*
 * Fills requests for targets from whoever asks: an entity, one of its components, or a bare place.
 */
#include "entities/targeting/TargetBehaviourRequest.h"

#include "engine/types/Describe.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

using Request = TargetBehaviourRequest;

// Entity, range and queue are not described, so code has to set them.
void Request::Describe(engine::TypeBuilder& type) {
  type.Class<Request>().Field("position", &Request::position).Field("direction", &Request::direction);
}

Request::TargetBehaviourRequest(EntityController& entity)
    : entity(&entity),
      position(entity.TargetPosition()),
      direction(entity.Transforms().target->Forward()),
      range(entity.GetParameterValue(EntityParameters::RANGE)) {}

Request::TargetBehaviourRequest(const EntityComponent& component) : Request(component.Controller()) {}

// The entity stays null and the range absent, so a range filter without a custom range drops
// nobody.
Request::TargetBehaviourRequest(const engine::Component& place)
    : position(place.Transform().Position()), direction(place.Transform().Forward()) {}

}  // namespace vantor
