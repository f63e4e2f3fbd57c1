#pragma once

#include "core/services/Service.h"
#include "shop/purchases/IAttribution.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class AdjustAnalyticsConfig;
class AdjustWrapper;
class AdRevenueEvent;
class AnalyticsObject;
class AnalyticsService;
class ConversionEvent;
class DataCacheLocal;
class IapRevenueEvent;

// The ids of the last launch: the partner is to know the player before this one has found them out.
struct AdjustStaticKeys {
  static constexpr const char* ANALYTICS_USER_ID_KEY = "AnalyticsUserId-copy";
  static constexpr const char* ZELLOGIN_AUTH_ID_KEY = "ZelkorAuthId-copy";
  static constexpr const char* NATIVE_LOGIN_ID_KEY = "NativeLoginId-copy";
};

// Tells the partner for attribution what players bring, and every event by which id he knows them. Its start doesn't
// wait for that of the SDK.
class AdjustProvider : public engine::Shared,
                       public IService,
                       public IServiceWithDependencies,
                       public IInitSensitiveService,
                       public IAttribution {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  const std::string& AppToken() const;
  const std::string& IapToken() const;
  engine::Task<std::string> GetAdid() const;
  engine::Task<std::string> GetIdfa() const { return engine::Task<std::string>::From(""); }  // of other devices
  // Empty when the answer takes longer.
  engine::Task<std::string> GetGpsAdidWithTimeout(int timeoutMilliseconds) const;

  // Who the player is, by all his names.
  engine::Task<> SetupUserId(std::string userId, std::string deviceId, std::string authId, std::string nativeLoginId);
  engine::Task<> TrySetUserIdConcat(std::string text);
  const std::string& UserIdConcat() const { return _userIdConcat; }
  void SetUserIdConcat(std::string text) { _userIdConcat = std::move(text); }

  // The link that led to the installation, which comes late or never. Who asks after it hears it at once.
  using DeeplinkEvent = engine::Event<void(const std::string&)>;
  void AddOnDeferredDeeplink(DeeplinkEvent::Listener listener);
  void RemoveOnDeferredDeeplink(const DeeplinkEvent::Listener& listener) { _onDeferredDeeplink.Remove(listener); }

 private:
  engine::Task<> InitializeBackgroundPart();
  void OnDeferredDeeplinkCallback(std::string deeplink);
  void SetEventContext(AnalyticsObject& item);
  void OnAdRevenue(const engine::Ptr<AdRevenueEvent>& event);
  void OnIapRevenue(const engine::Ptr<IapRevenueEvent>& event);
  void OnConversionEvent(const engine::Ptr<ConversionEvent>& event);

  engine::Ptr<AdjustAnalyticsConfig> _config;
  engine::Ref<AnalyticsService> _analytics;
  engine::Ptr<AdjustWrapper> _adjustWrapper;
  std::string _adid;          // by which the partner knows this device; empty until he has told it
  std::string _userIdConcat;  // it tells who the player is, and stays out of every log
  std::string _currentDeferredDeeplink;
  DeeplinkEvent _onDeferredDeeplink;
};

}  // namespace vantor
