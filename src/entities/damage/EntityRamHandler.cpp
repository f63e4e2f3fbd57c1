/*
 * Looks in each update for entities that its boxes overlap, and throws and hurts them by its share
 * of the top speed. OnUpdate drops cooldowns that are over, FindContacts collects the colliders,
 * and Ram handles each enabled entity that has no entry in _lastRamTimes. Ram also sends an impact
 * event back to the root of its own hierarchy, through which a ram can cost speed.
 */
#include "entities/damage/EntityRamHandler.h"

#include <algorithm>

#include "core/values/MathHelper.h"
#include "engine/base/App.h"
#include "engine/collision/CollisionWorld.h"
#include "engine/types/Describe.h"
#include "entities/damage/EntityThrowable.h"
#include "entities/damage/ImpactHelper.h"
#include "entities/model/EntityView.h"
#include "entities/simulation/SimulationService.h"

namespace vantor {
namespace {

constexpr float kReach = 15;  // from a box to the objects of colliders that it touches; others are parts of the land

}  // namespace

void EntityRamHandler::Describe(engine::TypeBuilder& type) {
  type.Class<EntityRamHandler>()
      .Base<EntityComponent>()
      .Field("m_cooldown", &EntityRamHandler::m_cooldown)
      .Field("_layerMask", &EntityRamHandler::_layerMask)
      .Field("_excludedTags", &EntityRamHandler::_excludedTags)
      .Field("_pushForce", &EntityRamHandler::_pushForce)
      .Field("_verticalPushForce", &EntityRamHandler::_verticalPushForce)
      .Field("_ramVFX", &EntityRamHandler::_ramVFX)
      .Field("_collders", &EntityRamHandler::_collders);
}

void EntityRamHandler::OnUpdate() {
  const double now = SimulationService::Now();
  // Entries of lives that are over go too, so the list doesn't grow with entities that are gone.
  std::erase_if(_lastRamTimes,
                [&](const auto& last) { return last.first.IsOutdated() || m_cooldown < now - last.second; });
  FindContacts();
  const float speed = Controller().GetParameterValue(EntityParameters::CURRENT_SPEED),
              maxSpeed = Controller().GetParameterValue(EntityParameters::MAX_SPEED);
  // Without a maximum the share is 0, which avoids a division by zero.
  const float speedFraction = maxSpeed > 0 ? engine::Clamp01(speed / maxSpeed) : 0;
  const int life = Model().Version();
  // A ram can have effects on this entity too; once it is disabled or in another life, the
  // remaining contacts are no longer its own.
  for (size_t i = 0; i < _contacts.size() && Controller().Enabled() && Model().Version() == life; ++i) {
    const Contact contact = _contacts[i];
    const auto view = contact.collider ? contact.collider->Get<EntityView>() : engine::Ref<EntityView>();
    if (!view || !view->Controller().Enabled()) continue;
    const VersionedEntityController victim = view->Controller();
    if (std::ranges::find(_lastRamTimes, victim, &std::pair<VersionedEntityController, double>::first) !=
        _lastRamTimes.end()) {
      continue;
    }
    Ram(*victim, contact.box->Transform(), speedFraction);
  }
}

void EntityRamHandler::FindContacts() {
  _contacts.clear();
  // Room for 100 colliders per box without allocating in each update.
  std::array<engine::Ref<engine::Collider>, 100> found;
  for (const engine::Ref<engine::BoxCollider>& box : _collders) {
    if (!box) continue;
    const engine::Transform& place = box->Transform();
    // The overlap takes half the size: a box of 2 metres reaches 1 metre to each side of its
    // position.
    const size_t count = engine::CollisionWorld::Current().OverlapBox(
        place.Position(), box->Size() * 0.5f * place.LocalScale(), place.Rotation(), found, _layerMask);
    for (size_t i = 0; i < count; ++i) {
      if (SqrDistance(found[i]->Transform().Position(), place.Position()) > kReach * kReach) continue;
      // A collider in several boxes is kept once, with the first box, whose forward direction Ram
      // then uses.
      if (std::ranges::find(_contacts, found[i], &Contact::collider) == _contacts.end()) {
        _contacts.push_back({found[i], box.Get()});
      }
    }
  }
}

void EntityRamHandler::Ram(EntityController& victim, const engine::Transform& box, float speedFraction) {
  // Leaves before the entry in _lastRamTimes, so excluded ones have no cooldown.
  if (victim.Tags().Contains(_excludedTags)) return;
  const engine::Vector3 forward = box.Forward(), position = box.Position(), place = victim.TargetPosition();
  if (const auto throwable = victim.Transforms().target->GetInParents<EntityThrowable>()) {
    // Ahead along the box and up, both by speed: at half speed, forces of 4 and 6 give 2 ahead and
    // 3 up.
    throwable->Throw(
        Controller().GetParameterValue(EntityParameters::PUSHING_FORCE),
        engine::Vector3(forward.x * _pushForce, _verticalPushForce, forward.z * _pushForce) * speedFraction);
  }
  // An entity with several colliders has several contacts; this entry makes OnUpdate skip the
  // others in the same pass.
  _lastRamTimes.emplace_back(victim, SimulationService::Now());
  // At half speed, an ATTACK of 150 percent and a DAMAGE of 40 take 0.5 * 1.5 * 40 = 30.
  const float damage = speedFraction * PercentageToFraction(Controller().GetParameterValue(EntityParameters::ATTACK)) *
                       Controller().GetParameterValue(EntityParameters::DAMAGE);
  victim.AddParameter(
      EntityParameters::CURRENT_HEALTH, -damage,
      ParameterChangeInfo().HitRay(position, forward).SourceInstanceId(InstanceId()).AttackType(EAttackType::Ramming));
  _ramVFX.Spawn(place, engine::Quaternion::Look(forward));
  // The push points against the ram, so for the one who rams it comes from ahead.
  ImpactHelper::SendImpactEvent(victim, Controller().View()->RootParentControllerInHierarchy(), ImpactType::Ram,
                                victim.Transforms().root->Position(), -forward);
}

}  // namespace vantor
