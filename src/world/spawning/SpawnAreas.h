#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "engine/content/ContentChecks.h"
#include "engine/types/Enum.h"

namespace engine {
class Transform;
}

namespace vantor {

// Where a spawner places its entities: points on its ground, in its own coordinates. Angles are degrees from its
// forward axis, and grow towards its left.
class IEntitySpawnerArea {
 public:
  virtual std::vector<engine::Vector3> GetLocalSpawnPositions(int amount,
                                                              const engine::Transform& spawnerTransform) const = 0;
  // Tells what can't be meant.
  virtual void Validate(const engine::ContentChecks::Tell& tell) const {}

 protected:
  ~IEntitySpawnerArea() = default;
};

// In order: at random; along a spiral, equally dense; on rings, equally dense.
ENGINE_ENUM(DistributionMode, RandomUniform, DeterministicFibonacci, DeterministicPolarGrid);

// A ring, or a sector of it.
class EntitySpawnerCircleArea final : public IEntitySpawnerArea {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::vector<engine::Vector3> GetLocalSpawnPositions(int amount, const engine::Transform&) const override;
  void Validate(const engine::ContentChecks::Tell& tell) const override;

 private:
  struct Sector;
  static std::vector<engine::Vector3> PolarGrid(const Sector& sector, int count, float minSpacing);

  float _innerRadius = 0;  // 0 for a full disc
  float _outerRadius = 5;
  engine::Vector2 _angleRange{-180, 180};
  DistributionMode _distributionMode = DistributionMode::RandomUniform;
  float _minSpacing = 0;  // of the rings; 0 follows from area and amount
};

// Lines of entities around the spawner; the last one is shorter and stands in the middle.
class EntitySpawnerRectArea final : public IEntitySpawnerArea {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::vector<engine::Vector3> GetLocalSpawnPositions(int amount, const engine::Transform&) const override;
  void Validate(const engine::ContentChecks::Tell& tell) const override;

 private:
  bool _byRow = true;  // from left to right; otherwise lines go forward
  int _entitiesPerRow = 5, _entitiesPerColumn = 5;
  float _distanceBetweenEntities = 1;
  bool _useTwoDistances = false;
  float _secondaryDistanceBetweenEntities = 1;  // between lines
};

// The objects without children below the spawner, or the spawner itself.
class EntitySpawnerAnchorsArea final : public IEntitySpawnerArea {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::vector<engine::Vector3> GetLocalSpawnPositions(int, const engine::Transform& spawnerTransform) const override;
};

}  // namespace vantor
