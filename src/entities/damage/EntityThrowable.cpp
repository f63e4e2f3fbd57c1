/*
 * Throws an entity by splitting its flight in two: the navigation agent carries the sideways
 * motion, while the height is integrated here and shown as the agent's base offset. Throw adds to
 * both speeds and puts on a stun effect. OnUpdate applies gravity each frame until height and
 * upward speed are both used up, and EndStun then takes the effect off.
 */
#include "entities/damage/EntityThrowable.h"

#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/types/Describe.h"
#include "entities/damage/ImpactHelper.h"

namespace vantor {

using engine::Ptr;

void EntityThrowable::Describe(engine::TypeBuilder& type) {
  type.Class<EntityThrowable>()
      .Base<EntityComponent>()
      .Requires<engine::NavigationAgent>()
      .Field("_gravityScale", &EntityThrowable::_gravityScale)
      .Field("_maxVerticalVelocity", &EntityThrowable::_maxVerticalVelocity);
}

void EntityThrowable::OnInitialize() {
  _agent = Get<engine::NavigationAgent>();
  _verticalVelocity = _verticalOffset = 0;
  _agent->SetBaseOffset(0);
}

void EntityThrowable::Throw(float pushingForce, engine::Vector3 force) {
  // Made at the first call and shared by all throwables, so the custom effect id is created just
  // once.
  static const Ptr<const EffectDefinition> stun = engine::New<EffectDefinition>(
      EffectDefinition::Create(EffectId::CreateCustom(), "ThrowStun")
          .Modifier(ParameterModifierDefinition::Modify(EntityParameters::STUNNED).Add(1)));
  if (!_agent || !_agent->IsEnabled()) return;
  const float strength =
      std::abs(ImpactHelper::GetHittingStrengthFraction(pushingForce, Controller(), ImpactType::Ram));
  if (FastApproximately(strength, 0)) return;
  // A throw in mid-air keeps the stun already held, so EndStun has a single one to remove.
  if (!_stunEffect) _stunEffect = Model().Effects().AddEffect(stun, Controller(), 0);
  _agent->SetVelocity(_agent->Velocity() + WithY(force, 0) * strength);
  // Only the top is capped. A leftover fall of -6 and a push of 10 give a rise of 4.
  _verticalVelocity = std::min(force.y * strength + _verticalVelocity, _maxVerticalVelocity);
}

void EntityThrowable::OnUpdate() {
  // Both tests are needed: right after a throw the height is still 0, and past the peak the speed
  // is already negative.
  if (_verticalOffset <= kEpsilon && _verticalVelocity <= kEpsilon) return EndStun();
  const float delta = engine::Time().delta;
  _verticalVelocity += delta * engine::CollisionWorld::Current().Gravity().y * _gravityScale;
  _verticalOffset = std::max(0.f, _verticalOffset + delta * _verticalVelocity);
  _agent->SetBaseOffset(_verticalOffset);
}

void EntityThrowable::EndStun() {
  if (const Ptr<Effect> stun = std::exchange(_stunEffect, nullptr)) stun->MarkAsDestroyed();
}

}  // namespace vantor
