#pragma once

#include "entities/look/MaterialSubReplacer.h"
#include "entities/model/EntityComponent.h"

namespace vantor {

// Lays materials over the looks of an entity: of the effects on it, of a hit, of a selection. What has a
// MaterialSubReplacer of its own, such as a wagon of the train, can look different alone.
class EntityMaterialReplacer : public EntityComponent {
 public:
  static void Describe(engine::TypeBuilder& type);

  // With an object only the part that it belongs to, where there is one.
  void SetMaterial(const engine::Ptr<engine::Material>& material, EntityMaterialLayer layer,
                   const engine::Ref<engine::SceneObject>& subObject = {});
  void ResetMaterial(EntityMaterialLayer layer, const engine::Ref<engine::SceneObject>& subObject = {}) {
    SetMaterial({}, layer, subObject);
  }

  void OnInitialize() override;
  void OnReset(bool isBeingDestroyed) override;
  void OnFrame() override;  // also while the simulation is paused

 private:
  void OnEffectMaterial(const engine::Ptr<engine::Material>& material) {
    SetMaterial(material, EntityMaterialLayer::Effects);
  }
  void Scan();
  void Clear();

  engine::Ptr<EntityMaterialReplacerSettingsSO> _settings;
  engine::Ref<engine::Transform> _visualsRoot;  // its own object when there is none
  std::vector<engine::Ref<engine::Transform>> _additionalVisualsRoots;
  std::vector<engine::Ref<MaterialSubReplacer>> _materialSubReplacers;
};

}  // namespace vantor
