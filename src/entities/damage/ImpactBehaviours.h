#pragma once

#include "assets/pools/PoolableAssetReference.h"
#include "engine/content/DataAsset.h"
#include "entities/model/EntityService.h"

namespace vantor {

// One hit of one target. Good for the moment of the hit only.
struct ImpactData {
  engine::Vector3 hitPoint, direction;
  EntityController* sourceEntity = nullptr;  // such as a shot; never none
  EntityController* targetEntity = nullptr;  // none when what was hit is no entity
  float damage = 0;
  engine::Ptr<ElementaryDamageType> elementaryType;
  EAttackType attackType = EAttackType::Unknown;
};

// One thing that happens at an impact. It may change the list for those that come after it. Many share one.
class AImpactBehaviourSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  virtual void OnImpact(std::vector<ImpactData>& impacts) = 0;
};

// What happens at an impact, in its order, as a field of what hits:
//
//   "_impactBehaviours": {"_impactBehaviours": ["Explosion", "Damage"]}
class ImpactBehaviours {
 public:
  static void Describe(engine::TypeBuilder& type);
  bool IsEmpty() const noexcept { return _impactBehaviours.empty(); }
  void OnImpact(const ImpactData& impact);

 private:
  std::vector<engine::Ptr<AImpactBehaviourSO>> _impactBehaviours;
  std::vector<ImpactData> _impactsCache;
};

// Hits everybody around the source instead, or around all entities of some groups. The damage falls from the middle to
// the edge.
class ImpactAOEBehaviour : public AImpactBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnImpact(std::vector<ImpactData>& impacts) override;

 private:
  float FallOff(float distance) const;
  engine::Vector3 FindCenter(const EntityController& source, const EntityController& target) const;  // the nearest one

  std::vector<EEntityGroup> _targetGroups;
  std::vector<EEntityGroup> _centerGroups;  // none for the source
  float _radius = 0;                        // with none it hits only who is in the middle
  float _damageFallOffMultiplier = 1;       // what is left of the damage at the edge
  CachedService<EntityService> _entityService;
  std::vector<ImpactData> _hits;
};

// Takes the damage from the health of those who were hit, and pushes them.
class ImpactDamageBehaviourSO : public AImpactBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnImpact(std::vector<ImpactData>& impacts) override;
};

// Throws those who can be thrown.
class ImpactThrowBehaviourSO : public AImpactBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnImpact(std::vector<ImpactData>& impacts) override;

 private:
  float _pushForce = 0, _verticalPushForce = 0;
  PoolableAssetReference _ramVFX;
};

}  // namespace vantor
