#pragma once

#include "core/services/ServicesManager.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

class UpgradeService;

// Gives its entity the parameters that the configuration has for it.
class EntityParameterInitializer : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;

 private:
  std::string _baseUpgradeId;  // in the list entityParameters
  CachedService<UpgradeService> _upgradeService;
};

// Changes them by a level.
class EntityBaseUpgradeView : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

 protected:
  std::string _upgradeId;  // whose level counts
  CachedService<UpgradeService> _upgradeService;
};

// By that of something that the player has.
class EntityLevelUpgradeView : public EntityBaseUpgradeView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
};

// By that of the enemies in the stage.
class EntityExponentialUpgradeView : public EntityBaseUpgradeView {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
};

}  // namespace vantor
