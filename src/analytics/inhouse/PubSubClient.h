#pragma once

#include "analytics/inhouse/GoogleJsonWebToken.h"
#include "core/async/ExponentialBackOff.h"

namespace vantor {

class BasicApiClient;

// What became of a request to publish. The content of a local failure is at fault, or only this request; after a global
// one nothing can be published now.
ENGINE_ENUM(PUB_SUB_RESPONSE, SUCCESS, LOCAL_RETRYABLE_FAILURE, GLOBAL_RETRYABLE_FAILURE, LOCAL_FATAL_FAILURE);

// Publishes to the message queue of an account, for all who have something to say. It fetches the token for that and
// renews it, again and again until there is one. Before the player has answered what his data may be used for there is
// none, so everything waits.
class PubSubClient : public engine::Shared {
 public:
  explicit PubSubClient(engine::Ptr<GoogleServiceAccount> account);
  ~PubSubClient() override;

  // Starts a fetch, or joins the one that runs.
  engine::Task<bool> FetchToken();
  void StopFetchToken();
  // A fetch starts when it isn't.
  bool IsTokenValid();
  // Whether there is a token, be it after a wait: for one attempt at most, and not at all without a network.
  engine::Task<bool> WaitForToken();

  // At once a global failure without a token or a network.
  engine::Task<PUB_SUB_RESPONSE> PushMessage(std::string jsonData, std::string topic);

 private:
  engine::Task<AsyncResult> RetrieveToken();

  const engine::Ptr<GoogleServiceAccount> _account;
  const engine::Ptr<BasicApiClient> _basicApiClient;
  const engine::Ptr<ExponentialBackOffAsync> _fetchTokenBackOff;
  engine::Task<bool> _fetchTokenTask;
  TokenMetaData _tokenMetaData;
};

}  // namespace vantor
