#pragma once

namespace vantor {

// Implemented by the service that asks the player at his first start what his data may be used for. Whoever asks him
// for more, or gives his data away, names it among the dependencies and so starts after the answer.
class IConsentQuestion {
 protected:
  ~IConsentQuestion() = default;
};

}  // namespace vantor
