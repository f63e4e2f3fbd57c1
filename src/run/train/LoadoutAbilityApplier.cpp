/*
 * Matches the ability entities under the train to the loadout, at initialization and whenever its
 * ability part changes. Those no longer wanted go first; then the ones still held take their level
 * again, and missing ones are made from the prefab. A reset stops listening and removes them all.
 */
#include "run/train/LoadoutAbilityApplier.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "loadout/items/LoadoutService.h"
#include "run/train/EntityAbility.h"

namespace vantor {

using engine::Ref;

void LoadoutAbilityApplier::Describe(engine::TypeBuilder& type) {
  type.Class<LoadoutAbilityApplier>()
      .Base<EntityComponent>()
      .Field("_abilityPrefab", &LoadoutAbilityApplier::_abilityPrefab)
      .Option("Required")
      .Field("_abilityParent", &LoadoutAbilityApplier::_abilityParent)
      .Option("Required");
}

void LoadoutAbilityApplier::OnInitialize() {
  _loadoutService->OnLoadoutChanged.Add(this, &LoadoutAbilityApplier::OnLoadoutChanged);
  ReapplyAbilities();
}

void LoadoutAbilityApplier::OnReset(bool) {
  _loadoutService->OnLoadoutChanged.Remove(this, &LoadoutAbilityApplier::OnLoadoutChanged);
  RemoveOldAbilities({});
}

void LoadoutAbilityApplier::OnLoadoutChanged(ELoadoutMask mask) {
  if (Has(mask, ELoadoutMask::ABILITY)) ReapplyAbilities();
}

void LoadoutAbilityApplier::ReapplyAbilities() {
  const std::vector<const AbilityConfigDTO*> current = _loadoutService->GetAbilities(true);
  // Has to come before the search below, which calls Id on each held ability: this also drops
  // references that have become empty.
  RemoveOldAbilities(current);
  for (const AbilityConfigDTO* config : current) {
    if (config->id.empty()) continue;
    const auto held = std::ranges::find(_abilities, config->id, [](const auto& ability) { return ability->Id(); });
    if (held != _abilities.end()) {
      (*held)->Reapply();
    } else {
      _abilities.push_back(engine::SceneObject::Instantiate(*_abilityPrefab, _abilityParent.Get()));
      // It's in the list before Init announces it to listeners.
      _abilities.back()->Init(*config);
    }
  }
}

void LoadoutAbilityApplier::RemoveOldAbilities(const std::vector<const AbilityConfigDTO*>& current) {
  // Moves the kept ones to the front, going by the address of the configuration, not by its id.
  // With A, B and C held and A and C wanted, B ends up at the back and is removed.
  const auto old = std::ranges::partition(_abilities, [&](const Ref<EntityAbility>& ability) {
    return ability && std::ranges::find(current, &ability->Config()) != current.end();
  });
  // Copied and taken off the list before the first reset is raised, so listeners find the list
  // already without them and can't disturb the loop.
  const std::vector<Ref<EntityAbility>> removed(old.begin(), old.end());
  _abilities.erase(old.begin(), old.end());
  for (const Ref<EntityAbility>& ability : removed) {
    if (ability) ability->EventDispatcher()->Raise<DoResetEntityEvent>();
  }
}

}  // namespace vantor
