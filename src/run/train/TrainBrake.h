#pragma once

#include "engine/base/Shared.h"

namespace vantor {

class Effect;
class EntityController;

// Holds a train where it is until the brake is released, or goes.
class TrainBrake {
 public:
  TrainBrake() = default;  // holds nothing
  explicit TrainBrake(EntityController& train);
  TrainBrake(TrainBrake&&) noexcept = default;
  TrainBrake& operator=(TrainBrake&& other) noexcept {
    std::swap(_effect, other._effect);
    return *this;
  }
  ~TrainBrake() { Release(); }
  void Release();

 private:
  engine::Ptr<Effect> _effect;
};

}  // namespace vantor
