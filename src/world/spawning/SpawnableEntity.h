#pragma once

#include "engine/base/Random.h"
#include "world/biomes/BiomeEntityContainer.h"

namespace vantor {

// What a spawner may spawn, by weight.
struct SpawnableEntity {
  static void Describe(engine::TypeBuilder& type);
  // For the current biome; an empty reference without an entity.
  PoolableAssetReference GetPrefab() const;

  engine::Ptr<BiomeEntityContainer> _biomeEntity;
  int Amount = 1;
  int Weight = 0;
};

struct SpawnablePoolableEntity {
  static void Describe(engine::TypeBuilder& type);

  PoolableAssetReference Prefab;
  int Weight = 0;
};

// One of the entries, by the share of its weight; none without any weight.
template <class Entry>
const Entry* PickSpawnable(const std::vector<Entry>& entries) {
  int total = 0;
  for (const Entry& entry : entries) total += entry.Weight;
  int left = engine::SharedRandom().Range(0, total);
  for (const Entry& entry : entries) {
    if ((left -= entry.Weight) < 0) return &entry;
  }
  return nullptr;
}

}  // namespace vantor
