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
  // Each parameter that gear or the train road changes is what it was without them, or what the gear says, and what the
  // road adds.
  void RecalculatePlayerParameters(const std::vector<EntityParameterBaseValue>& equipment);
  std::vector<EntityParameterBaseValue> RoadRewards();
  float& BaseOf(const EntityParameter& parameter);  // the present value when it is asked for first
  void SetVfxRoot();

  engine::Ref<vantor::WagonSpawnerView> _wagonSpawnerView;
  std::vector<std::pair<EntityParameter, float>> _bases;  // without gear and road
  CachedService<EntityService> _entityService;
  CachedService<LoadoutService> _loadoutService;
  DefaultEventSubscriptions _eventSubscriptions;
};

}  // namespace vantor
