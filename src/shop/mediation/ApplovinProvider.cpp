/*
 * Starts the mediation SDK, tells it who the player is and what he allows, and then offers its ads
 * to AdsService. AsyncInit reads the settings and runs Initialize against a time limit: check the
 * ad ids, send the user id, build a mechanism per format, start the SDK, apply consent, and last
 * register with AdsService. A slow Initialize goes on in the background, so ads can turn up after
 * the start has reported success. Problems gather in one shared list that becomes the details of
 * that success. ResetService disposes the mechanisms, which is also how an Initialize still under
 * way learns that it is outdated.
 */
#include "shop/mediation/ApplovinProvider.h"

#include <algorithm>

#include "backend/identity/DeviceIdService.h"
#include "backend/identity/ZelLogin.h"
#include "backend/identity/ZelkorerCheckerService.h"
#include "configuration/remote/IRemoteSettings.h"
#include "core/async/TasksExtensions.h"
#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "core/services/GetService.h"
#include "core/services/Implementers.h"
#include "core/values/StringExtensions.h"
#include "engine/base/Waits.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/startup/DeveloperTools.h"
#include "framework/startup/IConsentQuestion.h"
#include "session/identity/AnalyticsUserIdService.h"
#include "shop/ads/AdsAnalyticsController.h"
#include "shop/ads/AdsService.h"
#include "shop/mediation/IAdConsent.h"

namespace vantor {

using namespace engine;

namespace {

constexpr const char* kProviderName = "AppLovinMAX";
constexpr const char* kVendorId = "wWmwQUvV3";  // of the SDK, where players answer for each partner
// Sent as long as consent isn't given; an empty list in its place lifts the limit.
constexpr const char* kLimitedDataUse = "LDU";

}  // namespace

void ApplovinMAXConfig::Describe(TypeBuilder& type) {
  type.Class<ApplovinMAXConfig>("Zelkor.ApplovinMax.ApplovinMAXConfig")
      .Base<DataAsset>()
      .Field("sdkKey", &ApplovinMAXConfig::sdkKey)
      .Field("adMobIOSId", &ApplovinMAXConfig::adMobIOSId)
      .Field("adMobAndroidId", &ApplovinMAXConfig::adMobAndroidId);
}

void ApplovinProvider::Describe(TypeBuilder& type) {
  type.Class<ApplovinProvider>("Zelkor.ApplovinMax.ApplovinProvider").Base<IService>().Base<IServiceWithDependencies>();
}

void ApplovinCommand::Describe(TypeBuilder& type) {
  type.Class<ApplovinCommand>("Zelkor.ApplovinMax.ApplovinCommand")
      .Base<Component>()
      .Option("ExposeClass")
      .Operation("ShowMediationDebugger", &ApplovinCommand::ShowMediationDebugger)
      .Option("ExposeMethod");
}

// Gives null until SetupMechanisms has run. Each start builds new mechanisms, so a result kept
// over a restart is a disposed one.
Ptr<AbstractAdMechanism> ApplovinProvider::GetAdMechanism(AD_TYPE adType) {
  switch (adType) {
    case AD_TYPE::REWARDED:
      return _rewardedMechanism;
    case AD_TYPE::INTERSTITIAL:
      return _interstitialMechanism;
    case AD_TYPE::BANNER:
      return _bannerMechanism;
    default:
      throw ArgumentOutOfRangeError("adType");
  }
}

// --- start-up ---

std::vector<const TypeInfo*> ApplovinProvider::GetDependencyClasses() const {
  // SetupUserId reads the last three of these, so they have to be up before Initialize runs.
  auto classes = ServiceTypes<AdsService, AnalyticsService, AnalyticsUserIdService, DeviceIdService, ZelLogin>();
  // The SDK hears of the player only after he has been asked.
  for (const auto& asked :
       {IAdConsent::DependencyClasses(), ImplementerTypes<IConsentQuestion>(), ImplementerTypes<IAdvertisingId>()}) {
    std::ranges::copy(asked, std::back_inserter(classes));
  }
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(classes));
  return classes;
}

