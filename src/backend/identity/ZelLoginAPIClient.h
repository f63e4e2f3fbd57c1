#pragma once

#include "backend/clients/ZelApiClient.h"

namespace vantor {

// What both routes of the login answer.
struct AuthResponse {
  static void Describe(engine::TypeBuilder& type);
  std::string ToString() const { return "id: " + id; }

  std::string id, token;
  bool userExists = false;  // the servers knew this player
};

struct ZelAuthResponse {
  ZelAuthResponse() = default;
  // A success names the player and his token.
  explicit ZelAuthResponse(const ZelApiResponse<AuthResponse>& response);

  bool success = false;
  std::string userId, token, error;
  bool userExists = false;
};

class ZelLoginAPIClient : public ZelApiClient {
 public:
  ZelLoginAPIClient(engine::Ref<AnalyticsService> analytics, engine::Ref<DataCacheLocal> dataCacheLocal);
  std::string BaseUrl() const override { return _baseUrl; }

  engine::Task<ZelAuthResponse> Auth(std::string authId);
  // Links an account that the player has elsewhere.
  engine::Task<ZelAuthResponse> Alias(std::string alias);

 private:
  std::string _baseUrl;
};

}  // namespace vantor
