#pragma once

namespace vantor {

// Implemented by the service that asks the player at his first start what his data may be used for. He is asked whether
// he wants notifications after that.
class IConsentQuestion {
 protected:
  ~IConsentQuestion() = default;
};

}  // namespace vantor
