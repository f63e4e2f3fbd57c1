#pragma once

#include <string>

#include "engine/base/Task.h"

namespace vantor {

class GoogleServiceAccount;

struct TokenMetaData {
  std::string AccessToken;      // empty for none
  int64_t TokenExpiration = 0;  // in seconds since 1970
  // Whether it has less than a minute left.
  bool NeedsRefresh(int64_t tsSecondsUtc) const { return AccessToken.empty() || TokenExpiration - tsSecondsUtc < 60; }
};

// How an account gets the tokens that its requests carry: it signs a claim with its key and shows it to the server.
struct GoogleJsonWebToken {
  // One without a text when the server gives none.
  static engine::Task<TokenMetaData> GetAccessToken(engine::Ptr<GoogleServiceAccount> account, int64_t tsSecondsUtc);
  // Throws when the account's key can't be read.
  static std::string GetJwt(const GoogleServiceAccount& account, int64_t tsSecondsUtc);
  static std::string Base64UrlEncode(std::string_view bytes);
};

}  // namespace vantor
