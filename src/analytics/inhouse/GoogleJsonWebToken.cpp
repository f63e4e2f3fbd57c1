/*
 * Gets an access token for a service account by the OAuth grant for signed JWTs. GetAccessToken
 * has GetJwt put header and claims together and sign them with the account's RSA key, then posts
 * the result and returns the token with its expiry. The key arrives as XML with Base64 parts,
 * which ReadKey turns into an OpenSSL key. A key that can't be used throws, while a server that
 * gives no token leads to an empty result.
 */
#include "analytics/inhouse/GoogleJsonWebToken.h"

#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/param_build.h>

#include <algorithm>

#include "analytics/inhouse/GoogleServiceAccount.h"
#include "backend/clients/AbstractApiClient.h"
#include "core/json/JSONNode.h"
#include "engine/base/Base64.h"
#include "engine/network/HttpRequest.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

// Google accepts at most an hour for such a JWT, and this stays five minutes below.
constexpr int64_t kLifetime = 3300;  // seconds

struct AccessTokenResponse {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<AccessTokenResponse>().Field("access_token", &AccessTokenResponse::access_token);
  }
  std::string access_token;
};

// The function to call is part of the type, so each handle frees its object by the matching
// OpenSSL function, also when Check throws halfway.
template <auto Free>
struct Freer {
  void operator()(auto* object) const { Free(object); }
};
template <class T, auto Free>
using Held = std::unique_ptr<T, Freer<Free>>;
using Key = Held<EVP_PKEY, EVP_PKEY_free>;

void Check(bool isGood) {
  if (!isGood) throw engine::FormatError("The account's private key can't be used.");
}

// By the names that the parts have in the XML.
constexpr std::pair<std::string_view, const char*> kPartsOfKeys[] = {
    {"Modulus", OSSL_PKEY_PARAM_RSA_N},    {"Exponent", OSSL_PKEY_PARAM_RSA_E},
    {"D", OSSL_PKEY_PARAM_RSA_D},          {"P", OSSL_PKEY_PARAM_RSA_FACTOR1},
    {"Q", OSSL_PKEY_PARAM_RSA_FACTOR2},    {"DP", OSSL_PKEY_PARAM_RSA_EXPONENT1},
    {"DQ", OSSL_PKEY_PARAM_RSA_EXPONENT2}, {"InverseQ", OSSL_PKEY_PARAM_RSA_COEFFICIENT1}};

// The number is wiped when it is freed, since most of these parts are secret.
Held<BIGNUM, BN_clear_free> ReadPart(std::string_view xml, std::string_view name) {
  // The brackets belong to the search: a bare "D" would also be found in "DP" or "DQ", while "<D>"
  // fits just the one element.
  const std::string tag = "<" + std::string(name) + ">";
  const size_t begin = xml.find(tag);
  Check(begin != xml.npos);
  xml.remove_prefix(begin + tag.size());
  // The text ends at the next "<", which begins the closing tag. Broken or empty Base64 is refused
  // in the next line.
  const auto bytes = engine::FromBase64(xml.substr(0, xml.find('<')));
  Check(bytes && !bytes->empty());
  // The bytes are read as an unsigned number with the highest byte first, which is the order this
  // XML form uses.
  return Held<BIGNUM, BN_clear_free>(
      BN_bin2bn(reinterpret_cast<const unsigned char*>(bytes->data()), static_cast<int>(bytes->size()), nullptr));
}

Key ReadKey(std::string_view xml) {
  const Held<OSSL_PARAM_BLD, OSSL_PARAM_BLD_free> builder(OSSL_PARAM_BLD_new());
  // They must stay until OSSL_PARAM_BLD_to_param has copied them. Growth of the vector moves the
  // handles but not the numbers, so the builder's pointers remain good.
  std::vector<Held<BIGNUM, BN_clear_free>> parts;  // the builder only points to them
  // All eight parts are required, and a missing one throws in ReadPart.
  for (const auto& [name, parameter] : kPartsOfKeys) {
    parts.push_back(ReadPart(xml, name));
    Check(OSSL_PARAM_BLD_push_BN(builder.get(), parameter, parts.back().get()) == 1);
  }
  const Held<OSSL_PARAM, OSSL_PARAM_free> parameters(OSSL_PARAM_BLD_to_param(builder.get()));
  const Held<EVP_PKEY_CTX, EVP_PKEY_CTX_free> context(EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr));
  EVP_PKEY* key = nullptr;
  Check(EVP_PKEY_fromdata_init(context.get()) == 1);
  Check(EVP_PKEY_fromdata(context.get(), &key, EVP_PKEY_KEYPAIR, parameters.get()) == 1);
  return Key(key);
}

