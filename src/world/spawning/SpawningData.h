#pragma once

#include "configuration/types/EntityParameterBaseValue.h"
#include "entities/model/Effect.h"
#include "entities/model/EntityTag.h"
#include "entities/movement/Formation.h"

namespace vantor {

// Asks for entities, at the spawners that carry a tag:
//
//   SpawningData().Tag(EntityTags::player).EntityReference(_trainPrefab).Parameter({EntityParameters::AMOUNT, 5})
struct SpawningData {
  SpawningData() = default;
  SpawningData(const EntityTag& tag) : tag(tag) {}

  // --- what is asked for; each step answers the changed request ---
  SpawningData& Tag(std::string_view name) { return Tag(EntityTag(name)); }
  SpawningData& Tag(const EntityTag& value) { return Set(tag, value); }
  SpawningData& EntityReference(PoolableAssetReference value) { return Set(entityReference, std::move(value)); }
  SpawningData& EntityId(std::string value) { return Set(entityId, std::move(value)); }
  SpawningData& CustomConfigId(std::string value) { return Set(customConfigId, std::move(value)); }
  SpawningData& Amount(int value) { return Set(amount, value); }
  // In place of earlier ones.
  SpawningData& CustomParameters(std::vector<EntityParameterBaseValue> values) {
    return Set(customParameters, std::move(values));
  }
  SpawningData& Parameter(EntityParameterBaseValue value) {
    if (!customParameters) customParameters.emplace();
    customParameters->push_back(std::move(value));
    return *this;
  }
  SpawningData& AdditionalEntityTag(const EntityTag& value) { return AdditionalEntityTags({value}); }
  SpawningData& AdditionalEntityTags(const EntityTagList& values) {
    if (!additionalonalEntityTags) additionalonalEntityTags.emplace();
    additionalonalEntityTags->Add(values);
    return *this;
  }
  SpawningData& EntityParent(VersionedEntityController value) { return Set(entityParent, std::move(value)); }
  SpawningData& Effect(engine::Ptr<vantor::Effect> value) { return Set(effect, std::move(value)); }
  SpawningData& Formation(engine::Ptr<vantor::Formation> value) { return Set(formation, std::move(value)); }

  // An entity that is ready only after this has gone ends at once.
  SpawningData& ValidWhile(engine::Ref<engine::Shared> value) { return Set(validWhile, std::move(value)); }
  bool IsOutdated() const { return validWhile && !*validWhile; }

  // Whether there is something to tell the new entity.
  bool HasInitialData() const {
    return !customConfigId.empty() || customParameters || additionalonalEntityTags || entityParent.Entity() || effect ||
           formation;
  }

  EntityTag tag;
  PoolableAssetReference entityReference;
  std::string entityId;  // the address of a template, for a request without a reference
  std::string customConfigId;
  int amount = 0;                                                         // below 1 it's one
  std::optional<std::vector<EntityParameterBaseValue>> customParameters;  // added to the entity's own
  std::optional<EntityTagList> additionalonalEntityTags;
  VersionedEntityController entityParent;
  engine::Ptr<vantor::Effect> effect;
  engine::Ptr<vantor::Formation> formation;
  std::optional<engine::Ref<engine::Shared>> validWhile;

 private:
  template <class Field, class T>
  SpawningData& Set(Field& field, T&& value) {
    field = std::forward<T>(value);
    return *this;
  }
};

// Asks one spawner for one entity, on the spawner's own dispatcher.
struct SpawnEntityEvent {
  SpawningData data;
};

}  // namespace vantor
