/*
 * Lets a card treat abilities, perks and wagons alike, through one base component with a subclass
 * for each kind. The card hands over the combat configuration, the id and the level through Init,
 * and can then ask for the icon, the configuration and the mask. Only the mask can be asked for
 * before Init, since it is a constant of the class.
 */
#pragma once

#include "engine/scene/Component.h"
#include "loadout/items/ELoadoutMask.h"
#include "loadout/upgrades/UpgradeService.h"

namespace vantor {

class UpgradeButtonStatPlate;

// What is special about the card of one kind of thing.
class AUpgradeButtonPlugin : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  // An override must call this one before it uses _level, which is 0 until then.
  virtual void Init(const CombatConfigDTO& combat, const std::string& loadoutId, EntityLevel level);
  virtual std::string IconId() const = 0;  // its address
  virtual const ILoadoutConfig& Config() const = 0;
  virtual ELoadoutMask LoadoutMask() const = 0;

 protected:
  std::string _loadoutId;
  int _level = 0;  // that the player has
};

class UpgradeButtonPluginAbility : public AUpgradeButtonPlugin {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(const CombatConfigDTO& combat, const std::string& loadoutId, EntityLevel level) override;
  std::string IconId() const override;
  const ILoadoutConfig& Config() const override;
  ELoadoutMask LoadoutMask() const override { return ELoadoutMask::ABILITY; }

 private:
  engine::Ref<UpgradeButtonStatPlate> _cooldownPlate, _energyCostPlate;
  // Not owned: it points to an entry that Init found, which must live as long as the plugin is
  // asked about it.
  const AbilityConfigDTO* _config = nullptr;
};

class UpgradeButtonPluginPerk : public AUpgradeButtonPlugin {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(const CombatConfigDTO& combat, const std::string& loadoutId, EntityLevel level) override;
  std::string IconId() const override;
  const ILoadoutConfig& Config() const override;
  ELoadoutMask LoadoutMask() const override { return ELoadoutMask::PERK; }

 private:
  const PerkConfigDTO* _config = nullptr;
};

class UpgradeButtonPluginWagon : public AUpgradeButtonPlugin {
 public:
  static void Describe(engine::TypeBuilder& type);
  void Init(const CombatConfigDTO& combat, const std::string& loadoutId, EntityLevel level) override;
  std::string IconId() const override;
  const ILoadoutConfig& Config() const override;
  ELoadoutMask LoadoutMask() const override { return ELoadoutMask::WAGON; }

 private:
  const WagonConfigDTO* _config = nullptr;
};

}  // namespace vantor
