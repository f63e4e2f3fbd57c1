#pragma once

#include <array>

#include "engine/base/Event.h"

namespace vantor {

// Makes a type of requirements that counts since something happened hear of it. Each of the last arguments subscribes
// what it is given.
template <class Counting, void (Counting::*Happened)(), auto... Subscribe>
class CountingSince : public Counting {
 public:
  void Dispose() override {
    _subscriptions = {};
    Counting::Dispose();
  }

 protected:
  void OnDependenciesInitialized() override {
    Counting::OnDependenciesInitialized();
    _subscriptions = {Subscribe({this, Happened})...};
  }

 private:
  std::array<engine::Subscription, sizeof...(Subscribe)> _subscriptions;
};

}  // namespace vantor
