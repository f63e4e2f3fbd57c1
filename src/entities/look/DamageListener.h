#pragma once

#include "assets/pools/PoolableAssetInstance.h"
#include "engine/motion/Feedback.h"
#include "entities/model/EntityComponent.h"
#include "entities/simulation/SimulationService.h"

namespace engine {
class FeedbackPlayer;
class Material;
}  // namespace engine

namespace vantor {

class DamageLabelContainer;
class DamageListener;

// What a hit of some strength looks like.
struct DamageFeedbackRange {
  static void Describe(engine::TypeBuilder& type);

  engine::Vector2 healthFractionRange{0, 1};  // of the maximum, lost with one hit
  PoolableAssetReference vfx;
  engine::Ptr<engine::Material> damageMaterial;
  float cooldown = 0;  // seconds of the simulation
};

// Beside a DamageListener: knows better where its entity was hit.
class ADamageListenerPlugin : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual void Init() {}
  virtual void OnDamageReceived(const EntityParameterDTO& change) {}
  virtual void ProcessHit(const engine::Ray& hit, engine::Ray& hitNormal, engine::Ref<engine::SceneObject>& target);
};

// Shows what happens to the health of its entity: feedback, sparks, a flash, a bar, numbers.
class DamageListener : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;

 private:
  void OnHealthChanged(const EntityParameterDTO& change);
  const DamageFeedbackRange* ChooseRange(float lost);

  engine::Ref<engine::FeedbackPlayer> _damageFeedback;  // without one hits aren't shown
  float _damageHealthFractionForFullIntensity = 0.1f;
  engine::Ref<engine::Transform> _healthBarParent, _damageLabelParent;
  PoolableAssetReference _healthBarPrefabReference;
  engine::Ref<DamageLabelContainer> _damageLabelPrefab;
  engine::Ptr<engine::Material> _damageMaterial;
  std::vector<DamageFeedbackRange> _damageFeedbackRanges;

  std::vector<float> _damageFeedbackLastUsageTimes;
  engine::Ptr<PoolableAssetInstance> _healthBarInstance;
  engine::Ref<DamageLabelContainer> _damageLabelContainer;
  engine::Ref<ADamageListenerPlugin> _plugin;
  CachedService<SimulationService> _simulationService;
};

// Flashes the edges of the screen, as strongly as it is played.
class DamageOverlayFeedback : public engine::Feedback {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnPlay(engine::FeedbackPlayer& player) override;

 private:
  CachedService<EventDispatcherService> _eventDispatcherService;
};

}  // namespace vantor