Task<ServiceInitializationResponse> ApplovinProvider::AsyncInit() {
  BindService(_ads);
  BindService(_analytics);
  // Read first, as the time limit, the ad ids and the reward delay are all taken from this copy.
  _settings = IRemoteSettings::Get<AdsRemoteSettingsDto>().ads;
  // Shared, because after a timeout Initialize still runs and holds the list when this coroutine
  // has long returned.
  const Issues issues = std::make_shared<std::vector<std::string>>();
  co_await InitializeInTime(issues);
  co_return {ServiceStatus::SUCCESS, Joined(*issues, ", ")};
}

// Waits for Initialize up to the sum of both timeouts: 4 and 2 seconds give it 6. With a sum of
// zero or less there is no wait; an Initialize that isn't done at once goes on in the background,
// and no timeout is noted.
Task<> ApplovinProvider::InitializeInTime(Issues issues) {
  const AdsGlobalDto& global = _settings.Global();
  const float patience = global.initWaitTimeoutSeconds + global.splashScreenAdsLoadingTimeoutSeconds;
  const Task<> ready = Initialize(issues);
  if (patience > 0) co_await WhenAny(ready, Delay(patience));
  if (!ready.IsCompleted()) {
    if (patience > 0) issues->push_back("SDK_INIT_TIMEOUT");
    // Nobody awaits the task from here on, so a later failure shows up in the log alone and not in
    // the details of the start.
    ready.Forget(&LogTaskException);
    co_return;
  }
  try {
    // The task is complete, so this only brings out its exception. It is caught here, and the game
    // starts without ads.
    co_await ready;
  } catch (...) {
    ZelLog::Exception(std::current_exception());
    issues->push_back("AppLovin MAX failed to initialize, we just won't display ads. " +
                      engine::MessageOf(std::current_exception()));
  }
}

Task<> ApplovinProvider::Initialize(Issues issues) {
  CheckFormats(*issues);
  _sdk = IMediationSdk::Current();
  if (!_sdk) throw InvalidOperationError("This program comes without the SDK.");
  // To be decided before a real SDK comes in: it learns who the player is, and starts, before it hears what he has
  // answered, and also when that was a no.
  SetupUserId(*issues);
  SetupMechanisms();
  // Held locally because a restart during the wait puts a new mechanism into the member. The old
  // one, disposed by ResetService, tells this run that it must not subscribe or register any more.
  const Ptr<RewardedMechanism> mine = _rewardedMechanism;
  co_await InitializeSdk();
  if (mine->IsDisposed()) co_return;  // the game has begun anew meanwhile

  if (IAdConsent* consent = IAdConsent::Find()) {
    _consentChanged = consent->AdConsentChanged().Subscribe(this, &ApplovinProvider::SetUserConsent);
  }
  // The subscription reports changes only, so the answer that already stands is sent here.
  SetUserConsent();
  if (kDeveloperTools) {
    _commands = SceneObject::Create("ApplovinCommand");
    // Outlives scene changes, hence ResetService has to destroy it.
    SceneWorld::Current().KeepForever(*_commands);
    _commands->Add<ApplovinCommand>();
  }
  // Comes last, when the mechanisms exist and the SDK has started, since the readiness queries use
  // the mechanisms without a null check.
  _ads->DefineAdProvider(this).Forget();
}

// A format counts as missing if the settings lack it, or if it is enabled without an id; one that
// is disabled may lack its id. The issues come in the order of this table.
void ApplovinProvider::CheckFormats(std::vector<std::string>& issues) const {
  const std::pair<AD_TYPE, const char*> formats[] = {{AD_TYPE::BANNER, "Banner Id is missing"},
                                                     {AD_TYPE::INTERSTITIAL, "Interstitial Id is missing"},
                                                     {AD_TYPE::REWARDED, "Rewarded Id is missing"}};
  for (const auto& [adType, issue] : formats) {
    const AdsFormatDto* format = _settings.FindFormat(adType);
    if (format == nullptr || (format->isEnabled && format->Id().empty())) issues.emplace_back(issue);
  }
}

