/*
 * Checks that whoever holds the public half of an account's key can verify the tokens it signs,
 * that an incomplete key is refused, and when a token counts as due for renewal. The first test
 * connects the account to a scripted server, has a token made, takes it apart at its dots and
 * checks the signature with OpenSSL. The second needs neither an app nor an account.
 */
#include "analytics/inhouse/GoogleJsonWebToken.h"

#include <gtest/gtest.h>

#include "analytics/inhouse/Testing.h"
#include "engine/base/Testing.h"
#include "engine/system/Files.h"

namespace vantor {
namespace {

// Goes back to the ordinary alphabet and restores the padding: 6 characters get (4 - 2) % 4 = 2
// signs, 8 get 4 % 4 = 0.
std::string FromBase64Url(std::string text) {
  std::ranges::replace(text, '-', '+');
  std::ranges::replace(text, '_', '/');
  text.append((4 - text.size() % 4) % 4, '=');
  return engine::FromBase64(text).value();
}

TEST(GoogleJsonWebTokenTest, WhoHasThePublicKeyBelievesTheClaims) {
  engine::TestApp test;
  engine::Content::Current().Mount(engine::Content::ProjectFolder());
  engine::ScriptedServer server;
  EXPECT_FALSE(GoogleServiceAccount::Find());  // as the game is shipped
  ConnectAnalyticsTo(server);
  const auto account = GoogleServiceAccount::Find();
  EXPECT_EQ(account->PrivateKey.find("Modulus"), std::string::npos);

  const std::string token = GoogleJsonWebToken::GetJwt(*account, 1'750'000'000);
  // Both are positions just behind a dot. In "aa.bbb.c" they are 3 and 7, so the middle part has 7
  // - 1 - 3 = 3 characters.
  const size_t claims = token.find('.') + 1, signature = token.rfind('.') + 1;
  EXPECT_EQ(FromBase64Url(token.substr(0, claims - 1)), R"({"typ":"JWT","alg":"RS256"})");
  EXPECT_EQ(FromBase64Url(token.substr(claims, signature - 1 - claims)),
            R"({"iss":"game@example.com","scope":"https://queue.example/auth/publish","aud":")" +
                account->APITokenAuthURL + R"(","iat":1750000000,"exp":1750003300})");
  EXPECT_EQ(token.find_first_of("=+/"), std::string::npos);

  // The signature covers the header, the claims and the dot between them, but not the dot before
  // itself.
  const std::string signed_ = token.substr(0, signature - 1), bytes = FromBase64Url(token.substr(signature));
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  EVP_DigestVerifyInit(context.get(), nullptr, EVP_sha256(), nullptr, const_cast<EVP_PKEY*>(&TestKey()));
  // Only 1 means a match; errors may be negative, so the result can't be taken as a bool.
  EXPECT_EQ(EVP_DigestVerify(context.get(), reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(),
                             reinterpret_cast<const unsigned char*>(signed_.data()), signed_.size()),
            1);

  const auto file = std::filesystem::temp_directory_path() / ("key" + std::to_string(::getpid()));
  engine::WriteFile(file, "<RSAKeyValue><Modulus>AAAA</Modulus></RSAKeyValue>");
  // Encrypting doesn't look at the content, so a key with nothing but a modulus is refused only
  // when it is to sign.
  account->PrivateKey = GoogleServiceAccount::EncryptKeyFile(file);
  std::filesystem::remove(file);
  EXPECT_THROW(GoogleJsonWebToken::GetJwt(*account, 0), engine::FormatError);
}

TEST(GoogleJsonWebTokenTest, TokensGoAMinuteEarly) {
  const TokenMetaData token{"abc", 1000};
  // At 940 there are 60 seconds left, which is still enough; at 941 there are 59.
  EXPECT_FALSE(token.NeedsRefresh(940));
  EXPECT_TRUE(token.NeedsRefresh(941));
  EXPECT_TRUE(TokenMetaData().NeedsRefresh(0));
}

}  // namespace
}  // namespace vantor
