#pragma once

#include <span>

#include "engine/base/Event.h"
#include "entities/model/Effect.h"

namespace vantor {

// Whom a trait acts on. Each trait has one of its own, and drops it when it ends.
class ATraitTargets : public engine::Shared {
 public:
  // In the order in which they get the effects. The list is read before anything else is called.
  virtual std::span<EntityController* const> Find() = 0;
  // The trait looks at once, not only in the next frame.
  engine::Event<void()> OnTargetsChanged;
};

// What a trait does, and to whom.
class ATraitDefinition : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  const std::vector<engine::Ptr<EffectDefinitionSO>>& Effects() const noexcept { return _effects; }
  virtual engine::Ptr<ATraitTargets> MakeTargets(EntityController& owner) const = 0;

 private:
  std::vector<engine::Ptr<EffectDefinitionSO>> _effects;
};

// A standing rule of an entity, such as a perk: whoever its targets name carries its effects, and loses them when he is
// named no longer. Detachable effects are given again and again instead, and live out their time.
class Trait : public engine::Shared {
 public:
  Trait(EntityController& owner, const ATraitDefinition& definition, std::string id);

  const std::string& Id() const noexcept { return _id; }
  int Level() const noexcept { return _level; }
  void SetLevel(int level);  // of its effects too

  void Handle();
  void Dispose();

 private:
  struct Affected {
    engine::Ptr<EntityController> entity;
    uint32_t revision;  // of its effects, when it had all
    uint32_t run;       // in which it was named last
  };
  bool IsSettled(std::span<EntityController* const> targets) const;
  size_t FindAffected(EntityController& entity, size_t hint);
  auto GivenTo(size_t affected) { return _given.begin() + static_cast<std::ptrdiff_t>(affected * _definitions.size()); }
  void Give(EntityController& entity, size_t hint, uint32_t run);
  void Withdraw(uint32_t run);

  engine::Ptr<ATraitTargets> _targets;  // none once it has ended
  std::vector<Affected> _affected;
  EntityController& _owner;
  std::string _id;
  int _level = 0;
  std::vector<engine::Ptr<const EffectDefinition>> _definitions;
  std::vector<engine::Ptr<Effect>> _given;  // to each of them, one for each definition
  std::vector<EntityController*> _found;    // only to keep its memory
  uint32_t _run = 0;
};

// The traits of an entity, in the order in which they came.
class TraitsContainer {
 public:
  explicit TraitsContainer(EntityController& owner) : _owner(owner) {}
  TraitsContainer(const TraitsContainer&) = delete;
  TraitsContainer& operator=(const TraitsContainer&) = delete;

  engine::Ptr<Trait> TryGet(std::string_view id) const;  // none when there is none
  // Ask first whether there is one of this id.
  engine::Ptr<Trait> CreateTrait(const ATraitDefinition& definition, std::string id);
  void RemoveTrait(std::string_view id);
  const std::vector<engine::Ptr<Trait>>& Traits() const noexcept { return _traits; }

  void HandleTraits();
  // Soon: the memory that it reads can be on its way.
  void Fetch() const {
    for (const engine::Ptr<Trait>& trait : _traits) __builtin_prefetch(trait.Get());
  }
  void Clear();

 private:
  void End(const engine::Ptr<Trait>& trait);

  std::vector<engine::Ptr<Trait>> _traits;
  std::vector<engine::Ptr<Trait>> _ended;  // while traits are handled
  int _handling = 0;
  EntityController& _owner;
};

}  // namespace vantor
