#pragma once

#include "engine/content/AssetReference.h"
#include "engine/scene/SceneObject.h"
#include "framework/events/EventSubscriptions.h"
#include "run/train/TrainBrake.h"

namespace vantor {

class EntityService;
class InfiniteLevelView;
struct EnvironmentShown;

// In the scene of the station: while the workshop's page is open, the country sinks away, a yard comes up around the
// train, and the train stands in it with its companions.
class EquipmentEnvironmentOrchestrator : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

 private:
  // Things that go up and down together, each from where it stood when it came in.
  class TransformsData {
   public:
    void Add(engine::Transform& transform) { _datas.emplace_back(&transform, transform.Position().y); }
    bool IsEmpty() const { return _datas.empty(); }
    void SetVisible(bool isVisible) const;
    void Place(float y);
    bool MoveTowards(float y, float smoothTime);  // true when it is there

   private:
    std::vector<std::pair<engine::Ref<engine::Transform>, float>> _datas;
    float _currentY = 0, _speedY = 0;
  };

  void OnEnvironmentShown(const EnvironmentShown& event);
  engine::Task<> Show(bool shown);
  engine::Task<> LoadEnvironment();
  void StopTrain();
  void StartSlide();

  engine::AssetReference _environment;
  engine::Ref<engine::SceneObject> _equipmentCamera, _menuCamera;
  engine::Ref<InfiniteLevelView> _menuLevelView;
  float _environmentDepth = 100, _menuVisualsDepth = 100, _smoothTime = 0.5f;

  bool _shown = false, _isAnimated = false;
  TransformsData _menuTransforms, _environmentTransforms;
  engine::Task<> _environmentInitTask;
  TrainBrake _brake;
  CachedService<EntityService> _entityService;
  CachedService<EventDispatcherService> _eventDispatcherService;
  DefaultEventSubscriptions _eventSubscriptions;
};

}  // namespace vantor
