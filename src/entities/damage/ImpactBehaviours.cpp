/*
 * Runs a configured chain of reactions to a hit over one list of impacts. ImpactBehaviours fills
 * the list with the single hit and hands it to each behaviour in turn. The area behaviour replaces
 * it with an entry for each target in reach, while the damage and throw behaviours only read what
 * they are given. Order therefore matters: an area step placed after a damage step does not widen
 * that damage.
 */
#include "entities/damage/ImpactBehaviours.h"

#include "core/values/MathHelper.h"
#include "engine/types/Describe.h"
#include "entities/damage/EntityThrowable.h"
#include "entities/damage/ImpactHelper.h"

namespace vantor {

using engine::Vector3;

void AImpactBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<AImpactBehaviourSO>().Base<engine::DataAsset>();
}

void ImpactBehaviours::Describe(engine::TypeBuilder& type) {
  type.Class<ImpactBehaviours>().Field("_impactBehaviours", &ImpactBehaviours::_impactBehaviours);
}

// Whoever is hit may hit back, so the list is this call's own while it runs.
void ImpactBehaviours::OnImpact(const ImpactData& impact) {
  // A nested call finds an empty cache and grows storage of its own, while calls one after another
  // reuse the capacity handed back at the end.
  std::vector<ImpactData> impacts = std::exchange(_impactsCache, {});
  impacts.assign(1, impact);
  for (const engine::Ptr<AImpactBehaviourSO>& behaviour : _impactBehaviours) {
    if (behaviour) behaviour->OnImpact(impacts);
  }
  _impactsCache = std::move(impacts);
}

// --- everybody around ---

void ImpactAOEBehaviour::Describe(engine::TypeBuilder& type) {
  type.Class<ImpactAOEBehaviour>()
      .Base<AImpactBehaviourSO>()
      .Field("_targetGroups", &ImpactAOEBehaviour::_targetGroups)
      .Field("_centerGroups", &ImpactAOEBehaviour::_centerGroups)
      .Field("_radius", &ImpactAOEBehaviour::_radius)
      .Field("_damageFallOffMultiplier", &ImpactAOEBehaviour::_damageFallOffMultiplier);
}

// Falls in a straight line from 1 at the centre to the multiplier at the edge. With a radius of 4
// and a multiplier of 0.2, a distance of 3 leaves 1 - 0.75 * 0.8 = 0.4. The test for a positive
// distance also keeps a radius of 0 out of the division.
float ImpactAOEBehaviour::FallOff(float distance) const {
  return distance > 0 ? 1 - distance / _radius * (1 - _damageFallOffMultiplier) : 1;
}

engine::Vector3 ImpactAOEBehaviour::FindCenter(const EntityController& source, const EntityController& target) const {
  if (_centerGroups.empty()) return source.TargetPosition();
  const Vector3 place = target.TargetPosition();
  // Starts immeasurably far away, so when the centre groups have no members the point returned is
  // out of reach and the target is not hit.
  Vector3 nearest = engine::kOne * std::numeric_limits<float>::max();
  for (const EEntityGroup group : _centerGroups) {
    for (const EntityController& around : _entityService->GetControllers(group)) {
      const Vector3 center = around.TargetPosition();
      if (SqrDistance(center, place) < SqrDistance(nearest, place)) nearest = center;
    }
  }
  return nearest;
}

void ImpactAOEBehaviour::OnImpact(std::vector<ImpactData>& impacts) {
  _hits.clear();
  for (const ImpactData& impact : impacts) {
    for (const EEntityGroup group : _targetGroups) {
      for (EntityController& target : _entityService->GetControllers(group)) {
        const Vector3 center = FindCenter(*impact.sourceEntity, target);
        // Reach is measured to the bounds, so a large target can be hit though its target position
        // lies outside the radius.
        const float distance = target.Model().Bounds().Distance(center);
        // Written as a negation so that a distance that is not a number is skipped too.
        if (!(distance <= std::max(_radius, 0.f))) continue;
        // Each pairing of an impact with a listed group member adds its own entry, so a target
        // whose group is listed twice is hit twice. The copy keeps the source, hit point and
        // element of the original hit.
        ImpactData& hit = _hits.emplace_back(impact);
        hit.targetEntity = &target;
        hit.damage *= FallOff(distance);
        hit.direction = (target.TargetPosition() - center).Normalized();
        hit.attackType = hit.attackType | EAttackType::AOE;
      }
    }
  }
  // The old list ends up in _hits, where its storage serves the next call.
  impacts.swap(_hits);
}

// --- damage ---

void ImpactDamageBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<ImpactDamageBehaviourSO>().Base<AImpactBehaviourSO>();
}

void ImpactDamageBehaviourSO::OnImpact(std::vector<ImpactData>& impacts) {
  if (impacts.empty()) return;
  const int source = impacts[0].sourceEntity->Transforms().root->InstanceId();  // whoever is hurt may destroy it
  for (const ImpactData& impact : impacts) {
    EntityController* const target = impact.targetEntity;
    if (target == nullptr) continue;
    const auto info = ParameterChangeInfo()
                          .ElementaryType(impact.elementaryType)
                          .AttackType(impact.attackType)
                          .SourceInstanceId(source)
                          .HitRay(impact.hitPoint, impact.direction);
    // The damage is negated because it is added to the health. The push event below goes out even
    // when the damage is 0.
    target->AddParameter(EntityParameters::CURRENT_HEALTH, -impact.damage, info);
    ImpactHelper::SendImpactEvent(*impact.sourceEntity, *target, ImpactType::Hit, impact.hitPoint, impact.direction);
  }
}

// --- throws ---

void ImpactThrowBehaviourSO::Describe(engine::TypeBuilder& type) {
  type.Class<ImpactThrowBehaviourSO>()
      .Base<AImpactBehaviourSO>()
      .Field("_pushForce", &ImpactThrowBehaviourSO::_pushForce)
      .Field("_verticalPushForce", &ImpactThrowBehaviourSO::_verticalPushForce)
      .Field("_ramVFX", &ImpactThrowBehaviourSO::_ramVFX);
}

void ImpactThrowBehaviourSO::OnImpact(std::vector<ImpactData>& impacts) {
  for (const ImpactData& impact : impacts) {
    if (impact.targetEntity == nullptr) continue;
    const auto throwable = impact.targetEntity->GetEntityComponent<EntityThrowable>();
    if (!throwable) continue;
    // Flattened and brought to length 1 before scaling, so a steep hit pushes sideways as hard as
    // a level one. The lift comes from _verticalPushForce alone.
    const Vector3 way = FromXZ(XZ(impact.direction).Normalized());
    throwable->Throw(impact.sourceEntity->GetParameterValue(EntityParameters::PUSHING_FORCE),
                     way * _pushForce + engine::kUp * _verticalPushForce);
    _ramVFX.Spawn(impact.targetEntity->Transforms().vfx->Position(), engine::Quaternion::Look(way));
  }
}

}  // namespace vantor
