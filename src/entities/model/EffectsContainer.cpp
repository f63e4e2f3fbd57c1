/*
 * Keeps the effects of one entity and a flat list of their modifiers in step. Both ways of adding
 * meet in Add, which rolls the chance and then prolongs a matching effect or replaces it. Arrivals
 * pass through Append and removals through RemoveAt, and these keep the modifiers, the revision
 * and the visuals right. Removed effects wait in a second list until the next update. Listeners
 * may change the container while it works, so the order of steps matters.
 */
#include "entities/model/EffectsContainer.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "entities/model/EntityController.h"

namespace vantor {

using engine::Ptr;

Ptr<Effect> EffectsContainer::AddEffect(Ptr<Effect> effect) {
  // Held apart, because the lambda moves the effect away while Add still reads the definition.
  const Ptr<const EffectDefinition> definition = effect->_definition;
  return Add(*definition, effect->Caster(), effect->Level, [&] { return std::move(effect); });
}

Ptr<Effect> EffectsContainer::AddEffect(const Ptr<const EffectDefinition>& definition,
                                        const VersionedEntityController& caster, int level) {
  return Add(*definition, caster, level, [&] {
    auto effect = engine::New<Effect>(definition, caster);
    effect->Level = level;
    return effect;
  });
}

template <class F>
Ptr<Effect> EffectsContainer::Add(const EffectDefinition& definition, const VersionedEntityController& caster,
                                  int level, F&& make) {
  if (_isClosed || (definition.chance < 1 && engine::SharedRandom().Value() >= definition.chance)) return {};
  const Ptr<Effect> present(Find(definition.id));
  // A prolonged effect returns before make runs: nothing is allocated, shown or announced again.
  if (present && present->CanBeProlongedFrom(definition, caster, level)) {
    present->_lifetime = 0;
    present->_effectCaster = caster;  // who may have begun another life
    return present;
  }
  RemoveEffect(present);
  Ptr<Effect> effect = make();
  Append(effect);
  return effect;
}

void EffectsContainer::Append(const Ptr<Effect>& effect) {
  const Ptr<ElementaryDamageType> type = effect->Definition().elementaryType;
  // Asked before the effect is listed, or it would find itself.
  const bool isFirst = type && !HasElementaryType(type);
  effect->_container = this;
  _isQuiet &= !effect->_isTimed && !effect->_destroyed;
  const EffectDefinition& definition = effect->Definition();
  for (const auto& modifier : definition.modifiers) _modifiers.push_back({&modifier, &definition, effect.Get()});
  ++_revision;
  _effects.push_back(effect);
  if (_shownOn != nullptr) Show(*effect);
  if (isFirst) OnElementaryTypeAdded.Raise(type);
}

void EffectsContainer::Show(Effect& effect) {
  const EffectDefinition& definition = effect.Definition();
  _materials.AddEffect(effect);
  _vfx.AddVFX(definition, _shownOn->vfx);
  if (effect.Caster()) EffectsVFXContainer::PlayAtCaster(definition, effect.Caster()->Transforms().vfx);
}

void EffectsContainer::Hide(Effect& effect) {
  _vfx.RemoveVFX(effect.Definition());
  _materials.RemoveEffect(effect);
}

void EffectsContainer::RemoveAt(size_t index) {
  _effects[index]->_container = nullptr;
  std::erase_if(_modifiers, [&](const Active& active) { return active.effect == _effects[index]; });
  _removed.push_back(std::move(_effects[index]));
  _effects.erase(_effects.begin() + static_cast<std::ptrdiff_t>(index));
  _isQuiet = false;
  ++_revision;
  // Hidden last, when the lists are in order again, because a changed material calls listeners;
  // the extra pointer keeps the effect alive should they empty _removed.
  if (_shownOn != nullptr) Hide(*Ptr<Effect>(_removed.back()));
}

void EffectsContainer::RemoveEffect(EffectId id) { RemoveEffect(Ptr<Effect>(Find(id))); }

void EffectsContainer::RemoveEffect(const Ptr<Effect>& effect) {
  const auto place = std::ranges::find(_effects, effect);
  if (place != _effects.end()) RemoveAt(static_cast<size_t>(place - _effects.begin()));
}

Effect* EffectsContainer::Find(EffectId id) const {
  for (const Ptr<Effect>& effect : _effects) {
    if (effect->Definition().id == id) return effect.Get();
  }
  return nullptr;
}

bool EffectsContainer::HasElementaryType(const Ptr<ElementaryDamageType>& type) const {
  return type && std::ranges::any_of(_effects, [&](const auto& e) { return e->Definition().elementaryType == type; });
}

void EffectsContainer::Update(float deltaTime) {
  if (_isQuiet) return;
  // Set first, so that a removal below can unset it and the next update gets to release what was
  // removed.
  _isQuiet = true;
  _removed.clear();
  // From the back, so that a removal doesn't shift those still to be visited.
  for (size_t i = _effects.size(); i-- > 0;) {
    if (i >= _effects.size()) continue;  // the end of one has ended others
    Effect& effect = *_effects[i];
    effect._lifetime += deltaTime;
    if (effect.IsAlive()) {
      _isQuiet &= !effect._isTimed;
    } else {
      RemoveAt(i);
    }
  }
}

void EffectsContainer::Clear() {
  while (!_effects.empty()) RemoveAt(_effects.size() - 1);
}

void EffectsContainer::Close() {
  // Closed before clearing, so that a listener can't add an effect while the loop empties the
  // list.
  _isClosed = true;
  Clear();
  _removed.clear();
}

}  // namespace vantor
