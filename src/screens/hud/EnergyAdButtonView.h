#pragma once

#include "entities/model/VersionedEntityController.h"
#include "entities/simulation/SimulationService.h"
#include "ui/buttons/ARewardedButtonAny.h"

namespace vantor {

class EntityService;
class GameConfigService;
struct CommonConfigDTO;
struct EntityParameterDTO;

// Offers energy for an ad, when there is little of it and the run has gone on for a while. Once in a run.
class EnergyAdButtonView : public RewardedGameButton {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool GetRewardedButtonInteractability() const override;
  void SetVisibility(bool isVisible) override;

  void OnWake() override;
  void OnEnable() override;
  void OnFrame() override;
  void OnDestroy() override;

 protected:
  void OnRewardedAdStarted() override;
  void OnRewardedAdEnded(AD_STATUS status) override;

 private:
  const CommonConfigDTO& Common() const;
  void Unsubscribe();
  void OnEnergyAmountChanged(const EntityParameterDTO&) { SetRewardedButtonInteractability(); }
  float Amount() const;
  float MaxAmount() const;
  bool IsFull() const { return Amount() >= MaxAmount(); }

  std::string _energyTextTemplate;
  engine::Ref<engine::SceneObject> container;  // with the button in it

  CachedService<GameConfigService> _gameConfigService;
  CachedService<EntityService> _entityService;
  CachedService<SimulationService> _simulationService;
  CachedService<EventDispatcherService> _eventDispatcherService;
  engine::Ptr<IToken> _pauseToken;
  VersionedEntityController _energyController;
  bool minEnergyReached = false;
  double _showFrom = 0;  // game time
};

}  // namespace vantor
