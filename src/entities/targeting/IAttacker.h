#pragma once

#include "engine/base/Math.h"

namespace vantor {

// A component that attacks, such as a weapon, for those who turn to whom it attacks.
class IAttacker {
 public:
  // The origin when there is no target yet.
  virtual engine::Vector3 LastTargetPosition() const = 0;

 protected:
  ~IAttacker() = default;
};

}  // namespace vantor
