#pragma once

#include "engine/cameras/TargetGroup.h"
#include "entities/simulation/SimulationService.h"
#include "entities/targeting/TargetBehaviourContainer.h"

namespace engine {
class VirtualCamera;
}

namespace vantor {

// Tells the gameplay camera what to frame: the middle of the train, and others around it, the nearer the more. Where
// one is lost, its place keeps a part in the picture for a moment, so that the camera glides.
class CameraTargeting : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnStart() override;
  void OnFrame() override;

  // Living parts of the train; 1 at least.
  int TrainItemsCount() const noexcept { return _trainItemsCount; }

 private:
  struct StaticTarget {
    engine::Ref<engine::Transform> target;
    engine::Vector3 position;
    float weight = 0;
  };
  // A placeholder on its way out.
  struct DestroyedTarget {
    float Weight() const { return initialWeight * (1 - std::min(timePassed / duration, 1.0f)); }
    engine::Ref<engine::Transform> transform;
    float initialWeight = 0, duration = 0, timePassed = 0;
  };

  void Add(const engine::Ref<engine::Transform>& target, float weight, float radius);
  bool AddTrain(const TargetBehaviourRequest& request);
  void AddOthers(const TargetBehaviourRequest& request);
  void ReplaceLost();
  void FadeDestroyed(float seconds);
  engine::Ref<engine::Transform> TakePlaceholder(const engine::Transform& lost);

  TargetBehaviourContainer _trainSearcher, _otherTargetsSearcher;
  engine::Ref<engine::Transform> _trainCenterGroup;
  float _trainWeight = 1, _trainRadius = 0;
  float _otherTargetDistanceWithZeroWeight = 0, _otherTargetDistanceWithMaxWeight = 0;
  float _otherTargetMaxWeight = 0, _otherTargetRadius = 0;
  float _destroyedTargetsDelay = 0;
  engine::Ref<engine::Transform> _destroyedTargetsParent;
  engine::Ref<engine::VirtualCamera> _virtualCamera;
  engine::Ref<engine::TargetGroup> _targetGroup;

  CachedService<SimulationService> _simulationService;
  int _trainItemsCount = 1;
  engine::Vector3 _centerEasing;  // still to go, from the middle of a train that has grown or lost a part
  std::vector<StaticTarget> _realTargets, _previousTargets;
  std::vector<DestroyedTarget> _destroyedTargets;
  std::vector<engine::Ref<engine::Transform>> _destroyedTargetsPool;
};

}  // namespace vantor
