#pragma once

#include "engine/base/Event.h"
#include "engine/types/Type.h"

namespace vantor {

// Implemented by the service that keeps what the player has allowed. Without one he has allowed nothing.
class IAdConsent {
 public:
  static IAdConsent* Find();
  static std::vector<const engine::TypeInfo*> DependencyClasses();

  // Whether ads may be chosen for him: what he has answered for this vendor where he was asked about each of them, and
  // else for ads in the game.
  virtual bool AllowsAds(std::string_view vendorId) const = 0;
  virtual engine::Event<void()>& AdConsentChanged() = 0;

 protected:
  ~IAdConsent() = default;
};

}  // namespace vantor
