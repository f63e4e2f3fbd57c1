/*
 * Keeps the device's public IP address, from the cache at first and then from a web service. A
 * start without a usable stored address tries the web once if online; whenever the address isn't
 * synced after that, a back-off goes on trying in the background. Coming online or regaining focus
 * also starts a fetch until one succeeds. FetchFromInternet is the one place that marks the
 * address as SYNCED and stores it.
 */
#include "backend/online/IpAddressService.h"

#include "backend/online/LocationClients.h"
#include "backend/online/OnlineCheckerService.h"
#include "core/async/ExponentialBackOff.h"
#include "core/services/ServicesManager.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

void IpAddressService::Describe(engine::TypeBuilder& type) {
  type.Class<IpAddressService>("Zelkor.IpAddress.IpAddressService").Base<IService>();
}

// The back-off calls FetchFromInternet through this and goes by its result: FAILED_RETRYABLE leads
// to another try.
IpAddressService::IpAddressService()
    : _ipAddressApi(engine::New<IpAddressApi>()),
      _fetchIpAddressBackOff(engine::New<ExponentialBackOffAsync>(
          [this](const std::string&, int, engine::CancellationToken) { return FetchFromInternet(); }, 1000, 10000, 2.0f,
          2000, 10)) {}

IpAddressService::~IpAddressService() = default;

std::vector<const engine::TypeInfo*> IpAddressService::GetDependencyClasses() const {
  return ServiceTypes<DataCacheLocal, OnlineCheckerService>();
}

engine::Task<ServiceInitializationResponse> IpAddressService::AsyncInit() {
  BindService(_dataCacheLocal);
  BindService(_onlineChecker);
  // Earlier versions stored whatever the web service answered.
  const std::string stored = IpAddressIn(_dataCacheLocal->GetStringFromFile(IP_ADDRESS_CACHE_KEY));
  _ipAddress = stored.empty() ? DEFAULT_IP_ADDRESS : stored;
  _ipAddressSource = stored.empty() ? IpAddressSource::DEFAULT : IpAddressSource::CACHE;

  // A stored address skips both waits, so the start isn't held up by the network.
  if (stored.empty() && co_await _onlineChecker->IsOnline()) co_await FetchFromInternet();
  // Also runs for a cached address, which may be out of date.
  if (_ipAddressSource != IpAddressSource::SYNCED) _fetchIpAddressBackOff->Start().Forget();
  _statusChanged = _onlineChecker->OnOnlineStatusChanged.Subscribe(this, &IpAddressService::OnOnlineStatusChanged);
  _focusChanged = engine::App::Current().FocusChanged.Subscribe(this, &IpAddressService::OnFocusChanged);
  co_return ServiceInitializationResponse::Success;
}

void IpAddressService::ResetService() {
  _statusChanged.Dispose();
  _focusChanged.Dispose();
}

engine::Task<std::string> IpAddressService::RefreshIpAddress() {
  // Asks even when synced; after a failure the address from before is returned.
  co_await FetchFromInternet();
  co_return _ipAddress;
}

engine::Task<AsyncResult> IpAddressService::FetchFromInternet() {
  const std::string address = co_await _ipAddressApi->GetIpAddress();
  // Leaves address, source and cache untouched, so a bad answer can't push out a good address.
  if (address.empty()) co_return AsyncResult::FAILED_RETRYABLE;
  _ipAddress = address;
  _ipAddressSource = IpAddressSource::SYNCED;
  _dataCacheLocal->SetStringInFile(IP_ADDRESS_CACHE_KEY, address);
  co_return AsyncResult::SUCCEEDED;
}

void IpAddressService::FetchUnlessSynced() {
  // The result is dropped here; the next event may try again.
  if (_ipAddressSource != IpAddressSource::SYNCED) FetchFromInternet().Forget();
}
void IpAddressService::OnOnlineStatusChanged(OnlineStatus status) {
  if (status == OnlineStatus::ONLINE) FetchUnlessSynced();
}
void IpAddressService::OnFocusChanged(bool hasFocus) {
  if (hasFocus) FetchUnlessSynced();
}

}  // namespace vantor
