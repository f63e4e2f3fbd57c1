#include "run/train/TrainBrake.h"

#include "entities/model/Effect.h"
#include "entities/model/EntityController.h"

namespace vantor {

// Each has an effect of its own, since a second one of the same id would take the place of the first.
TrainBrake::TrainBrake(EntityController& train) {
  const EffectDefinition stop =
      EffectDefinition::Create(EffectId::CreateCustom(), "StopTrain")
          .Modifier(ParameterModifierDefinition::Modify(EntityParameters::SPEED_DAMPING).Set(1));
  _effect = train.Model().Effects().AddEffect(engine::New<Effect>(stop, train));
}

void TrainBrake::Release() {
  if (const auto effect = std::exchange(_effect, {})) effect->MarkAsDestroyed();
}

}  // namespace vantor
