#pragma once

#include "engine/base/Math.h"
#include "engine/types/Enum.h"

namespace vantor {

class EntityController;
class EntityParameter;
struct ParameterChangeInfo;

ENGINE_ENUM(ImpactType, Hit, Ram);

// Raised on the dispatcher of an entity that is pushed.
struct ImpactEvent {
  ImpactType type = ImpactType::Hit;
  engine::Vector3 position, direction;  // the way that the blow goes
  float pushingForce = 0;
};

// How pushes work: the PUSHING_FORCE of one entity against the PUSHING_RESISTANCE of another.
//
//   const float strength = ImpactHelper::GetHittingStrengthFraction(obstacle, train, ImpactType::Ram);
//   ImpactHelper::ModifySpeed(train, EntityParameters::CURRENT_SPEED, EntityParameters::MAX_SPEED, strength, way, 0.1f,
//   {});
class ImpactHelper {
 public:
  // Nothing happens when the source has no force.
  static void SendImpactEvent(EntityController& source, EntityController& target, ImpactType type,
                              engine::Vector3 position, engine::Vector3 direction);

  // Which part of a push acts. A positive one takes that part of the speed, a negative one throws back. A resistance
  // or fraction of -1 makes immune.
  static float GetHittingStrengthFraction(float pushingForce, float pushingResistance, float hitResistanceFraction,
                                          float ramResistanceFraction, ImpactType type);
  static float GetHittingStrengthFraction(float pushingForce, EntityController& target, ImpactType type);
  static float GetHittingStrengthFraction(EntityController& source, EntityController& target, ImpactType type);

  // Slows the target, but not below that fraction of its highest speed; or throws it back, if it looks against the
  // push.
  static void ModifySpeed(EntityController& target, const EntityParameter& speedParameter,
                          const EntityParameter& maxSpeedParameter, float strengthFraction, engine::Vector3 direction,
                          float minSpeedFractionToDecelerate, const ParameterChangeInfo& parameterInfo);
};

}  // namespace vantor
