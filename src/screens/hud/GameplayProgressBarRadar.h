#pragma once

#include <optional>

#include "engine/content/DataAsset.h"
#include "engine/motion/AnimationCurve.h"
#include "entities/targeting/TargetBehaviourContainer.h"
#include "framework/events/EventSubscriptions.h"
#include "railway/RailwaysController.h"

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace vantor {

class EntityService;
struct LevelTilesActualized;

class GameplayProgressBarConfigSO : public engine::DataAsset {
 public:
  struct MarkerData {
    static void Describe(engine::TypeBuilder& type);
    engine::Ptr<engine::Sprite> sprite;
    TargetBehaviourContainer targetBehaviour;  // finds those that are marked with it
  };
  static void Describe(engine::TypeBuilder& type);

  std::string _progressTextFormat = "{0:00}%";
  std::vector<MarkerData> _markersData;
  float _distanceBetweenDefaultWaypoints = 100;  // on the strip
  int _defaultWaypointAfterFinishCount = 0;
  float _scaleFactor = 1;  // of the strip to the railway
};

// The way ahead: a strip of waypoints that runs below a train, with marks for what waits there.
class GameplayProgressBarRadar : public engine::Component {
 public:
  static constexpr int _maxPercentageValue = 99;
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnFrame() override;
  void OnDestroy() override { _subscriptions.Clear(); }

 private:
  struct MarkerPosition {
    float position = 0;  // along the railway
    engine::Ptr<engine::Sprite> sprite;
  };
  void OnRailwaysGenerated(const RailwaysGenerated&);
  void OnTilesActualized(const LevelTilesActualized&) { FillBar(); }
  std::vector<MarkerPosition> FindMarkers() const;
  void FillBar();
  int PositionToIndex(float position) const;
  engine::Image& Place(const engine::Ref<engine::Image>& prefab, int index);
  void SetPosition(float position);

  engine::Ref<engine::Label> _progressText;
  engine::Ref<engine::RectTransform> _progressContent;
  engine::Ref<engine::Image> _markerPrefab, _defaultWaypointPrefab;
  engine::Ptr<GameplayProgressBarConfigSO> _config;

  CachedService<EntityService> _entityService;
  DefaultEventSubscriptions _subscriptions;
  float _totalDistance = 0;
  std::optional<float> _initialPosition;
  int _shownTenths = -1;  // of a percent
};

// The train over the strip bobs as fast and as high as it runs.
class GameplayProgressBarTrain : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnFrame() override;

 private:
  engine::Ref<engine::RectTransform> _movableAnchor;
  float m_amplitude = 0, m_loopDuration = 1;
  engine::AnimationCurve m_curve = engine::AnimationCurve::Linear();
  CachedService<EntityService> _entityService;
  float m_time = 0;  // in loops
};

}  // namespace vantor
