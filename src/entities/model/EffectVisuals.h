#pragma once

#include <vector>

#include "assets/pools/PoolableAssetInstance.h"
#include "engine/base/Event.h"
#include "entities/model/Effect.h"

namespace vantor {

// Which of an entity's effects gives it its look: that with the lowest priority number.
class EffectsMaterialContainer {
 public:
  void AddEffect(Effect& effect);
  void RemoveEffect(Effect& effect);

  // None means its own look.
  engine::Event<void(const engine::Ptr<engine::Material>&)> OnMaterialChanged;

 private:
  void UpdateTopMaterial();

  std::vector<Effect*> _effectsWithMaterial;
  engine::Ptr<engine::Material> _topMaterial;
};

// The things to see that effects have put onto an entity. Each goes with its effect, unless it stays in the world.
class EffectsVFXContainer {
 public:
  void AddVFX(const EffectDefinition& definition, const engine::Ref<engine::Transform>& parent);
  void RemoveVFX(const EffectDefinition& definition);
  // On the one who gave the effect: it plays to its end.
  static void PlayAtCaster(const EffectDefinition& definition, const engine::Ref<engine::Transform>& parent);

 private:
  struct Shown {
    EffectId effect;
    engine::Ptr<PoolableAssetInstance> instance;
  };
  std::vector<Shown> _vfx;
};

}  // namespace vantor
