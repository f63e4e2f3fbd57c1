/*
 * Adds the parts picked up in the run to the count on a currency plate, but only if that plate
 * shows train parts; for another currency it adds 0. Each pickup raises OnChanged.
 */
#include "screens/hud/GameplayRewardCurrencyModifier.h"

#include "engine/types/Describe.h"
#include "screens/rewards/CurrencyPlate.h"
#include "world/gameplay/GameplayService.h"

namespace vantor {

void GameplayRewardCurrencyModifier::Describe(engine::TypeBuilder& type) {
  type.Class<GameplayRewardCurrencyModifier>()
      .Base<ACountableResourcePlateModifier>()
      .Field("_currencyPlate", &GameplayRewardCurrencyModifier::_currencyPlate)
      .Option("Required");
}

int GameplayRewardCurrencyModifier::AdditionalAmount() const {
  if (_currencyPlate->Currency() != CurrencyKeys::trainParts) return 0;
  return _gameplayService->GameplayRewardController().PickedTrainParts();
}

}  // namespace vantor