void ApplovinProvider::SetupUserId(std::vector<std::string>& issues) {
  const Ref<ZelLogin> login = GetService<ZelLogin>();
  const std::string userId = GetService<AnalyticsUserIdService>()->UserId();
  const std::string deviceId = GetService<DeviceIdService>()->DeviceIdentifier();
  const std::string authId = login->GetAuthID(), thirdPartyId = login->GetSocialIdThirdParty("GooglePlay");
  if (userId.empty()) issues.emplace_back("User Id not found.");
  if (deviceId.empty()) issues.emplace_back("Zelkor device Id not found.");
  if (authId.empty()) issues.emplace_back("ZelLogin Auth Id not found.");
  if (thirdPartyId.empty()) issues.emplace_back("Third party Login Id not found.");
  std::string all = Joined(
      {userId, deviceId, std::string(Application::Version()), Device::Current().UniqueId(), authId, thirdPartyId}, "|");
  // ResetService leaves _userIdConcat alone, so a restart with the same player sends nothing,
  // while a new login changes the text and is sent.
  if (all == _userIdConcat) return;
  _userIdConcat = std::move(all);
  _sdk->SetUserId(_userIdConcat);
}

// Every format gets a mechanism, even one that the settings lack, so the pointers are set whatever
// CheckFormats found.
void ApplovinProvider::SetupMechanisms() {
  const auto analytics = New<SdkAdsAnalyticsController>(kProviderName, _analytics);
  const auto id = [this](AD_TYPE adType) { return _settings.FormatOrDefault(adType).Id(); };
  const AdsGlobalDto& global = _settings.Global();
  _interstitialMechanism = New<InterstitialMechanism>(id(AD_TYPE::INTERSTITIAL), _sdk, analytics);
  _rewardedMechanism = New<RewardedMechanism>(id(AD_TYPE::REWARDED), global.delayToRewardUserSeconds, _sdk, analytics);
  _bannerMechanism = New<BannerMechanism>(id(AD_TYPE::BANNER), global.Position(), _sdk, analytics);
}

Task<> ApplovinProvider::InitializeSdk() {
  if (_sdk->IsInitialized()) co_return;
  const TaskCompletionSource<> initialized;
  // Subscribed before Initialize is called, or an SDK that answers at once would go unheard and
  // the wait below would never end. The wait has no limit of its own; InitializeInTime sets it.
  const Subscription callback = _sdk->OnInitialized.Subscribe([initialized] { initialized.TrySetResult(); });
  const bool helps = _settings.Global().displayIntegrationHelper;
  const auto config = ConfigGetter::GetConfigOrCreateInEditor<ApplovinMAXConfig>("ZelkorServices/Ads", "ApplovinMAX");
  _sdk->SetVerboseLogging(helps);
  _sdk->Initialize(config ? config->sdkKey : "");
  co_await initialized.GetTask();
  if (helps) _sdk->ShowMediationDebugger();
  _sdk->SetDoNotSell(false);
}

// Without any consent service the answer counts as no. Runs after the SDK has started and again at
// each change of consent.
void ApplovinProvider::SetUserConsent() {
  const IAdConsent* consent = IAdConsent::Find();
  const bool isGiven = consent != nullptr && consent->AllowsAds(kVendorId);
  _sdk->SetDataProcessingOptions(isGiven ? std::vector<std::string>{} : std::vector<std::string>{kLimitedDataUse});
  if (_sdk->AppliesConsent()) _sdk->SetHasUserConsent(isGiven);
}

void ApplovinProvider::ResetService() {
  _consentChanged.Dispose();
  for (const Ptr<AdMechanism>& mechanism :
       std::initializer_list<Ptr<AdMechanism>>{_interstitialMechanism, _rewardedMechanism, _bannerMechanism}) {
    // Null if the reset comes before SetupMechanisms, or after a start that failed for want of an
    // SDK.
    if (mechanism) mechanism->Dispose();
  }
  // Emptied in the same step, so a second reset finds nothing to destroy.
  if (const auto commands = std::exchange(_commands, {})) Destroy(commands);
}

}  // namespace vantor
