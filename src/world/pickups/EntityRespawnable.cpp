/*
 * Carries an entity's parameters from one life to the next through a second entity. On reset the
 * base values go into spawning data that bears the entity's config id; on initialize an entity is
 * looked up by that id, its values are copied over, and it is reset in turn. Ignored parameters
 * are left out both when saving and when restoring.
 */
#include "world/pickups/EntityRespawnable.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"

namespace vantor {

void EntityRespawnable::Describe(engine::TypeBuilder& type) {
  type.Class<EntityRespawnable>()
      .Base<EntityComponent>()
      .Field("_parametersToIgnore", &EntityRespawnable::_parametersToIgnore)
      .Field("_respawnEffect", &EntityRespawnable::_respawnEffect);
}

bool EntityRespawnable::IsIgnored(const EntityParameter& parameter) const {
  return std::ranges::find(_parametersToIgnore, parameter) != _parametersToIgnore.end();
}

void EntityRespawnable::OnReset(bool) {
  SpawningData data = SpawningData().Tag(EntityTags::respawn_data).CustomConfigId(Controller().Id());
  for (const EntityParameterValue* value : Model().Parameters().Values()) {
    if (!IsIgnored(value->Parameter())) data.Parameter({value->Parameter(), value->BaseValue()});
  }
  // The effect is optional; without one the data is spawned all the same.
  if (_respawnEffect) data.Effect(engine::New<Effect>(_respawnEffect->Definition(), Controller()));
  _gameplayService->SpawnEntity(data);
}

void EntityRespawnable::OnInitialize() {
  const auto left = EntityControllerRequest(EEntityGroup::RESPAWN_DATA).ConfigId(Controller().Id());
  const VersionedEntityController data = _entityService->GetController(left);
  if (!data) return;
  for (const EntityParameterValue* value : data->Model().Parameters().Values()) {
    if (!IsIgnored(value->Parameter())) Controller().SetParameter(value->Parameter(), value->BaseValue());
  }
  // Ends the life of the data entity, so the same values are not handed out a second time.
  if (data) data->EventDispatcher()->Raise(DoResetEntityEvent{});
}

}  // namespace vantor
