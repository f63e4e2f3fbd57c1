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
  // Replaces what plays. `pattern` is what the pulses stand for, None for pulses of the caller's own.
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
  bool IsEnabled() const noexcept { return _enabled; }
  void SetEnabled(bool enabled) noexcept { _enabled = enabled; }

  void Play(HapticPattern pattern);
  void Play(std::span<const HapticPulse> pulses) { Play(HapticPattern::None, pulses); }
  void Play(HapticPulse pulse) { Play({&pulse, 1}); }
  void Stop();

 private:
  void Play(HapticPattern pattern, std::span<const HapticPulse> pulses);
  std::unique_ptr<HapticMotor> _motor;
  bool _enabled = true;
};

}  // namespace engine
