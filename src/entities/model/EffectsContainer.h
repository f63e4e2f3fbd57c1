#pragma once

#include "engine/base/Event.h"
#include "entities/model/Effect.h"

namespace vantor {

// The effects on an entity, in the order in which they came.
class EffectsContainer {
 public:
  EffectsContainer() = default;
  EffectsContainer(const EffectsContainer&) = delete;
  EffectsContainer& operator=(const EffectsContainer&) = delete;

  // Takes the place of a listed effect with the same id; one of the same caster and level begins anew instead. Gives
  // the effect that holds now, or none when its chance failed.
  engine::Ptr<Effect> AddEffect(engine::Ptr<Effect> effect);
  // The same, and makes an effect only when it is needed.
  engine::Ptr<Effect> AddEffect(const engine::Ptr<const EffectDefinition>& definition,
                                const VersionedEntityController& caster, int level);
  void RemoveEffect(EffectId id);
  void RemoveEffect(const engine::Ptr<Effect>& effect);  // if it is here

  Effect* Find(EffectId id) const;
  bool HasElementaryType(const engine::Ptr<ElementaryDamageType>& type) const;
  bool IsEmpty() const noexcept { return _effects.empty(); }
  const std::vector<engine::Ptr<Effect>>& Effects() const noexcept { return _effects; }

  // Once in each frame: effects grow older, those whose time is over go.
  void Update(float deltaTime);
  // What they change in this frame. Valid until the next call.
  const std::vector<ParameterModifier>& GenerateModifiers(float deltaTime);
  void Clear();
  void Close();  // for good: it takes no more

  // The first effect of an element has come.
  engine::Event<void(const engine::Ptr<ElementaryDamageType>&)> OnElementaryTypeAdded;

 private:
  template <class F>
  engine::Ptr<Effect> Add(const EffectDefinition& definition, const VersionedEntityController& caster, int level,
                          F&& make);
  void Append(const engine::Ptr<Effect>& effect);
  void RemoveAt(size_t index);

  std::vector<engine::Ptr<Effect>> _effects;
  std::vector<ParameterModifier> _modifiersCache;
  bool _isClosed = false;
};

}  // namespace vantor
