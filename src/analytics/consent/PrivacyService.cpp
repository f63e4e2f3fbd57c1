/*
 * Asks the platform, through a native plug-in, whether the player may be tracked, and reports the
 * outcome to analytics. AsyncInit depends on GDPRManager; it reads the consent once and, when that
 * is undetermined, reads it again between the two user-interaction signals and sends the result.
 * GetUserConsent keeps no copy, so after the start IsUserLat makes a native call each time, too.
 * With developer tools on, a scene object is added whose command logs the privacy manifest.
 */
#include "analytics/consent/PrivacyService.h"

#include "analytics/consent/GDPRManager.h"
#include "backend/platform/Plugins.h"
#include "core/services/ServicesManager.h"
#include "engine/base/LogConsole.h"
#include "engine/base/NumberText.h"
#include "engine/content/Content.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/startup/DeveloperTools.h"

namespace vantor {

void PrivacyService::Describe(engine::TypeBuilder& type) {
  type.Class<PrivacyService>("Zelkor.Privacy.PrivacyService").Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> PrivacyService::GetDependencyClasses() const {
  return ServiceTypes<GDPRManager>();
}

engine::Task<ServiceInitializationResponse> PrivacyService::AsyncInit() {
  if (kDeveloperTools) {
    _privacyCommand = engine::SceneObject::Create("PrivacyCommand");
    _privacyCommand->Add<PrivacyCommand>();
  }
  // Must be set before the first GetUserConsent below, which otherwise returns NotDetermined
  // without calling the plug-in.
  _isStarted = true;
  PrivacyUserConsent consent = GetUserConsent();
  if (consent == PrivacyUserConsent::NotDetermined || consent == PrivacyUserConsent::Restricted) {
    const auto analytics = ServicesManager::Instance().GetService<AnalyticsService>(true);
    analytics->SendEvent("privacy consent shown");
    OnUserInteractionStart.Raise();
    consent = GetUserConsent();  // the system has asked, if it wanted to
    OnUserInteractionEnd.Raise();
    const std::string answer(engine::EnumText(consent));
    analytics->SendEvent("privacy consent response", {{"consent", answer}});
    analytics->SetUserProperty("privacy consent", answer);
  }
  co_return ServiceInitializationResponse::Success;
}

void PrivacyService::ResetService() {
  // The handle is emptied as it is taken, so a second reset finds nothing to destroy.
  if (const auto command = std::exchange(_privacyCommand, {})) Destroy(command);
}

PrivacyUserConsent PrivacyService::GetUserConsent() const {
  if (!_isStarted) return PrivacyUserConsent::NotDetermined;
  try {
    const std::string answer = Plugins::Current().Call("com.zelkor.privacyservice.PrivacyNative", "getUserConsent");
    // Text that is no number counts as 0, which is NotDetermined. The enum starts at -3, so "3" is
    // Authorized and "2" is Denied. A number outside the accepted values comes back as
    // NotDetermined.
    const auto consent = static_cast<PrivacyUserConsent>(engine::ParseInteger<int>(answer).value_or(0));
    const bool isKnown = consent == PrivacyUserConsent::NativeError || consent == PrivacyUserConsent::Denied ||
                         consent == PrivacyUserConsent::Authorized;
    return isKnown ? consent : PrivacyUserConsent::NotDetermined;
  } catch (...) {
    engine::LogCallbackError();
    return PrivacyUserConsent::EngineError;
  }
}

bool PrivacyService::IsUserLat() const {
  const PrivacyUserConsent consent = GetUserConsent();
  // Errors and NotDetermined count as limited tracking, so before AsyncInit has begun the answer
  // is true.
  return consent != PrivacyUserConsent::NotSubmitted && consent != PrivacyUserConsent::Authorized;
}

void PrivacyCommand::Describe(engine::TypeBuilder& type) {
  type.Class<PrivacyCommand>("Zelkor.Privacy.PrivacyCommand")
      .Base<engine::Component>()
      .Option("ExposeClass")
      .Operation("ShowPrivacyManifest", &PrivacyCommand::ShowPrivacyManifest)
      .Option("ExposeMethod", "PrivacyService");
}

void PrivacyCommand::ShowPrivacyManifest() {
  constexpr const char* kManifest = "PrivacyManifest/PrivacyInfo";
  const auto manifest = engine::Content::Current().Load<engine::TextAsset>(kManifest);
  manifest ? engine::LogInfo(manifest->text) : engine::LogError(std::string(kManifest) + " not found");
}

}  // namespace vantor
