#pragma once

#include "core/services/Service.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

class DataCacheLocal;
class ExponentialBackOffAsync;
class IpAddressApi;
class OnlineCheckerService;
enum class AsyncResult;
enum class OnlineStatus;

// Where the address comes from: nowhere, the last start, or the web service in this one.
ENGINE_ENUM(IpAddressSource, DEFAULT, CACHE, SYNCED);

// The device's public IP address. Until it is known it is "0.0.0.0"; it is asked for until there is an answer.
class IpAddressService : public engine::Shared,
                         public IService,
                         public IServiceWithDependencies,
                         public IServiceTimeoutOverride {
 public:
  static constexpr const char* IP_ADDRESS_CACHE_KEY = "IpAddress";
  static constexpr const char* DEFAULT_IP_ADDRESS = "0.0.0.0";

  static void Describe(engine::TypeBuilder& type);
  IpAddressService();
  ~IpAddressService() override;

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;
  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  int InitTimeoutDelay() const override { return -1; }

  const std::string& GetIpAddress() const { return _ipAddress; }
  IpAddressSource GetIpAddressSource() const { return _ipAddressSource; }
  // Asks once; the address is the one before when there is no answer.
  engine::Task<std::string> RefreshIpAddress();

 private:
  engine::Task<AsyncResult> FetchFromInternet();
  void FetchUnlessSynced();
  void OnOnlineStatusChanged(OnlineStatus status);
  void OnFocusChanged(bool hasFocus);

  engine::Ref<DataCacheLocal> _dataCacheLocal;
  engine::Ref<OnlineCheckerService> _onlineChecker;
  engine::Ptr<IpAddressApi> _ipAddressApi;
  engine::Ptr<ExponentialBackOffAsync> _fetchIpAddressBackOff;
  engine::Subscription _statusChanged, _focusChanged;
  std::string _ipAddress = DEFAULT_IP_ADDRESS;
  IpAddressSource _ipAddressSource = IpAddressSource::DEFAULT;
};

}  // namespace vantor
