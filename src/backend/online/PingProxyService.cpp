/*
 * Finds out whether the internet can be reached by sending a HEAD request to the configured
 * address. PingAsync picks the answer: the offline one, the cached one, or that of a probe, which
 * is shared by those who ask while it runs. The outcome is kept in _lastResponse, failures
 * included, and also decides how long the next probe may take. ResetService cancels the running
 * probe and forgets the answer.
 */
#include "backend/online/PingProxyService.h"

#include "core/async/TasksExtensions.h"
#include "core/services/ConfigGetter.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

constexpr double kFirstPingDelay = 0.2;  // seconds

PingProxyService::Response Answer(PingResult result, std::string details = {}, engine::HttpHeaders headers = {}) {
  return std::make_shared<PingResponse>(result, std::move(details), std::move(headers));
}

}  // namespace

const std::shared_ptr<const PingResponse>& PingResponse::OfflineModeResponse() {
  // Made once and shared, so callers get the same pointer each time.
  static const auto response = Answer(PingResult::OfflineMode, "Offline mode is set in config.");
  return response;
}

void PingProxyConfig::Describe(engine::TypeBuilder& type) {
  type.Class<PingProxyConfig>("Zelkor.PingProxy.PingProxyConfig")
      .Base<engine::DataAsset>()
      .Field("offlineMode", &PingProxyConfig::offlineMode)
      .Field("uriToPing", &PingProxyConfig::uriToPing);
}

engine::Ptr<PingProxyConfig> PingProxyConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<PingProxyConfig>("ZelkorServices/Core", "PingProxy");
}

void PingProxyService::Describe(engine::TypeBuilder& type) {
  type.Class<PingProxyService>("Zelkor.PingProxy.PingProxyService").Base<IService>();
}

PingProxyService::PingProxyService() { PingEarly().Forget(); }

engine::Task<> PingProxyService::PingEarly() {
  // Waits a frame, so that PingAsync, which reads the settings and throws without them, doesn't
  // run inside the constructor.
  co_await engine::NextFrame();
  co_await PingAsync(true);
}

engine::Task<ServiceInitializationResponse> PingProxyService::AsyncInit() {
  // Takes the answer of the early ping, or joins its probe if that still runs.
  co_await PingAsync(true);
  co_return ServiceInitializationResponse::Success;
}

void PingProxyService::ResetService() {
  SafeCancel(_cancellationTokenSource);
  _lastResponse = nullptr;
}

engine::Task<PingProxyService::Response> PingProxyService::PingAsync(bool allowCache) {
  const auto config = PingProxyConfig::Instance();
  if (!config) throw engine::InvalidOperationError("The connectivity probe has no settings.");
  // Tested before the cache and never stored in _lastResponse, so switching the mode takes effect
  // with the next call.
  if (config->OfflineMode()) co_return PingResponse::OfflineModeResponse();
  if (allowCache && _lastResponse) co_return _lastResponse;
  if (!_currentPingTask || _currentPingTask.IsCompleted()) {
    // After a success the probe gets 2 seconds; after a failure, a reset or at the start it gets
    // 5.
    const bool isWarm = _lastResponse && _lastResponse->Result == PingResult::Success;
    _currentPingTask = PingAsyncInternal(config->uriToPing, isWarm ? ShortTimeout : ColdTimeout);
  }
  const Response response = co_await _currentPingTask;
  // A reset says nothing about the network.
  if (response->Result != PingResult::Cancelled) _lastResponse = response;
  co_return response;
}

engine::Task<PingProxyService::Response> PingProxyService::PingAsyncInternal(std::string address, int timeout) {
  if (engine::Device::Current().reachability() == engine::NetworkReachability::NotReachable) {
    co_return Answer(PingResult::Error, "Network not reachable.");
  }
  // Only the first probe that finds a network waits. One that ended above leaves the flag set for
  // the next.
  if (std::exchange(_firstPingDelay, false)) co_await engine::Delay(kFirstPingDelay);

  const engine::CancellationTokenSource probe;
  // ResetService cancels through the member, while this probe reads the request from its own copy.
  _cancellationTokenSource = probe;
  const auto request = engine::New<engine::HttpRequest>(engine::HttpMethod::HEAD, address);
  const bool isDone = co_await engine::WhenAny(request->Send(), engine::Delay(timeout, probe.Token())) == 0;
  // Has to be read before the Cancel below, which ends the delay that is left over and would make
  // every probe look cancelled.
  const bool isCancelled = probe.IsCancellationRequested();
  probe.Cancel();
  request->Release();
  // Comes before the timeout, as a delay cut short by a reset would otherwise be taken for one
  // that ran out.
  if (isCancelled) co_return Answer(PingResult::Cancelled);
  if (!isDone) co_return Answer(PingResult::Timeout, engine::Format("Request timed out after {0}s.", timeout));
  if (request->Result() != engine::HttpResult::Success) co_return Answer(PingResult::Error, request->ErrorText());
  co_return Answer(PingResult::Success, {}, request->ResponseHeaders());
}

}  // namespace vantor
