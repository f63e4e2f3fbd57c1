#pragma once

#include "engine/scene/Component.h"
#include "framework/events/EventSubscriptions.h"
#include "progress/rewards/CurrencyKey.h"
#include "ui/images/SpriteSource.h"

namespace vantor {

class CountableResourcePlate;
class CurrencyService;
struct CurrencyChanged;

// On the event bus: the player wanted something for which he hasn't enough of it. Its plates shake their heads.
struct CurrencyLacked {
  CurrencyKey currency;
};

// Shows on a plate how much the player has of a currency.
class CurrencyPlate : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  CurrencyKey Currency() const { return CurrencyKey(_currency); }
  void SetCurrency(const CurrencyKey& currency);

  void OnStart() override;
  void OnDestroy() override { _subscriptions.Clear(); }

 private:
  void OnCurrencyChanged(const CurrencyChanged& change);
  void OnCurrencyLacked(const CurrencyLacked& lack);
  void ShowCurrency();

  std::string _currency;
  engine::Ref<CountableResourcePlate> _resourcePlate;
  SpriteSource::Reference _overrideIcon;  // in place of the currency's own
  CachedService<CurrencyService> _currencyService;
  DefaultEventSubscriptions _subscriptions;
};

// On a plate: gives developers some of its currency.
class CurrencyDebugButton : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void AddAmount();

 private:
  int _amount = 100;
  CachedService<CurrencyService> _currencyService;
};

}  // namespace vantor
