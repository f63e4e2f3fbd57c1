/*
 * Answers a loss of health with camera impulses, played feedback, an effect at the place of the
 * hit and a material flash, and looks after the entity's health bar and damage numbers. The
 * numbers follow the health by themselves; OnHealthChanged does the rest: it works out the hit,
 * lets a plugin correct it, measures the loss against the maximum and picks a configured range by
 * it. OnInitialize and OnReset enclose one life, while the label container is created once and
 * kept for the next.
 */
#include "entities/look/DamageListener.h"

#include <limits>

#include "core/objects/TransformHelper.h"
#include "engine/cameras/CameraImpulse.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/look/DamageLabelContainer.h"
#include "entities/look/EntityMaterialReplacer.h"
#include "entities/simulation/RunEvents.h"

namespace vantor {

using engine::Ref;
using engine::Vector3;

namespace {

// The smallest float above zero. Taken from a health of usual size it rounds away, so even the
// slightest loss passes the comparison in OnHealthChanged.
constexpr float kLeast = std::numeric_limits<float>::denorm_min();

}  // namespace

void DamageFeedbackRange::Describe(engine::TypeBuilder& type) {
  type.Class<DamageFeedbackRange>()
      .Field("healthFractionRange", &DamageFeedbackRange::healthFractionRange)
      .Field("vfx", &DamageFeedbackRange::vfx)
      .Field("damageMaterial", &DamageFeedbackRange::damageMaterial)
      .Field("cooldown", &DamageFeedbackRange::cooldown);
}

void ADamageListenerPlugin::Describe(engine::TypeBuilder& type) {
  type.Class<ADamageListenerPlugin>().Base<Component>();
}

// Unless overridden, the whole entity is the target and the normal points straight back along the
// hit.
void ADamageListenerPlugin::ProcessHit(const engine::Ray& hit, engine::Ray& hitNormal,
                                       Ref<engine::SceneObject>& target) {
  target = &Owner();
  hitNormal = {hit.origin, -hit.direction};
}

void DamageListener::Describe(engine::TypeBuilder& type) {
  type.Class<DamageListener>()
      .Base<EntityComponent>()
      .Field("_damageFeedback", &DamageListener::_damageFeedback)
      .Field("_damageHealthFractionForFullIntensity", &DamageListener::_damageHealthFractionForFullIntensity)
      .Field("_healthBarParent", &DamageListener::_healthBarParent)
      .Field("_healthBarPrefabReference", &DamageListener::_healthBarPrefabReference)
      .Field("_damageLabelParent", &DamageListener::_damageLabelParent)
      .Field("_damageLabelPrefab", &DamageListener::_damageLabelPrefab)
      .Field("_damageMaterial", &DamageListener::_damageMaterial)
      .Field("_damageFeedbackRanges", &DamageListener::_damageFeedbackRanges);
}

void DamageListener::OnWake() {
  // Made even for an empty reference, since OnReset uses it without asking.
  _healthBarInstance = engine::New<PoolableAssetInstance>(_healthBarPrefabReference);
  _plugin = Owner().Get<ADamageListenerPlugin>();
}

void DamageListener::OnInitialize() {
  Model().Parameters().Subscribe(EntityParameters::CURRENT_HEALTH, {this, &DamageListener::OnHealthChanged});
  if (!_healthBarPrefabReference.IsEmpty()) _healthBarInstance->TryGet(_healthBarParent, true).Forget();
  if (_damageLabelPrefab && !_damageLabelContainer) {
    _damageLabelContainer = engine::SceneObject::Instantiate(*_damageLabelPrefab, _damageLabelParent.Get());
  }
  if (_damageLabelContainer) {
    _damageLabelContainer->Init(Controller());
    ResetLocalTransform(_damageLabelContainer->Transform());
  }
  if (_plugin) _plugin->Init();
}

void DamageListener::OnReset(bool) {
  Model().Parameters().Unsubscribe(EntityParameters::CURRENT_HEALTH, {this, &DamageListener::OnHealthChanged});
  _healthBarInstance->MarkForDestroy();
  if (_damageLabelContainer) _damageLabelContainer->Clear();
}

void DamageListener::OnHealthChanged(const EntityParameterDTO& change) {
  const ParameterChangeInfo& info = change.sourceInfo;
  if (info.suppressFeedback || change.baseValue >= change.previousBaseValue - kLeast || !_damageFeedback) return;
  const Vector3 way = info.worldHitRay.direction;
  // This comes before Play so that the impulses start with the new direction. Their strength
  // stays: (0, 4, 0) hit along (1, 0, 0) becomes (4, 0, 0), given a way of length one. A zero way
  // is skipped, as it would wipe out the strength that the next hit reads from here.
  for (const auto& impulse : _damageFeedback->Find<engine::CameraImpulse>()) {
    const float strength = impulse->velocity.Length();
    if (way != engine::kZero) impulse->velocity = way * (strength > kLeast ? strength : 1);
  }
  // What comes from nowhere, such as a fire, hits it where it is.
  const engine::Ray hit = way != engine::kZero ? info.worldHitRay : engine::Ray{Position(), way};
  engine::Ray hitNormal{hit.origin, -way};
  Ref<engine::SceneObject> target(&Owner());
  if (_plugin) _plugin->ProcessHit(hit, hitNormal, target);

  const float health = Controller().GetParameterValue(EntityParameters::MAX_HEALTH);
  // With a maximum of 100 a loss of 5 is 0.05, which plays at 0.5 when 0.1 means full intensity.
  // Without a positive maximum the hit counts as a total loss.
  const float lost = health > 0 ? (change.previousBaseValue - change.baseValue) / health : 1;
  const float full = _damageHealthFractionForFullIntensity;
  _damageFeedback->Play(Transform().Position(), full > 0 ? engine::Clamp01(lost / full) : 1);

  const DamageFeedbackRange* range = ChooseRange(lost);
  if (range != nullptr && !range->vfx.IsEmpty()) {
    range->vfx.Spawn(hitNormal.origin, engine::Quaternion::Look(hitNormal.direction));
  }
  // The range's own material goes before the general one; with neither, nothing flashes.
  const engine::Ptr<engine::Material>& flash =
      range != nullptr && range->damageMaterial ? range->damageMaterial : _damageMaterial;
  const auto replacer = flash ? Controller().GetEntityComponent<EntityMaterialReplacer>() : nullptr;
  if (replacer) replacer->SetMaterial(flash, EntityMaterialLayer::Damage, target);
  if (_plugin) _plugin->OnDamageReceived(change);
}

const DamageFeedbackRange* DamageListener::ChooseRange(float lost) {
  _damageFeedbackLastUsageTimes.resize(_damageFeedbackRanges.size());
  const float now = _simulationService->SimulationTime();
  // Goes from last to first, so where ranges overlap the later entry wins, and one that is cooling
  // down leaves the hit to an earlier one that fits. Both bounds belong to the range. With a
  // cooldown of 2, a range used at 10 s is free again at 12 s.
  for (size_t i = _damageFeedbackRanges.size(); i-- > 0;) {
    const DamageFeedbackRange& range = _damageFeedbackRanges[i];
    if (lost < range.healthFractionRange.x || lost > range.healthFractionRange.y) continue;
    if (now < range.cooldown + _damageFeedbackLastUsageTimes[i]) continue;
    _damageFeedbackLastUsageTimes[i] = now;
    return &range;
  }
  return nullptr;
}

void DamageOverlayFeedback::Describe(engine::TypeBuilder& type) {
  type.Class<DamageOverlayFeedback>("vantor.MMF_DamageOverlay").Base<Feedback>();
}

// The strength is that of the running play, which DamageListener gives as 0 to 1.
void DamageOverlayFeedback::OnPlay(engine::FeedbackPlayer& player) {
  _eventDispatcherService->Raise(DamageOverlayEffectApplied{player.Intensity()});
}

}  // namespace vantor
