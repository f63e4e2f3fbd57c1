#pragma once

#include "core/services/ServicesManager.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

class SimulationService;
class UIService;
class UpgradeBoxIdSO;
class UpgradeService;
struct PickUpEvent;

// A pickup that brings a level-up. The simulation stands still until the player has chosen.
class EntityUpgrade : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnPickedUp(const PickUpEvent&);

  std::vector<engine::Ptr<UpgradeBoxIdSO>> _upgrades;
  CachedService<SimulationService> _simulationService;
  CachedService<UIService> _uiService;
  CachedService<UpgradeService> _upgradeService;
};

}  // namespace vantor
