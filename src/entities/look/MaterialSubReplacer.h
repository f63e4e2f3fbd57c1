#pragma once

#include "core/values/EnumArray.h"
#include "engine/content/DataAsset.h"
#include "engine/motion/AnimationCurve.h"
#include "engine/picture/Material.h"
#include "engine/scene/Component.h"

namespace engine {
class MeshRenderer;
}

namespace vantor {

// Reasons to look different for a while. A later one hides those before it.
ENGINE_ENUM(EntityMaterialLayer, Effects, Damage, Selection, SelectionHighlight);

// How the looks of a layer come and go.
struct MaterialLayerSettings {
  static void Describe(engine::TypeBuilder& type);

  float transitionTime = 0;  // seconds
  engine::AnimationCurve transitionCurve;
  bool autoDisableAfterTransition = false;  // it only flashes up
};

class EntityMaterialReplacerSettingsSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  const MaterialLayerSettings& operator[](EntityMaterialLayer layer) const { return _layerSettings[layer]; }

 private:
  EnumArray<MaterialLayerSettings, EntityMaterialLayer> _layerSettings;
};

// Blends the renderers of one part of an entity, such as a wagon, towards the materials that are laid over them. Those
// lend their values only: each renderer keeps a material of its own.
class MaterialSubReplacer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Init(engine::Ptr<EntityMaterialReplacerSettingsSO> settings) { _settings = std::move(settings); }
  void OnWake() override { CollectRenderers(); }

  // None takes the layer's material away.
  void SetMaterial(const engine::Ptr<engine::Material>& material, EntityMaterialLayer layer);
  // At once as it was.
  void Clear();
  void OnUpdate(float delta);

 private:
  struct RendererData {
    engine::Ref<engine::MeshRenderer> renderer;
    engine::Ptr<engine::Material> source;    // as it was found
    engine::Ptr<engine::Material> previous;  // when the transition began
  };
  void CollectRenderers();
  std::pair<engine::Ptr<engine::Material>, EntityMaterialLayer> GetTopMaterial() const;

  std::vector<RendererData> _rendererDatas;
  EnumArray<engine::Ptr<engine::Material>, EntityMaterialLayer> _materials;
  engine::Ptr<engine::Material> _topMaterial;
  EntityMaterialLayer _topLayer = EntityMaterialLayer::Effects, _transitionLayer = EntityMaterialLayer::Effects;
  float _materialTime = 0;
  bool _inTransition = false;
  engine::Ptr<EntityMaterialReplacerSettingsSO> _settings;
};

}  // namespace vantor
