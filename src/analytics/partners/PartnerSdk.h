#pragma once

#include "engine/base/App.h"
#include "engine/base/Shared.h"

namespace vantor {

// The SDK of a partner, by the interface through which the game calls it. The game comes without any: a build that has
// one puts it here before the start, and so do tests with one that records its calls.
template <class Sdk>
class PartnerSdk {
 public:
  static const engine::Ptr<Sdk>& Current() { return Slot()._sdk; }  // none without one
  static void Use(engine::Ptr<Sdk> sdk) { Slot()._sdk = std::move(sdk); }

 private:
  static PartnerSdk& Slot() { return engine::App::Current().Static<PartnerSdk>(); }
  engine::Ptr<Sdk> _sdk;
};

}  // namespace vantor
