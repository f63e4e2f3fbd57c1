#pragma once

#include <memory>
#include <span>

#include "engine/base/Event.h"
#include "engine/types/Enum.h"

namespace engine {

ENGINE_ENUM(HapticPattern, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact, RigidImpact,
            SoftImpact, None);

struct HapticPulse {
  float amplitude = 1;  // in [0, 1]
  float frequency = 0;  // 0 dull to 1 sharp
  float duration = 0;   // seconds
  float pause = 0;      // seconds after it
};

// Whatever makes the device shake.
class HapticMotor {
 public:
  virtual ~HapticMotor() = default;
  // Replaces what plays. The pulses are the pattern for a motor that has none of its own.
  virtual void Play(HapticPattern pattern, std::span<const HapticPulse> pulses) = 0;
  virtual void Stop() = 0;
};

// Lets players feel something. Without a motor, which is so on this kind of machine, it is not supported and does
// nothing.
class Haptics {
 public:
  static Haptics& Current();

  void SetMotor(std::unique_ptr<HapticMotor> motor) { _motor = std::move(motor); }
  bool IsSupported() const noexcept { return _motor != nullptr; }
  // On at first. Switched off, it plays nothing.
  void SetEnabled(bool enabled) noexcept { _enabled = enabled; }

  void Play(HapticPattern pattern);
  void Stop();

 private:
  std::unique_ptr<HapticMotor> _motor;
  bool _enabled = true;
};

}  // namespace engine
