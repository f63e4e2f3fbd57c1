/*
 * Posts JSON to the topics of an account and keeps the access token that this needs. Fetches go
 * through FetchToken, whose back-off calls RetrieveToken; a new token lands in _tokenMetaData,
 * where IsTokenValid and PushMessage find it. PushMessage doesn't wait for a token, so callers who
 * can wait await WaitForToken first. Consent, network and time are asked for anew in each attempt.
 */
#include "analytics/inhouse/PubSubClient.h"

#include "analytics/inhouse/GoogleServiceAccount.h"
#include "backend/clients/AbstractApiClient.h"
#include "backend/clock/OnlineDateService.h"
#include "backend/online/OnlineCheckerService.h"
#include "core/log/ZelLog.h"
#include "core/services/GetService.h"
#include "core/services/Implementers.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "engine/network/HttpRequest.h"
#include "framework/startup/IConsentQuestion.h"

namespace vantor {

using engine::Task;

namespace {

constexpr const char* kEmitter = "ZelalyticsProvider";
constexpr int kAttemptMs = 10'000;

// By the server's clock as soon as it is known: tokens with a wrong date are refused.
int64_t NowSecondsUtc() {
  // An emulated date counts as none: then the device's clock decides, just as without the service.
  const auto online = TryGetService<OnlineDateService>();
  if (online && online->OnlineDateSource() != ONLINE_DATE_SOURCE::EMULATED) return online->TimestampSecondsUtc();
  return ADateService::GetTimestampSecondsForDateUtc(engine::App::Current().Clock().UtcNow());
}

// As long as nobody can tell, it is.
Task<bool> IsOnline() {
  const auto checker = TryGetService<OnlineCheckerService>();
  co_return !checker || co_await checker->IsOnline();
}

// Nothing leaves the device while the player is still to be asked what his data may be used for. Until all services are
// made nobody knows whether one of them asks.
bool MayPublish() {
  // This has to come before the search: a question that isn't made yet would be found as null, and
  // null means that nobody asks.
  if (ServicesManager::Instance().Status() < ServicesLocatorStatus::INSTANTIATED) return false;
  const auto* question = FindImplementer<IConsentQuestion>();
  return question == nullptr || !question->IsOpen();
}

}  // namespace

PubSubClient::PubSubClient(engine::Ptr<GoogleServiceAccount> account)
    : _account(std::move(account)),
      _basicApiClient(engine::New<BasicApiClient>()),
      _fetchTokenBackOff(engine::New<ExponentialBackOffAsync>([this](auto&&...) { return RetrieveToken(); }, 200, 3000,
                                                              1.5f, kAttemptMs)) {}
// Defaulted here, where BasicApiClient is a complete type; the header only declares it.
PubSubClient::~PubSubClient() = default;

// --- the token ---

Task<bool> PubSubClient::FetchToken() {
  // While a fetch is pending, callers get its stored task and so share one result. Once it has
  // ended, the next call starts another and replaces the task.
  if (!_fetchTokenBackOff->IsPending()) _fetchTokenTask = _fetchTokenBackOff->Start();
  return _fetchTokenTask;
}

void PubSubClient::StopFetchToken() { _fetchTokenBackOff->Reset(); }

Task<AsyncResult> PubSubClient::RetrieveToken() {
  try {
    // Consent comes first, so without it not even the network is checked. Both may change, hence
    // the result that allows another try; a thrown engine error is taken as final instead.
    if (!MayPublish() || !co_await IsOnline()) co_return AsyncResult::FAILED_RETRYABLE;
    TokenMetaData token = co_await GoogleJsonWebToken::GetAccessToken(_account, NowSecondsUtc());
    if (token.AccessToken.empty()) co_return AsyncResult::FAILED_RETRYABLE;
    // Replaced only by a token with a text, so a failed attempt leaves the old one in place.
    _tokenMetaData = std::move(token);
    co_return AsyncResult::SUCCEEDED;
  } catch (const engine::Error& error) {
    ZelLog::Error(kEmitter, engine::Format("Error while retrieving token: {0}", error.Message()));
    co_return AsyncResult::FAILED_DEFINITE;
  }
}

bool PubSubClient::IsTokenValid() {
  if (!_tokenMetaData.NeedsRefresh(NowSecondsUtc())) return true;
  // Nobody waits for this fetch: the caller learns at once that there is no usable token and has
  // to ask again later.
  FetchToken().Forget();
  return false;
}

Task<bool> PubSubClient::WaitForToken() {
  if (IsTokenValid()) co_return true;
  if (!co_await IsOnline()) co_return false;
  const engine::CancellationTokenSource patience;
  // Ends with the fetch or after 10'000 / 1000.0 = 10 seconds, whichever comes first. The fetch
  // that IsTokenValid has started above is joined here if it still runs.
  co_await engine::WhenAny(FetchToken(), engine::Delay(kAttemptMs / 1000.0, patience.Token()));
  // Ends the delay when the fetch was quicker.
  patience.Cancel();
  // Asked again because the wait doesn't tell which of the two ended it, and a fetch can also end
  // without a token.
  co_return IsTokenValid();
}

// --- publishing ---

Task<PUB_SUB_RESPONSE> PubSubClient::PushMessage(std::string jsonData, std::string topic) {
  // MayPublish stands before IsTokenValid because the latter starts a fetch, which makes no sense
  // before there is consent.
  if (!MayPublish() || !IsTokenValid() || !co_await IsOnline()) co_return PUB_SUB_RESPONSE::GLOBAL_RETRYABLE_FAILURE;
  RequestEntries header = _basicApiClient->GetRequestHeader();
  header["Authorization"] = "Bearer " + _tokenMetaData.AccessToken;
  const auto request =
      co_await _basicApiClient->SendJsonPostRequest(_account->PublishUrl(topic), jsonData, std::move(header));
  // The request is still read below, so disposing of it must leave its result and texts readable.
  _basicApiClient->DisposeRequest(request);
  if (request->Result() == engine::HttpResult::Success) co_return PUB_SUB_RESPONSE::SUCCESS;
  ZelLog::Error(kEmitter, engine::Format("Failed to send message to Pub/Sub. [{0}][{1}] {2} // {3} // {4}",
                                         engine::EnumText(request->Result()), request->ResponseCode(),
                                         request->ErrorText(), request->Address(), jsonData));
  // Every request that was sent and failed counts as local, whatever its response code; only the
  // checks at the top give a global failure.
  co_return PUB_SUB_RESPONSE::LOCAL_RETRYABLE_FAILURE;
}

}  // namespace vantor
