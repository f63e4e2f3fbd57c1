/*
 * Looks up the configuration of an ability, a perk or a wagon and answers a card's questions about
 * it. Init of each kind runs the base Init first, which stores the id and level, and then finds
 * its own entry in the combat configuration. IconId and Config read that entry without a check, so
 * a successful Init must come before them.
 */
#include "screens/upgrade/UpgradeButtonPlugins.h"

#include "configuration/game/CombatConfigDTO.h"
#include "engine/base/Error.h"
#include "engine/types/Describe.h"
#include "screens/upgrade/UpgradeButtonParts.h"

namespace vantor {

namespace {

// Turns a missing entry into an exception that names the id, so that Init fails at once and
// _config isn't set to null. The entry is passed through as a pointer and not copied.
template <class T>
const T* Found(const T* config, const std::string& id) {
  if (config == nullptr) throw engine::KeyNotFoundError("The configuration has no " + id + " for this card.");
  return config;
}

}  // namespace

void AUpgradeButtonPlugin::Describe(engine::TypeBuilder& type) { type.Class<AUpgradeButtonPlugin>().Base<Component>(); }

// Takes only the current level out of EntityLevel; the overrides count the next one from it.
void AUpgradeButtonPlugin::Init(const CombatConfigDTO&, const std::string& loadoutId, EntityLevel level) {
  _loadoutId = loadoutId;
  _level = level.current;
}

void UpgradeButtonPluginAbility::Describe(engine::TypeBuilder& type) {
  type.Class<UpgradeButtonPluginAbility>()
      .Base<AUpgradeButtonPlugin>()
      .Field("_cooldownPlate", &UpgradeButtonPluginAbility::_cooldownPlate)
      .Option("Required")
      .Field("_energyCostPlate", &UpgradeButtonPluginAbility::_energyCostPlate)
      .Option("Required");
}

// Each plate gets the value of the level that the player has and that of the one after: at level 2
// the cooldowns of levels 2 and 3, then the costs of both. The costs are cast because the plate
// takes floats.
void UpgradeButtonPluginAbility::Init(const CombatConfigDTO& combat, const std::string& loadoutId, EntityLevel level) {
  AUpgradeButtonPlugin::Init(combat, loadoutId, level);
  _config = Found(combat.GetAbilityById(loadoutId), loadoutId);
  _cooldownPlate->Init(AtLevel(_config->cooldown, _level), AtLevel(_config->cooldown, _level + 1));
  _energyCostPlate->Init(static_cast<float>(AtLevel(_config->cost, _level)),
                         static_cast<float>(AtLevel(_config->cost, _level + 1)));
}

std::string UpgradeButtonPluginAbility::IconId() const { return _config->iconId; }
const ILoadoutConfig& UpgradeButtonPluginAbility::Config() const { return *_config; }

void UpgradeButtonPluginPerk::Describe(engine::TypeBuilder& type) {
  type.Class<UpgradeButtonPluginPerk>().Base<AUpgradeButtonPlugin>();
}

void UpgradeButtonPluginPerk::Init(const CombatConfigDTO& combat, const std::string& loadoutId, EntityLevel level) {
  AUpgradeButtonPlugin::Init(combat, loadoutId, level);
  _config = Found(combat.GetPerkById(loadoutId), loadoutId);
}

std::string UpgradeButtonPluginPerk::IconId() const { return _config->iconId; }
const ILoadoutConfig& UpgradeButtonPluginPerk::Config() const { return *_config; }

void UpgradeButtonPluginWagon::Describe(engine::TypeBuilder& type) {
  type.Class<UpgradeButtonPluginWagon>().Base<AUpgradeButtonPlugin>();
}

void UpgradeButtonPluginWagon::Init(const CombatConfigDTO& combat, const std::string& loadoutId, EntityLevel level) {
  AUpgradeButtonPlugin::Init(combat, loadoutId, level);
  _config = Found(combat.GetWagonById(loadoutId), loadoutId);
}

// Wagons have an icon for each level, and the card shows that of the level on offer: at level 2
// the icon of level 3. Abilities and perks have a single one.
std::string UpgradeButtonPluginWagon::IconId() const { return AtLevel(_config->iconId, _level + 1); }
const ILoadoutConfig& UpgradeButtonPluginWagon::Config() const { return *_config; }

}  // namespace vantor
