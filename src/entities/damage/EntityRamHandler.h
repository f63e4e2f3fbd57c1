#pragma once

#include "assets/pools/PoolableAssetReference.h"
#include "engine/content/LayerMask.h"
#include "entities/model/EntityComponent.h"

namespace engine {
class BoxCollider;
class Collider;
}  // namespace engine

namespace vantor {

// Hurts and throws what its boxes run into, the more the faster it goes. What it rams slows it down.
class EntityRamHandler : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnInitialize() override { _lastRamTimes.clear(); }
  void OnUpdate() override;

 private:
  struct Contact {
    engine::Ref<engine::Collider> collider;
    engine::BoxCollider* box;  // the first one that has found it
  };
  void FindContacts();
  void Ram(EntityController& victim, const engine::Transform& box, float speedFraction);

  float m_cooldown = 0;  // seconds until the same entity can be rammed again
  engine::LayerMask _layerMask{};
  EntityTagList _excludedTags;  // who has all of them isn't rammed; without any that is everybody
  float _pushForce = 0, _verticalPushForce = 0;
  PoolableAssetReference _ramVFX;
  std::vector<engine::Ref<engine::BoxCollider>> _collders;

  std::vector<std::pair<VersionedEntityController, double>> _lastRamTimes;
  std::vector<Contact> _contacts;
};

}  // namespace vantor
