/*
 * Works out how strongly one entity pushes another and what that does to a speed. SendImpactEvent
 * only announces the push on the target's dispatcher and changes no speed itself. A listener can
 * turn the force into a strength with GetHittingStrengthFraction and pass that to ModifySpeed. The
 * overloads that take entities read their parameters and end in the one that takes plain numbers,
 * and nothing is kept between calls.
 */
#include "entities/damage/ImpactHelper.h"

#include <algorithm>

#include "core/values/MathHelper.h"
#include "entities/model/EntityController.h"

namespace vantor {

using engine::Vector3;

void ImpactHelper::SendImpactEvent(EntityController& source, EntityController& target, ImpactType type,
                                   Vector3 position, Vector3 direction) {
  const float force = source.GetParameterValue(EntityParameters::PUSHING_FORCE);
  if (!FastApproximately(force, 0)) target.EventDispatcher()->Raise(ImpactEvent{type, position, direction, force});
}

float ImpactHelper::GetHittingStrengthFraction(float pushingForce, float pushingResistance, float hitResistanceFraction,
                                               float ramResistanceFraction, ImpactType type) {
  const float fraction = type == ImpactType::Ram ? ramResistanceFraction : hitResistanceFraction;
  if (FastApproximately(pushingForce, 0) || FastApproximately(pushingResistance, -1) ||
      FastApproximately(fraction, -1)) {
    return 0;
  }
  // Negative values other than -1 count as no resistance. The result is not limited to 1: a force
  // of 6 against 3 * 0.5 gives 4, and a product below 1 even strengthens the push.
  const float resistance = std::max(pushingResistance, 0.f) * std::max(fraction, 0.f);
  // Without resistance the force passes unchanged, which also avoids a division by zero.
  return resistance > kEpsilon ? pushingForce / resistance : pushingForce;
}

float ImpactHelper::GetHittingStrengthFraction(float pushingForce, EntityController& target, ImpactType type) {
  return GetHittingStrengthFraction(pushingForce, target.GetParameterValue(EntityParameters::PUSHING_RESISTANCE),
                                    target.GetParameterValue(EntityParameters::PUSHING_RESISTANCE_HIT_FRACTION),
                                    target.GetParameterValue(EntityParameters::PUSHING_RESISTANCE_RAM_FRACTION), type);
}

float ImpactHelper::GetHittingStrengthFraction(EntityController& source, EntityController& target, ImpactType type) {
  return GetHittingStrengthFraction(source.GetParameterValue(EntityParameters::PUSHING_FORCE), target, type);
}

void ImpactHelper::ModifySpeed(EntityController& target, const EntityParameter& speedParameter,
                               const EntityParameter& maxSpeedParameter, float strengthFraction, Vector3 direction,
                               float minSpeedFractionToDecelerate, const ParameterChangeInfo& parameterInfo) {
  if (FastApproximately(strengthFraction, 0)) return;
  const float speed = target.GetParameterValue(speedParameter);
  // A negative strength is an amount of speed, not a share of it, and is added as it is. Blows
  // from behind or squarely from the side are ignored.
  if (strengthFraction < 0) {
    const Vector3 forward = target.Transforms().root->Forward();
    if (Dot(XZ(forward).Normalized(), XZ(direction).Normalized()) >= 0) return;
    return target.SetParameter(speedParameter, speed + strengthFraction, parameterInfo);
  }
  const float maxSpeed = target.GetParameterValue(maxSpeedParameter);
  const float slowed = speed * (1 - std::min(strengthFraction, 1.f));
  // Leaves the parameter untouched when nothing would change, and keeps a highest speed of 0 out
  // of the divisions below.
  if (FastApproximately(speed, slowed) || FastApproximately(maxSpeed, 0)) return;
  // The inner limit is the floor and the outer one keeps that floor from speeding anyone up. With
  // a highest speed of 20 and a floor of 0.1, a speed of 10 slowed to 0.2 is raised to 2, but a
  // speed of 1 stays at 1.
  const float fraction = std::min(std::max(slowed / maxSpeed, minSpeedFractionToDecelerate), speed / maxSpeed);
  target.SetParameter(speedParameter, maxSpeed * fraction, parameterInfo);
}

}  // namespace vantor
