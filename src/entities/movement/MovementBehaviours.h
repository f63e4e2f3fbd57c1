#pragma once

#include "assets/pools/PoolableAssetReference.h"
#include "engine/content/DataAsset.h"
#include "railway/RailwaySearcher.h"

namespace engine {
class NavigationAgent;
}

namespace vantor {

class EntityController;
class EntityMovement;

// How an entity approaches its target: this one goes straight to it. Those who fall too far behind disappear, or are
// brought near again.
class MovementBehaviourSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  // In each update. It may end the entity's life.
  void Move(engine::NavigationAgent& agent, EntityController& entity, EntityController& target,
            const EntityMovement& movement);

 protected:
  // For an agent on the ground: sends it on its way, and gives the point where it wants to be.
  virtual engine::Vector3 Steer(engine::NavigationAgent& agent, EntityController& entity, EntityController& target,
                                const EntityMovement& movement);

 private:
  bool UpdateDespawn(EntityController& entity, const EntityController& target) const;
  void UpdateTeleport(engine::Vector3 destination, engine::NavigationAgent& agent, EntityController& entity) const;
  engine::Vector3 GetRandomTeleportPosition(engine::Vector3 base) const;

  bool teleportIfTooFar = false;
  float teleportDistance = 20;
  PoolableAssetReference teleportVFX;
  float minTeleportRadius = 5, maxTeleportRadius = 10;
  bool _despawnIfTooFar = true;
  float _despawnDistanceZ = 50;
};

// Runs beside the target, on the side and at the distance at which it was when it chose it.
class KeepDistanceMovementBehaviourSO : public MovementBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  engine::Vector3 Steer(engine::NavigationAgent& agent, EntityController& entity, EntityController& target,
                        const EntityMovement& movement) override;
  float catchUpSpeed = 1;
};

class KeepOffsetMovementBehaviourSO : public MovementBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  engine::Vector3 Steer(engine::NavigationAgent& agent, EntityController& entity, EntityController& target,
                        const EntityMovement& movement) override;
  engine::Vector2 _offset;  // over ground, from here to the target
};

// Goes to where it will meet the target.
class PredictiveMovementBehaviourSO : public MovementBehaviourSO {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  engine::Vector3 Steer(engine::NavigationAgent& agent, EntityController& entity, EntityController& target,
                        const EntityMovement& movement) override;
  engine::Vector3 PredictPosition(const engine::NavigationAgent& agent, EntityController& entity,
                                  EntityController& target);
  // Where the target will be in some seconds.
  engine::Vector3 Evaluate(EntityController& target, float speed, float seconds);

  int _iterationCount = 5;
  engine::Ref<RailwaysController> _railway;  // that of the searcher
  RailwaySearcher _searcher;
};

}  // namespace vantor
