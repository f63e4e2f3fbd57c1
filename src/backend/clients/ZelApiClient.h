#pragma once

#include <map>

#include "backend/clients/AbstractApiClient.h"
#include "backend/clients/ZelApiResponse.h"

namespace engine {
class Sprite;
template <class T>
const ValueType& TypeOf();
}  // namespace engine

namespace vantor {

class AnalyticsService;
class DataCacheLocal;

// How a call tells who calls.
ENGINE_ENUM(AuthType, PUBLIC, PLAYER, SIGNED, ADMIN, APP_ADMIN, ORG_ADMIN);
// The part of the address that stands for it.
std::string_view ToStringForUrl(AuthType authType);

// Which events a client sends about its downloads.
ENGINE_ENUM(AnalyticsLevels, None = 0, Sending = 1, Success = 2, Failure = 4, All = 7);
constexpr bool HasFlagNonAlloc(AnalyticsLevels levels, AnalyticsLevels flag) {
  return (static_cast<int>(levels) & static_cast<int>(flag)) == static_cast<int>(flag);
}

// The client of the backend's form protocol. Each service derives one that knows where its server is, and calls routes:
//
//   auto body = GetRequestBody();
//   body.Add("id", id);
//   const auto response = co_await SendRequest<LoginData>(AuthType::SIGNED, "player/login", std::move(body));
//
// Whatever goes wrong with the network, the server or the rights comes back as an envelope with a status and errors.
// When a request gets no answer, the client's other requests are cancelled with it.
class ZelApiClient : public AbstractApiClient {
 public:
  static constexpr const char* kEmitter = "ZelApiClient";
  static constexpr const char* PLAYER_AUTH_TOKEN_DATA_CACHE_KEY = "ZelkorAuthToken";
  static constexpr const char* MEMBER_AUTH_TOKEN_DATA_CACHE_KEY = "MemberAuthToken";

  ZelApiClient(engine::Ref<AnalyticsService> analytics, engine::Ref<DataCacheLocal> dataCacheLocal);
  ~ZelApiClient() override;

  virtual std::string BaseUrl() const = 0;
  AnalyticsLevels CurrentAnalyticsLevel();

 protected:
  // The caller puts in what its route needs; "id" is what a signed call signs, and "entityId" sends a call to another
  // application. Tokens, signatures and what all calls tell are added here: their names must be free, or it throws.
  template <class T>
  engine::Task<ZelApiResponse<T>> SendRequest(AuthType authType, std::string route, RequestEntries body = {}) {
    co_return ZelApiResponse<T>(co_await Call(authType, std::move(route), std::move(body), &engine::TypeOf<T>()));
  }

  // Downloads an image and names it by its entity tag.
  engine::Task<ZelApiResponse<engine::Ptr<engine::Sprite>>> GetTexture(std::string uri);
  void SendAnalyticsEvent(AnalyticsLevels flag, const std::string& uri, const std::string& requestId,
                          const std::string& errorMessage = {});

  // With which signed calls are hashed: bcrypt's version, cost and salt. By default that of the settings.
  virtual std::string Salt() const;
  virtual AnalyticsLevels DefaultAnalyticsLevel() const { return AnalyticsLevels::None; }

 private:
  engine::Task<ApiEnvelope> Call(AuthType authType, std::string route, RequestEntries body,
                                 const engine::ValueType* dataType);
  struct Signature;
  engine::Task<ZelApiResponse<Signature>> Sign(std::string route, std::string id);
  ApiEnvelope ReadAnswer(const std::string& route, const engine::HttpRequest& request,
                         const engine::ValueType& dataType) const;
  void AddCommonBodyEntries(RequestEntries& body);
  std::string GetUri(AuthType authType, const std::string& route, const RequestEntries& body);
  std::string BuildUri(AuthType authType, const std::string& route, const std::string& entityId);

  engine::Ref<AnalyticsService> _analytics;
  engine::Ref<DataCacheLocal> _dataCacheLocal;
  std::string _baseUrlWithEntityId, _timeZoneDiff;
  std::optional<AnalyticsLevels> _currentAnalyticsLevel;
  std::map<std::string, std::string> _uris;  // by kinds of rights and routes, in lower case
};

}  // namespace vantor
