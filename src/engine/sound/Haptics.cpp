/*
 * Translates a named pattern into pulses and hands both to the motor, if there is one. A missing
 * motor, the switch and a pattern without pulses each end Play silently, so callers needn't ask
 * first.
 */
#include "engine/sound/Haptics.h"

#include "engine/base/App.h"

namespace engine {

namespace {

std::span<const HapticPulse> PulsesOf(HapticPattern pattern) {
  // The numbers are amplitude, frequency, duration and pause. The arrays are static because the
  // answer only points to them.
  static constexpr HapticPulse kSelection[] = {{0.25f, 0.6f, 0.02f}};
  // Takes 0.19 s: 0.04 of shaking, 0.1 of pause and 0.05 of shaking.
  static constexpr HapticPulse kSuccess[] = {{0.5f, 0.6f, 0.04f, 0.1f}, {1, 0.8f, 0.05f}};
  static constexpr HapticPulse kWarning[] = {{1, 0.5f, 0.06f, 0.12f}, {0.5f, 0.4f, 0.06f}};
  static constexpr HapticPulse kFailure[] = {
      {0.7f, 0.7f, 0.05f, 0.05f}, {0.7f, 0.7f, 0.05f, 0.05f}, {1, 0.9f, 0.06f, 0.05f}, {0.5f, 0.3f, 0.06f}};
  static constexpr HapticPulse kLight[] = {{0.35f, 0.6f, 0.03f}};
  static constexpr HapticPulse kMedium[] = {{0.65f, 0.5f, 0.05f}};
  static constexpr HapticPulse kHeavy[] = {{1, 0.3f, 0.08f}};
  static constexpr HapticPulse kRigid[] = {{0.9f, 1, 0.025f}};
  static constexpr HapticPulse kSoft[] = {{0.6f, 0.1f, 0.1f}};
  switch (pattern) {
    case HapticPattern::Selection:
      return kSelection;
    case HapticPattern::Success:
      return kSuccess;
    case HapticPattern::Warning:
      return kWarning;
    case HapticPattern::Failure:
      return kFailure;
    case HapticPattern::LightImpact:
      return kLight;
    case HapticPattern::MediumImpact:
      return kMedium;
    case HapticPattern::HeavyImpact:
      return kHeavy;
    case HapticPattern::RigidImpact:
      return kRigid;
    case HapticPattern::SoftImpact:
      return kSoft;
    // Gives an empty span, which Play takes as nothing to do.
    case HapticPattern::None:
      break;
  }
  return {};
}

}  // namespace

Haptics& Haptics::Current() { return App::Current().Static<Haptics>(); }

void Haptics::Play(HapticPattern pattern) {
  const std::span<const HapticPulse> pulses = PulsesOf(pattern);
  if (_enabled && _motor && !pulses.empty()) _motor->Play(pattern, pulses);
}

void Haptics::Stop() {
  // Doesn't ask whether haptics are enabled, so what already plays can be ended after switching
  // them off.
  if (_motor) _motor->Stop();
}

}  // namespace engine
