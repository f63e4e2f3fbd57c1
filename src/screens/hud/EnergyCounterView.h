#pragma once

#include "entities/simulation/SimulationService.h"
#include "run/train/EntityEnergy.h"

namespace engine {
class FeedbackPlayer;
class Image;
class Label;
}  // namespace engine

namespace vantor {

// How much energy there is: the whole points, and a bar.
class EnergyCounterView : public engine::Component {
 public:
  // What the bar shows.
  ENGINE_NESTED_ENUM(Mode,
                     FractionOfOne,  // the way to the next whole point
                     FractionOfMax, FractionOfArtificialMax, FractionOfArtificialStep,
                     ConstantProgress);  // runs through every so many seconds of the simulation
  static void Describe(engine::TypeBuilder& type);

  void OnFrame() override;
  void OnDestroy() override { Bind({}); }

 private:
  void Bind(const engine::Ref<EntityEnergy>& energy);
  void OnEnergyAmountChanged(const EntityParameterDTO& change);
  void DebugAddEnergy();
  float GetFillAmount(float amount, float maxAmount, float time) const;

  engine::Ref<engine::Label> _currentManaText;
  engine::Ref<engine::Image> _energyFillImage;
  engine::Ref<engine::FeedbackPlayer> m_hudeAddFeedback, m_pulseFeedback;
  Mode _mode = Mode::FractionOfOne;
  float _artificialStepLimit = 0, _constantProgress = 0, _artificialMax = 0;

  EntityEnergy::Cached _entityEnergy;
  CachedService<SimulationService> _simulationService;
  engine::Ref<EntityEnergy> _previousEntityEnergy;
  float _initialTime = 0;
  float _previousAmount = 0;
  int _shownAmount = -1;
};

}  // namespace vantor
