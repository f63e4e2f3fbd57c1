#pragma once

#include "backend/clients/ZelApiClient.h"

namespace vantor {

// Tells the maker's servers what the player has answered.
class GdprConsentClient : public ZelApiClient {
 public:
  using ZelApiClient::ZelApiClient;
  std::string BaseUrl() const override;

  // True, or it fails.
  engine::Task<bool> SendData(std::string consentMap, std::string gdprProviderName, std::string noticeId,
                              std::string noticeVersion, std::string language, std::string tcfString);
};

}  // namespace vantor
