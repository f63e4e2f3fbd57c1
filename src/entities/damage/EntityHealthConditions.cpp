/*
 * Turns health into a share of the maximum and switches the feedback and particles of each range
 * as that share enters or leaves it. Changes of MAX_HEALTH and CURRENT_HEALTH both lead to
 * OnHealthChanged, since either one moves the share. It also keeps the last overlay visibility, so
 * that an event goes out only when the value differs.
 */
#include "entities/damage/EntityHealthConditions.h"

#include <algorithm>

#include "core/values/MathHelper.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Describe.h"
#include "entities/simulation/RunEvents.h"

namespace vantor {

void EntityHealthConditions::Describe(engine::TypeBuilder& type) {
  type.Class<EntityHealthConditions>().Base<EntityComponent>().Field("_healthRanges",
                                                                     &EntityHealthConditions::_healthRanges);
}

void EntityHealthConditions::HealthRange::Describe(engine::TypeBuilder& type) {
  type.Class<HealthRange>("vantor.HealthRange")
      .Field("healthRange", &HealthRange::healthRange)
      .Field("feedback", &HealthRange::feedback)
      .Field("particleSystemReference", &HealthRange::particleSystemReference)
      .Field("particleSystemParent", &HealthRange::particleSystemParent)
      .Field("lowHealthOverlayVisibility", &HealthRange::lowHealthOverlayVisibility);
}

void EntityHealthConditions::OnInitialize() {
  for (const EntityParameter& parameter : {EntityParameters::MAX_HEALTH, EntityParameters::CURRENT_HEALTH}) {
    Model().Parameters().Subscribe(parameter, {this, &EntityHealthConditions::OnHealthChanged});
  }
}

void EntityHealthConditions::OnReset(bool) {
  for (const EntityParameter& parameter : {EntityParameters::MAX_HEALTH, EntityParameters::CURRENT_HEALTH}) {
    Model().Parameters().Unsubscribe(parameter, {this, &EntityHealthConditions::OnHealthChanged});
  }
}

void EntityHealthConditions::OnHealthChanged(const EntityParameterDTO&) {
  const float max = Controller().GetParameterValue(EntityParameters::MAX_HEALTH);
  // Without a maximum there is no share, and the ranges stay as they were.
  if (max <= 0) return;
  const float fraction = engine::Clamp01(Controller().GetParameterValue(EntityParameters::CURRENT_HEALTH) / max);
  float visibility = 0;
  for (HealthRange& range : _healthRanges) {
    // Ranges may overlap. With 0 to 0.3 at 0.5 and 0 to 0.1 at 1, a share of 0.05 activates both,
    // and the larger visibility, 1, counts.
    range.SetActive(range.healthRange.x <= fraction && fraction <= range.healthRange.y);
    if (range.isActive) visibility = std::max(visibility, range.lowHealthOverlayVisibility);
  }
  if (FastApproximately(visibility, _previousLowHealthOverlayVisibility)) return;
  _previousLowHealthOverlayVisibility = visibility;
  if (Model().Group() == EEntityGroup::PLAYER) _eventDispatcher->Raise(LowHealthOverlayVisiblityChanged{visibility});
}

void EntityHealthConditions::HealthRange::SetActive(bool on) {
  // Health often changes within a range; without this each change would start the feedback and
  // particles anew.
  if (std::exchange(isActive, on) == on) return;
  if (feedback) on ? feedback->Play() : feedback->Stop();
  // The member is emptied whether the range goes on or off, so an instance of an earlier
  // activation is never kept.
  if (const auto shown = std::exchange(particleSystem, nullptr)) shown->MarkForDestroy();
  if (!on || particleSystemReference.IsEmpty()) return;
  particleSystem = engine::New<PoolableAssetInstance>(particleSystemReference);
  particleSystem->TryGet(particleSystemParent, true).Forget();
}

}  // namespace vantor
