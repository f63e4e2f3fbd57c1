#pragma once

#include "configuration/types/EntityParameterBaseValue.h"
#include "entities/model/EntityComponent.h"
#include "framework/events/EventSubscriptions.h"

namespace vantor {

class EntityService;
class LoadoutService;
class WagonSpawnerView;
struct ImpactRecalculationRequested;

// Makes its entity the player's train, with the parameters that his gear and the train road give it.
class EntityPlayer : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  const engine::Ref<vantor::WagonSpawnerView>& WagonSpawnerView() const noexcept { return _wagonSpawnerView; }

  void OnEnable() override;
  void OnDisable() override;
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnImpactRecalculationRequested(const ImpactRecalculationRequested& impact);
  void RecalculatePlayerParameters(const std::vector<EntityParameterBaseValue>& equipment);
  void SetVfxRoot();

  engine::Ref<vantor::WagonSpawnerView> _wagonSpawnerView;
  CachedService<EntityService> _entityService;
  CachedService<LoadoutService> _loadoutService;
  DefaultEventSubscriptions _eventSubscriptions;
};

}  // namespace vantor
