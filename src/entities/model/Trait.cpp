#include "entities/model/Trait.h"

#include <algorithm>

#include "engine/types/Describe.h"
#include "entities/model/EntityController.h"

namespace vantor {

using engine::Ptr;

void ATraitDefinition::Describe(engine::TypeBuilder& type) {
  type.Class<ATraitDefinition>().Base<DataAsset>().Field("_effects", &ATraitDefinition::_effects);
}

// --- a trait ---

Trait::Trait(EntityController& owner, const ATraitDefinition& definition, std::string id)
    : _targets(definition.MakeTargets(owner)), _owner(owner), _id(std::move(id)) {
  for (const auto& effect : definition.Effects()) {
    if (effect) _definitions.push_back(effect->Definition());
  }
  _targets->OnTargetsChanged.Add(this, &Trait::Handle);
}

void Trait::SetLevel(int level) {
  _level = level;
  for (const Ptr<Effect>& effect : _given) {
    if (effect) effect->Level = level;
  }
}

void Trait::Handle() {
  if (!_targets) return;
  const std::span<EntityController* const> targets = _targets->Find();
  if (IsSettled(targets)) return;
  // Effects call listeners. Those may end the trait, or handle it once more, within this run.
  std::vector<EntityController*> found = std::exchange(_found, {});
  found.assign(targets.begin(), targets.end());
  const uint32_t run = ++_run;
  for (size_t i = 0; i < found.size() && _targets; ++i) Give(*found[i], i, run);
  Withdraw(run);
  _found = std::move(found);
}

// The same ones as last time, in the same order, and their effects have not changed since.
bool Trait::IsSettled(std::span<EntityController* const> targets) const {
  if (targets.size() != _affected.size()) return false;
  for (size_t i = 0; i < targets.size(); ++i) {
    if (_affected[i].entity != targets[i]) return false;
    if (_affected[i].revision != targets[i]->Model().Effects().Revision()) return false;
  }
  return true;
}

// Brings it to the place of the hint, so that it is found there next time.
size_t Trait::FindAffected(EntityController& entity, size_t hint) {
  const size_t count = _definitions.size();
  size_t at = hint;
  if (at >= _affected.size() || _affected[at].entity != &entity) {
    const auto found = std::ranges::find(_affected, &entity, [](const Affected& a) { return a.entity.Get(); });
    at = static_cast<size_t>(found - _affected.begin());
    if (found == _affected.end()) {
      _affected.push_back({Ptr(&entity), 0, _run});
      _given.resize(_given.size() + count);
    }
    if (hint < at) {
      std::swap(_affected[hint], _affected[at]);
      std::swap_ranges(GivenTo(hint), GivenTo(hint) + count, GivenTo(at));
      at = hint;
    }
  }
  return at;
}

void Trait::Give(EntityController& entity, size_t hint, uint32_t run) {
  if (!entity.Enabled() && &entity != &_owner) return;  // its own end counts its effects once more
  EffectsContainer& effects = entity.Model().Effects();
  _affected[FindAffected(entity, hint)].run = run;
  bool isComplete = true;
  for (size_t i = 0; i < _definitions.size() && _targets; ++i) {
    const Ptr<const EffectDefinition> definition = _definitions[i];
    const Ptr<Effect>& given = GivenTo(FindAffected(entity, hint))[i];
    // Somebody else with this trait may have replaced it; then his holds as long as it is there.
    if (given && (given->IsListed() || effects.Find(definition->id) != nullptr)) continue;
    isComplete = false;  // until the next run has seen that it holds
    const Ptr<Effect> effect = effects.AddEffect(definition, _owner, _level);
    if (!effect || definition->isDetachable) continue;
    if (_targets) {
      GivenTo(FindAffected(entity, hint))[i] = effect;
    } else {
      effect->MarkAsDestroyed();
    }
  }
  if (_targets) _affected[FindAffected(entity, hint)].revision = effects.Revision() - !isComplete;
}

// From those whom no run has named since this one began.
void Trait::Withdraw(uint32_t run) {
  const auto count = static_cast<std::ptrdiff_t>(_definitions.size());
  for (size_t i = _affected.size(); i-- > 0;) {
    if (i >= _affected.size() || static_cast<int32_t>(_affected[i].run - run) >= 0) continue;
    const Affected affected = std::move(_affected[i]);
    const std::vector<Ptr<Effect>> given(GivenTo(i), GivenTo(i) + count);
    _affected.erase(_affected.begin() + static_cast<std::ptrdiff_t>(i));
    _given.erase(GivenTo(i), GivenTo(i) + count);
    for (const Ptr<Effect>& effect : given) {
      if (effect) affected.entity->Model().Effects().RemoveEffect(effect);
    }
  }
}

void Trait::Dispose() {
  _targets = nullptr;
  _affected.clear();
  for (const Ptr<Effect>& effect : std::exchange(_given, {})) {
    if (effect) effect->MarkAsDestroyed();
  }
}

// --- the traits of an entity ---

Ptr<Trait> TraitsContainer::TryGet(std::string_view id) const {
  const auto found =
      std::ranges::find(_traits, id, [](const Ptr<Trait>& trait) -> std::string_view { return trait->Id(); });
  return found != _traits.end() ? *found : nullptr;
}

Ptr<Trait> TraitsContainer::CreateTrait(const ATraitDefinition& definition, std::string id) {
  return _traits.emplace_back(engine::New<Trait>(_owner, definition, std::move(id)));
}

void TraitsContainer::RemoveTrait(std::string_view id) {
  const Ptr<Trait> trait = TryGet(id);
  if (!trait) return;
  std::erase(_traits, trait);
  End(trait);
}

void TraitsContainer::HandleTraits() {
  if (_traits.empty()) return;
  struct Handling {
    ~Handling() {
      if (--traits._handling == 0) traits._ended.clear();
    }
    TraitsContainer& traits;
  } handling{*this};
  ++_handling;
  for (size_t i = 0; i < _traits.size(); ++i) _traits[i]->Handle();
}

void TraitsContainer::Clear() {
  for (const Ptr<Trait>& trait : std::exchange(_traits, {})) End(trait);
}

void TraitsContainer::End(const Ptr<Trait>& trait) {
  trait->Dispose();
  if (_handling > 0) _ended.push_back(trait);
}

}  // namespace vantor
