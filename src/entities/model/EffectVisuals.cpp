/*
 * Turns the effects on an entity into a look: a material to wear and visual objects to carry.
 * Effects with a material stand in one list sorted by falling priority number, so the one at its
 * back shows, and listeners hear when that material changes. Visual objects are kept by effect id
 * until their effect is removed; those left in the world or played at the caster are not tracked.
 */
#include "entities/model/EffectVisuals.h"

#include <algorithm>
#include <utility>

#include "engine/scene/SceneObject.h"

namespace vantor {

using engine::Ptr;
using engine::Ref;

void EffectsMaterialContainer::AddEffect(Effect& effect) {
  if (!effect.Definition().visualMaterial) return;
  const auto priority = [](const Effect* each) { return each->Definition().visualPriority; };
  // Equal numbers go behind those already there, so the newest shows: 5, 2 and a new 2 leave the
  // new one at the back.
  const auto place = std::ranges::upper_bound(_effectsWithMaterial, priority(&effect), std::greater(), priority);
  _effectsWithMaterial.insert(place, &effect);
  UpdateTopMaterial();
}

void EffectsMaterialContainer::RemoveEffect(Effect& effect) {
  if (std::erase(_effectsWithMaterial, &effect) > 0) UpdateTopMaterial();
}

void EffectsMaterialContainer::UpdateTopMaterial() {
  const Ptr<engine::Material> top =
      _effectsWithMaterial.empty() ? nullptr : _effectsWithMaterial.back()->Definition().visualMaterial;
  // Stored before listeners run, so that one which adds or removes effects compares with the right
  // material.
  if (std::exchange(_topMaterial, top) != top) OnMaterialChanged.Raise(top);
}

namespace {

// Takes copies, since the coroutine can run on after its caller has returned.
engine::Task<> PlayInWorld(PoolableAssetReference effect, engine::Vector3 position, engine::Quaternion rotation,
                           engine::Vector3 scale) {
  const Ref<engine::SceneObject> object = co_await effect.TryGet(position, rotation);
  if (object) object->Transform().SetLocalScale(scale);
}

}  // namespace

void EffectsVFXContainer::AddVFX(const EffectDefinition& definition, const Ref<engine::Transform>& parent) {
  if (definition.visualVFX.IsEmpty() || !parent) return;
  if (definition.visualVFXIsWorld) {
    return PlayInWorld(definition.visualVFX, parent->Position(), parent->Rotation(), parent->LossyScale()).Forget();
  }
  if (std::ranges::find(_vfx, definition.id, &Shown::effect) != _vfx.end()) return;
  const auto instance = engine::New<PoolableAssetInstance>(definition.visualVFX);
  _vfx.push_back({definition.id, instance});
  instance->TryGet(parent, true).Forget();
}

void EffectsVFXContainer::RemoveVFX(const EffectDefinition& definition) {
  const auto shown = std::ranges::find(_vfx, definition.id, &Shown::effect);
  if (shown == _vfx.end()) return;
  const Ptr<PoolableAssetInstance> instance = std::move(shown->instance);
  _vfx.erase(shown);
  instance->MarkForDestroy();
}

void EffectsVFXContainer::PlayAtCaster(const EffectDefinition& definition, const Ref<engine::Transform>& parent) {
  if (definition.casterVisualVFX.IsEmpty() || !parent) return;
  // A world effect plays where the caster is, without following it.
  const Ref<engine::Transform> carrier = definition.visualVFXIsWorld ? Ref<engine::Transform>() : parent;
  definition.casterVisualVFX.Spawn(carrier, parent->Position(), parent->Rotation());
}

}  // namespace vantor
