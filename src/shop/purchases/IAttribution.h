#pragma once

namespace vantor {

// Implemented by the service that tells a partner what brought a player, and what he has paid. It hears of purchases
// through analytics, so it has to be there before the first one.
class IAttribution {
 protected:
  ~IAttribution() = default;
};

}  // namespace vantor
