#pragma once

#include "engine/base/Math.h"
#include "entities/model/VersionedEntityController.h"

// What components of an entity tell each other on its own dispatcher.
namespace vantor {

// Ends the entity's life: it is reset, and goes back to its pool or is destroyed. Raise it on the dispatcher itself.
struct DoResetEntityEvent {};

// Something has entered the area in which the entity does something.
struct DoInteractEntityEvent {};

// For a shot: whom it flies to.
struct DoSetTargetEntityEvent {
  VersionedEntityController Target;
  engine::Vector3 LastTargetPosition;
};

struct PickUpEvent {
  VersionedEntityController picker;
};

// A weapon has fired.
struct ShootEvent {};

}  // namespace vantor
