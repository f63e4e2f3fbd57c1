/*
 * Keeps one material per layer for the renderers below its object and shows the topmost by
 * blending. SetMaterial stores a material and, if the top changes, starts a transition from what
 * is visible at that moment. OnUpdate moves it on and ends it, and Clear goes back to the source
 * looks at once.
 */
#include "entities/look/MaterialSubReplacer.h"

#include <algorithm>
#include <utility>

#include "engine/picture/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Ptr;

void MaterialLayerSettings::Describe(engine::TypeBuilder& type) {
  type.Class<MaterialLayerSettings>()
      .Field("transitionTime", &MaterialLayerSettings::transitionTime)
      .Field("transitionCurve", &MaterialLayerSettings::transitionCurve)
      .Field("autoDisableAfterTransition", &MaterialLayerSettings::autoDisableAfterTransition);
}

void EntityMaterialReplacerSettingsSO::Describe(engine::TypeBuilder& type) {
  type.Class<EntityMaterialReplacerSettingsSO>().Base<DataAsset>().Field(
      "_layerSettings", &EntityMaterialReplacerSettingsSO::_layerSettings);
}

void MaterialSubReplacer::Describe(engine::TypeBuilder& type) { type.Class<MaterialSubReplacer>().Base<Component>(); }

void MaterialSubReplacer::CollectRenderers() {
  Owner().ForEachInTree([this](engine::SceneObject& object) {
    const engine::Ref<engine::MeshRenderer> renderer = object.Get<engine::MeshRenderer>();
    // A known renderer is skipped because it may show a blend by now, which must not be taken for
    // its source.
    if (!renderer || !renderer->GetMaterial() ||
        std::ranges::find(_rendererDatas, renderer, &RendererData::renderer) != _rendererDatas.end()) {
      return;
    }
    _rendererDatas.push_back({renderer, renderer->GetMaterial(), {}});
  });
}

std::pair<Ptr<engine::Material>, EntityMaterialLayer> MaterialSubReplacer::GetTopMaterial() const {
  for (int layer = _materials.Count(); layer-- > 0;) {
    if (_materials[layer]) return {_materials[layer], static_cast<EntityMaterialLayer>(layer)};
  }
  return {nullptr, EntityMaterialLayer::Effects};
}

void MaterialSubReplacer::SetMaterial(const Ptr<engine::Material>& material, EntityMaterialLayer layer) {
  CollectRenderers();
  if (std::exchange(_materials[layer], material) == material) return;
  const auto [topMaterial, topLayer] = GetTopMaterial();
  // A change below the top is only stored: an effect that comes during a selection shows once the
  // selection ends.
  if (topMaterial == _topMaterial && topLayer == _topLayer) return;

  // The higher layer sets the pace, so a flash both comes and goes by its own settings.
  const EntityMaterialLayer transitionLayer = std::max(topLayer, _topLayer);
  // An interrupted layer that would have ended itself loses its material here, as its transition
  // won't reach the end that removes it.
  if (_inTransition && transitionLayer != _transitionLayer &&
      (*_settings)[_transitionLayer].autoDisableAfterTransition) {
    _materials[_transitionLayer] = {};
  }
  _transitionLayer = transitionLayer;
  _topMaterial = topMaterial;
  _topLayer = topLayer;
  _materialTime = 0;
  _inTransition = true;
  for (RendererData& data : _rendererDatas) {
    if (!data.renderer || !data.source) continue;
    const engine::Material& shown = *data.renderer->GetMaterial();
    if (data.previous) {
      data.previous->Mix(shown, shown, 1);
    } else {
      data.previous = shown.Copy();
    }
  }
}

void MaterialSubReplacer::OnUpdate(float delta) {
  if (!_inTransition) return;
  const MaterialLayerSettings& settings = (*_settings)[_transitionLayer];
  // The time is read before delta is added, so with 0.2 s and steps of 0.08 the parts are 0 and
  // 0.4; the third update passes the end and shows the target in full, whatever the curve says.
  const float part = settings.transitionTime > 0 ? _materialTime / settings.transitionTime : 1;
  const float blend = settings.transitionCurve.Evaluate(part);
  _materialTime += delta;
  const bool isOver = _materialTime >= settings.transitionTime;
  for (const RendererData& data : _rendererDatas) {
    if (!data.renderer || !data.previous) continue;
    data.renderer->OwnMaterial().Mix(*data.previous, _topMaterial ? *_topMaterial : *data.source, isOver ? 1 : blend);
  }
  if (!isOver) return;
  // Must come before SetMaterial, which may start the way back and set it again. Once that is over
  // too, the layer is already empty and SetMaterial returns at once.
  _inTransition = false;
  if (settings.autoDisableAfterTransition) SetMaterial({}, _transitionLayer);
}

void MaterialSubReplacer::Clear() {
  for (Ptr<engine::Material>& material : _materials) material = {};
  _topMaterial = {};
  _topLayer = _transitionLayer = EntityMaterialLayer::Effects;
  _materialTime = 0;
  _inTransition = false;
  std::erase_if(_rendererDatas, [](const RendererData& data) { return !data.renderer; });
  for (const RendererData& data : _rendererDatas) {
    const Ptr<engine::Material>& shown = data.renderer->GetMaterial();
    // The renderer keeps its own material and just takes over the source's values.
    if (data.source && shown != data.source) shown->Mix(*data.source, *data.source, 1);
  }
}

}  // namespace vantor
