/*
 * Passes materials on to the parts of an entity: each MaterialSubReplacer below the visuals roots
 * blends its own renderers, and this class finds the parts and drives them each frame. Effect
 * materials arrive through a subscription held from OnInitialize to OnReset. The list of parts is
 * filled when a material needs it and emptied by Clear.
 */
#include "entities/look/EntityMaterialReplacer.h"

#include <algorithm>

#include "engine/base/App.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::Ref;

void EntityMaterialReplacer::Describe(engine::TypeBuilder& type) {
  type.Class<EntityMaterialReplacer>()
      .Base<EntityComponent>()
      .Field("_settings", &EntityMaterialReplacer::_settings)
      .Option("Required")
      .Field("_visualsRoot", &EntityMaterialReplacer::_visualsRoot)
      .Field("_additionalVisualsRoots", &EntityMaterialReplacer::_additionalVisualsRoots);
}

void EntityMaterialReplacer::OnInitialize() {
  Model().Effects().OnMaterialChanged().Add({this, &EntityMaterialReplacer::OnEffectMaterial});
  Scan();
  // Leaves the parts in their source look and the list empty, so the first SetMaterial scans again
  // and finds what was added since.
  Clear();
}

void EntityMaterialReplacer::OnReset(bool) {
  Model().Effects().OnMaterialChanged().Remove({this, &EntityMaterialReplacer::OnEffectMaterial});
  Clear();
}

void EntityMaterialReplacer::Scan() {
  _materialSubReplacers.clear();
  const auto scan = [this](const Ref<engine::Transform>& root) {
    const size_t before = _materialSubReplacers.size();
    root->Owner().ForEachInTree([this](engine::SceneObject& object) {
      if (const auto part = object.Get<MaterialSubReplacer>()) _materialSubReplacers.push_back(part);
    });
    // A root without a part below it gets one on its own object, so that its renderers are covered
    // as well.
    if (_materialSubReplacers.size() == before) {
      _materialSubReplacers.emplace_back(&root->Owner().Add<MaterialSubReplacer>());
    }
  };
  scan(_visualsRoot ? _visualsRoot : Ref(&Transform()));
  for (const Ref<engine::Transform>& root : _additionalVisualsRoots) {
    if (root) scan(root);
  }
  for (const Ref<MaterialSubReplacer>& part : _materialSubReplacers) part->Init(_settings);
}

void EntityMaterialReplacer::SetMaterial(const engine::Ptr<engine::Material>& material, EntityMaterialLayer layer,
                                         const Ref<engine::SceneObject>& subObject) {
  const Ref<MaterialSubReplacer> part = subObject ? subObject->GetInParents<MaterialSubReplacer>() : nullptr;
  const auto isKnown = [&] { return std::ranges::find(_materialSubReplacers, part) != _materialSubReplacers.end(); };
  if (!part || !isKnown()) Scan();  // it may have come since
  if (part && isKnown()) return part->SetMaterial(material, layer);
  // Reached only right after a Scan, so these references are fresh. OnFrame and Clear may meet
  // parts that are gone, and check.
  for (const Ref<MaterialSubReplacer>& each : _materialSubReplacers) each->SetMaterial(material, layer);
}

void EntityMaterialReplacer::OnFrame() {
  for (const Ref<MaterialSubReplacer>& part : _materialSubReplacers) {
    if (part) part->OnUpdate(engine::Time().delta);
  }
}

void EntityMaterialReplacer::Clear() {
  for (const Ref<MaterialSubReplacer>& part : _materialSubReplacers) {
    if (part) part->Clear();
  }
  _materialSubReplacers.clear();
}

}  // namespace vantor
