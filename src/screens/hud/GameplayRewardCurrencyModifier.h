#pragma once

#include "framework/events/EventSubscriptions.h"
#include "progress/chapters/GameplayRewardController.h"
#include "ui/images/CountableResourcePlate.h"

namespace vantor {

class CurrencyPlate;
class GameplayService;

// Adds the parts that were picked up in this run to those that the player has.
class GameplayRewardCurrencyModifier : public ACountableResourcePlateModifier {
 public:
  static void Describe(engine::TypeBuilder& type);
  int AdditionalAmount() const override;
  void OnWake() override { _subscriptions.Subscribe(this, &GameplayRewardCurrencyModifier::OnPicked); }
  void OnDestroy() override { _subscriptions.Clear(); }

 private:
  void OnPicked(const IngameTrainPartsPicked&) { OnChanged.Raise(); }

  engine::Ref<CurrencyPlate> _currencyPlate;
  CachedService<GameplayService> _gameplayService;
  DefaultEventSubscriptions _subscriptions;
};

}  // namespace vantor
