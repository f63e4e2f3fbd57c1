#include "backend/identity/ZelLoginAPIClient.h"

#include "backend/identity/ZelLoginSettings.h"
#include "engine/types/Describe.h"

namespace vantor {

void AuthResponse::Describe(engine::TypeBuilder& type) {
  type.Class<AuthResponse>()
      .Field("id", &AuthResponse::id)
      .Field("token", &AuthResponse::token)
      .Field("userExists", &AuthResponse::userExists);
}

ZelAuthResponse::ZelAuthResponse(const ZelApiResponse<AuthResponse>& response)
    : error(response.GetJsonErrorString().value_or("Unknown error")) {
  if (response.Data() == nullptr) return;
  userId = response.Data()->id;
  token = response.Data()->token;
  userExists = response.Data()->userExists;
  success = response.Status() == ResponseStatus::SUCCESS && !userId.empty() && !token.empty();
}

ZelLoginAPIClient::ZelLoginAPIClient(engine::Ref<AnalyticsService> analytics,
                                     engine::Ref<DataCacheLocal> dataCacheLocal)
    : ZelApiClient(std::move(analytics), std::move(dataCacheLocal)), _baseUrl(ZelLoginSettings::Instance()->BaseUrl()) {
  SetTimeout(2);
}

engine::Task<ZelAuthResponse> ZelLoginAPIClient::Auth(std::string authId) {
  RequestEntries body = GetRequestBody();
  body.Add("id", std::move(authId));
  co_return ZelAuthResponse(co_await SendRequest<AuthResponse>(AuthType::SIGNED, "player/login", std::move(body)));
}

engine::Task<ZelAuthResponse> ZelLoginAPIClient::Alias(std::string alias) {
  RequestEntries body = GetRequestBody();
  body.Add("alias", std::move(alias));
  co_return ZelAuthResponse(co_await SendRequest<AuthResponse>(AuthType::PLAYER, "alias/setup", std::move(body)));
}

}  // namespace vantor