std::string Sign(std::string_view text, EVP_PKEY* key) {
  const Held<EVP_MD_CTX, EVP_MD_CTX_free> context(EVP_MD_CTX_new());
  const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
  size_t size = 0;
  Check(EVP_DigestSignInit(context.get(), nullptr, EVP_sha256(), nullptr, key) == 1);
  // The first call, without a buffer, only asks how much room a signature may need. The second one
  // signs and sets size to what was written, hence the resize after it.
  Check(EVP_DigestSign(context.get(), nullptr, &size, bytes, text.size()) == 1);
  std::string signature(size, '\0');
  auto* to = reinterpret_cast<unsigned char*>(signature.data());
  Check(EVP_DigestSign(context.get(), to, &size, bytes, text.size()) == 1);
  signature.resize(size);
  return signature;
}

// Empty when the server gives none.
engine::Task<std::string> FetchAccessToken(std::string address, std::string jwt) {
  const auto client = engine::New<BasicApiClient>();
  const auto request = co_await client->SendPostRequest(
      std::move(address),
      {{"grant_type", "urn:ietf:params:oauth:grant-type:jwt-bearer"}, {"assertion", std::move(jwt)}});
  // A refused request and an answer that can't be parsed look the same to the caller: no token.
  if (request->Result() != engine::HttpResult::Success) co_return "";
  try {
    co_return engine::FromJson<AccessTokenResponse>(request->Body()).access_token;
  } catch (const engine::FormatError&) {
    co_return "";
  }
}

}  // namespace

std::string GoogleJsonWebToken::Base64UrlEncode(std::string_view bytes) {
  std::string text = engine::ToBase64(bytes);
  // Cuts the padding, which the URL form leaves out. Without "=" find gives npos, and min keeps
  // the whole length. The single byte 0xFF becomes "/w==", then "/w" and at last "_w".
  text.resize(std::min(text.find('='), text.size()));
  std::ranges::replace(text, '+', '-');
  std::ranges::replace(text, '/', '_');
  return text;
}

std::string GoogleJsonWebToken::GetJwt(const GoogleServiceAccount& account, int64_t tsSecondsUtc) {
  const JSONObject header{{"typ", "JWT"}, {"alg", "RS256"}};
  const JSONObject claims{{"iss", account.ClientEmail},
                          {"scope", account.PubSubAuthURL},
                          {"aud", account.APITokenAuthURL},
                          {"iat", tsSecondsUtc},
                          {"exp", tsSecondsUtc + kLifetime}};
  // The signature covers exactly this text, so it is kept as a string and sent as it was signed;
  // writing the JSON again could change it.
  const std::string text = Base64UrlEncode(header.ToString()) + "." + Base64UrlEncode(claims.ToString());
  // The key is read anew for each JWT and freed at the end of this statement.
  return text + "." + Base64UrlEncode(Sign(text, ReadKey(account.DecryptedKey()).get()));
}

engine::Task<TokenMetaData> GoogleJsonWebToken::GetAccessToken(engine::Ptr<GoogleServiceAccount> account,
                                                               int64_t tsSecondsUtc) {
  // The JWT is made before the request starts, so a bad key throws from here and nothing is sent.
  std::string token = co_await FetchAccessToken(account->APITokenAuthURL, GetJwt(*account, tsSecondsUtc));
  if (token.empty()) co_return {};
  // Counted from the caller's time, not from the answer: 1000 gives 4300. Any lifetime that the
  // server names isn't read.
  co_return {std::move(token), tsSecondsUtc + kLifetime};
}

}  // namespace vantor
