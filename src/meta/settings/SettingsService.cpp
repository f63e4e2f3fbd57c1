/*
 * Passes the players' choices on to the audio and haptics services and logs each of them. The
 * service holds no values itself: SetInitialValues reads them from those two and sends them
 * through the same setters that the popup uses. AsyncInit has to bind both services before a
 * setter is called.
 */
#include "meta/settings/SettingsService.h"

#include <fmt/format.h>

#include "core/log/ZelLog.h"
#include "engine/sound/Haptics.h"
#include "engine/types/Describe.h"
#include "ui/sound/AudioService.h"
#include "ui/sound/HapticFeedbackService.h"

namespace vantor {

void SettingsService::Describe(engine::TypeBuilder& type) {
  type.Class<SettingsService>("Game.Meta.SettingsPopup.SettingsService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> SettingsService::GetDependencyClasses() const {
  // Named here so that both are ready before AsyncInit binds them.
  return ServiceTypes<HapticFeedbackService, AudioService>();
}

engine::Task<ServiceInitializationResponse> SettingsService::AsyncInit() {
  BindService(_audioService);
  BindService(_hapticFeedbackService);
  co_return ServiceInitializationResponse::Success;
}

// The mixer of all sounds is the audio service's, which sets it.
void SettingsService::SetSfxVolume(float volume) {
  ZEL_LOG(INFO, fmt::format("SFX volume changed: {}", volume));
  _audioService->SetSfxVolume(volume);
}
void SettingsService::SetMusicVolume(float volume) {
  ZEL_LOG(INFO, fmt::format("Music volume changed: {}", volume));
  _audioService->SetMusicVolume(volume);
}

void SettingsService::SetHapticEnabled(bool enabled) {
  ZEL_LOG(INFO, enabled ? "Haptic enabled: True" : "Haptic enabled: False");
  _hapticFeedbackService->SetHapticEnabled(enabled);
  // The engine has a switch of its own, which must follow the stored choice. Stop then ends a
  // vibration that is still running.
  engine::Haptics::Current().SetEnabled(enabled);
  engine::Haptics::Current().Stop();
}

void SettingsService::SetInitialValues() {
  // Writes each value back unchanged; the point is what the setters do along the way, such as
  // switching the engine's haptics.
  SetSfxVolume(_audioService->SfxVolume());
  SetMusicVolume(_audioService->MusicVolume());
  SetHapticEnabled(_hapticFeedbackService->IsHapticEnabled());
}

}  // namespace vantor
