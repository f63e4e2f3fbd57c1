/*
 * Plays short haptic patterns on request, unless players have switched them off, the device can't
 * do it or the last one was too recent. AsyncInit has to run before Trigger, since it fills in the
 * configuration, the device's support and the players' switch from the data cache. The static
 * handler forwards to the service when there is one and otherwise does nothing.
 */
#include "ui/sound/HapticFeedbackService.h"

#include "core/services/ConfigGetter.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"

namespace vantor {

using namespace engine;

void HapticFeedbackServiceConfig::Describe(TypeBuilder& type) {
  type.Class<HapticFeedbackServiceConfig>("Zelkor.HapticFeedback.HapticFeedbackServiceConfig")
      .Base<DataAsset>()
      .Field("_hapticFeedbackCooldown", &HapticFeedbackServiceConfig::_hapticFeedbackCooldown)
      .Field("_androidHapticOverride", &HapticFeedbackServiceConfig::_androidHapticOverride)
      .Field("_androidOverrideType", &HapticFeedbackServiceConfig::_androidOverrideType);
}

void HapticFeedbackService::Describe(TypeBuilder& type) {
  type.Class<HapticFeedbackService>("Zelkor.HapticFeedback.HapticFeedbackService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

Ptr<HapticFeedbackServiceConfig> HapticFeedbackServiceConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<HapticFeedbackServiceConfig>("ZelkorServices/Haptic Feedback",
                                                                              "HapticFeedbackServiceConfig");
}

Task<ServiceInitializationResponse> HapticFeedbackService::AsyncInit() {
  // Comes first, because the switch is read from this cache further down.
  BindService(_dataCache);
  _hapticFeedbackServiceConfig = HapticFeedbackServiceConfig::Instance();
  // Trigger uses the configuration without a check, so a missing asset is replaced by the
  // defaults: 0.1 seconds between patterns and no override for Android.
  if (!_hapticFeedbackServiceConfig) _hapticFeedbackServiceConfig = New<HapticFeedbackServiceConfig>();
  // Each start asks the device again, which replaces what SetIsSupportedForPlatform has set.
  _isSupportedForPlatform = Haptics::Current().IsSupported();
  _isHapticEnabled = _dataCache->GetBool(ENABLED_DATACACHE_KEY, true);
  co_return ServiceInitializationResponse::Success;
}

void HapticFeedbackService::SetHapticEnabled(bool enabled) {
  // The exchange changes the field and gives the old value, so an unchanged switch writes nothing
  // to the store.
  if (enabled == std::exchange(_isHapticEnabled, enabled)) return;
  // The store writes no false over nothing, and nothing means that it is on.
  if (!_dataCache->HasDataKey(ENABLED_DATACACHE_KEY)) _dataCache->SetBool(ENABLED_DATACACHE_KEY, true);
  _dataCache->SetBool(ENABLED_DATACACHE_KEY, enabled);
}

namespace {

// Requests 0.1 seconds apart can give a difference slightly below 0.1. With this margin 0.0999 is
// enough.
constexpr double kRounding = 1e-4;  // seconds by which times may miss their difference

HapticPattern PatternOf(HapticFeedbackType type) {
  switch (type) {
    case HapticFeedbackType::ImpactLight:
      return HapticPattern::LightImpact;
    case HapticFeedbackType::ImpactMedium:
      return HapticPattern::MediumImpact;
    case HapticFeedbackType::ImpactHeavy:
      return HapticPattern::HeavyImpact;
    case HapticFeedbackType::Success:
      return HapticPattern::Success;
    case HapticFeedbackType::Warning:
      return HapticPattern::Warning;
    case HapticFeedbackType::Failure:
      return HapticPattern::Failure;
    case HapticFeedbackType::None:
      return HapticPattern::None;
    case HapticFeedbackType::SelectionChange:
      break;
  }
  // SelectionChange leaves the switch to get here. Without a default case, compilers can warn when
  // a new kind isn't handled.
  return HapticPattern::RigidImpact;
}

}  // namespace

void HapticFeedbackService::Trigger(HapticFeedbackType type) {
  // Requests that are turned down here don't start the interval, so None doesn't hold back the
  // next pattern.
  if (!_isHapticEnabled || !_isSupportedForPlatform || type == HapticFeedbackType::None) return;
  const HapticFeedbackServiceConfig& config = *_hapticFeedbackServiceConfig;
  const double now = App::Current().Clock().RealTime();
  // A request that comes too early is dropped, not queued, and doesn't extend the wait. After a
  // pattern at 1.00, one at 1.06 is lost and one at 1.10 plays.
  if (now - _lastHapticTriggered < config.HapticFeedbackCooldown() - kRounding) return;
  _lastHapticTriggered = now;
  const bool isOverridden = config.AndroidHapticOverride() && Device::Current().platform == "Android";
  // The override replaces the pattern of each kind that gets this far. None has returned before,
  // so it stays silent on Android too.
  Haptics::Current().Play(isOverridden ? config.AndroidOverrideType() : PatternOf(type));
}

// The result can be null, which both methods below check before they use it.
Ref<HapticFeedbackService> HapticFeedbackHandler::Service() {
  return App::Current().Static<CachedService<HapticFeedbackService>>().TryCache();
}
bool HapticFeedbackHandler::IsSupportedForPlateform() {
  const auto service = Service();
  return service && service->IsSupportedForPlatform();
}
void HapticFeedbackHandler::Trigger(HapticFeedbackType feedbackHapticType) {
  if (const auto service = Service()) service->Trigger(feedbackHapticType);
}

}  // namespace vantor
