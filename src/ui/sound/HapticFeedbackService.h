#pragma once

#include "core/services/ServicesManager.h"
#include "engine/content/DataAsset.h"
#include "engine/sound/Haptics.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

ENGINE_ENUM(HapticFeedbackType, SelectionChange, ImpactLight, ImpactMedium, ImpactHeavy, Success, Warning, Failure,
            None);

// The settings asset "ZelkorServices/Haptic Feedback/HapticFeedbackServiceConfig".
class HapticFeedbackServiceConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None when there is no such asset.
  static engine::Ptr<HapticFeedbackServiceConfig> Instance();

  float HapticFeedbackCooldown() const noexcept { return _hapticFeedbackCooldown; }
  bool AndroidHapticOverride() const noexcept { return _androidHapticOverride; }
  engine::HapticPattern AndroidOverrideType() const noexcept { return _androidOverrideType; }

 private:
  float _hapticFeedbackCooldown = 0.1f;  // seconds of real time between two of them
  // Android plays this pattern in place of all others.
  bool _androidHapticOverride = false;
  engine::HapticPattern _androidOverrideType = engine::HapticPattern::LightImpact;
};

// Short patterns that players feel, and their switch for it.
class HapticFeedbackService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static constexpr const char* ENABLED_DATACACHE_KEY = "HAPTIC_ENABLED";
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override { return ServiceTypes<DataCacheLocal>(); }
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  void Trigger(HapticFeedbackType type);

  // The players' switch, and the way to change it that lasts.
  bool IsHapticEnabled() const noexcept { return _isHapticEnabled; }
  void SetHapticEnabled(bool enabled);
  // Whether the device can do it.
  bool IsSupportedForPlatform() const noexcept { return _isSupportedForPlatform; }
  void SetIsSupportedForPlatform(bool supported) noexcept { _isSupportedForPlatform = supported; }

 private:
  engine::Ref<DataCacheLocal> _dataCache;
  engine::Ptr<HapticFeedbackServiceConfig> _hapticFeedbackServiceConfig;
  bool _isSupportedForPlatform = false;
  bool _isHapticEnabled = false;
  double _lastHapticTriggered = 0;
};

// The same for code without the service at hand. Until the service has started nothing is felt.
class HapticFeedbackHandler {
 public:
  static engine::Ref<HapticFeedbackService> Service();
  static bool IsSupportedForPlateform();
  static void Trigger(HapticFeedbackType feedbackHapticType);
};

}  // namespace vantor
