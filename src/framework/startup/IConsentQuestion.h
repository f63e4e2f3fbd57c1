#pragma once

namespace vantor {

// Implemented by the service that asks the player at his first start what his data may be used for. Whoever asks him
// for more, or gives his data away, names it among the dependencies and so starts after the answer.
class IConsentQuestion {
 public:
  // Nobody knows his answer yet, from this start or an earlier one.
  virtual bool IsOpen() const = 0;

 protected:
  ~IConsentQuestion() = default;
};

}  // namespace vantor
