#include "run/train/EntityAbility.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "loadout/upgrades/UpgradeService.h"

namespace vantor {

void EntityAbility::Describe(engine::TypeBuilder& type) { type.Class<EntityAbility>().Base<EntityComponent>(); }

const std::string& EntityAbility::Id() const noexcept { return _config->id; }

void EntityAbility::Init(const AbilityConfigDTO& config) {
  _config = &config;
  SetName(config.name);
  ApplyCooldown();
  _eventDispatcherService->Raise(EntityAbilityCreated{*this});
}

void EntityAbility::Reapply() {
  ApplyCooldown();
  _eventDispatcherService->Raise(EntityAbilityUpdated{*this});
}

void EntityAbility::ApplyCooldown() {
  const std::vector<float>& cooldowns = _config->cooldown;
  const auto level = static_cast<size_t>(std::max(_upgradeService->GetEntityLevel(_config->id).current, 1));
  Controller().SetParameter(EntityParameters::MAX_COOLDOWN,
                            cooldowns.empty() ? 0 : cooldowns[std::min(level, cooldowns.size()) - 1]);
  Controller().SetParameter(EntityParameters::COOLDOWN, 0);
}

void EntityAbility::OnReset(bool) {
  if (_config != nullptr) _eventDispatcherService->Raise(EntityAbilityDestroyed{*this});
}

}  // namespace vantor
