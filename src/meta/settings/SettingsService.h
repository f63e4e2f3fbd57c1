#pragma once

#include "core/services/ServicesManager.h"

namespace vantor {

class AudioService;
class HapticFeedbackService;

// What players choose in the settings. The audio and haptics services keep it; this one tells everybody else.
class SettingsService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  void SetSfxVolume(float volume);
  void SetMusicVolume(float volume);
  void SetHapticEnabled(bool enabled);
  // Applies what is stored.
  void SetInitialValues();

 private:
  engine::Ref<AudioService> _audioService;
  engine::Ref<HapticFeedbackService> _hapticFeedbackService;
};

}  // namespace vantor
