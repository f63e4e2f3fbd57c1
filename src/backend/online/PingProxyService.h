#pragma once

#include <optional>

#include "core/services/Service.h"
#include "engine/base/Cancellation.h"
#include "engine/content/DataAsset.h"
#include "engine/network/HttpRequest.h"

namespace vantor {

ENGINE_ENUM(PingResult, Success, Timeout, Cancelled, Error, OfflineMode);

struct PingResponse {
  static const std::shared_ptr<const PingResponse>& OfflineModeResponse();

  PingResult Result = PingResult::Success;
  std::string Details;          // why it is no success
  engine::HttpHeaders Headers;  // of a success
};

class PingProxyConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the asset is missing.
  static engine::Ptr<PingProxyConfig> Instance();

  // Nothing is ever asked of the network. So it is without an address, too.
  bool OfflineMode() const { return offlineMode || uriToPing.empty(); }

  bool offlineMode = false;
  std::string uriToPing;  // of a site that answers HEAD quickly, with "Date"
};

// Whether the internet can be reached. Whoever asks while a probe runs gets the answer of that one.
class PingProxyService : public engine::Shared, public IService, public IServiceTimeoutOverride {
 public:
  using Response = std::shared_ptr<const PingResponse>;
  static constexpr int ColdTimeout = 5, ShortTimeout = 2;  // seconds; the short one once the network is known to work

  static void Describe(engine::TypeBuilder& type);
  PingProxyService();  // begins to ask, so that the answer is there when others start

  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;
  int InitTimeoutDelay() const override { return -1; }

  // The last answer will do, whatever it was, when the cache is allowed.
  engine::Task<Response> PingAsync(bool allowCache);
  // None before the first probe has ended, and after a reset.
  const Response& TryGetLastResponse() const { return _lastResponse; }

 private:
  engine::Task<> PingEarly();
  engine::Task<Response> PingAsyncInternal(std::string address, int timeout);

  bool _firstPingDelay = true;
  engine::Task<Response> _currentPingTask;
  std::optional<engine::CancellationTokenSource> _cancellationTokenSource;
  Response _lastResponse;
};

}  // namespace vantor
