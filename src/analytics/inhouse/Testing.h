/*
 * Lets tests publish to a scripted server and read back what arrived there. ConnectAnalyticsTo
 * fills the account's settings, with a generated key among them, and scripts the answers for the
 * token and the topics. After the code under test has run, PublishedTo opens the recorded
 * requests, undoing the JSON and Base64 around each message. TestKey is shared by the whole
 * process, so a signature made with the account's XML can be checked against it.
 */
#pragma once

#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/rsa.h>

#include "analytics/inhouse/GoogleServiceAccount.h"
#include "backend/encryption/ZelkorEncryption.h"
#include "core/json/JSONNode.h"
#include "engine/base/Base64.h"
#include "engine/content/Content.h"
#include "engine/network/testing/ScriptedServer.h"

namespace vantor {

// The key of a test's account, as XML.
inline std::string KeyAsXml(const EVP_PKEY& key) {
  // Pairs the XML names with OpenSSL's. DP and DQ are D modulo P - 1 and Q - 1, and InverseQ is
  // the inverse of Q modulo P, so swapping the two primes alone would break the key.
  constexpr std::pair<const char*, const char*> kParts[] = {{"Modulus", OSSL_PKEY_PARAM_RSA_N},
                                                            {"Exponent", OSSL_PKEY_PARAM_RSA_E},
                                                            {"P", OSSL_PKEY_PARAM_RSA_FACTOR1},
                                                            {"Q", OSSL_PKEY_PARAM_RSA_FACTOR2},
                                                            {"DP", OSSL_PKEY_PARAM_RSA_EXPONENT1},
                                                            {"DQ", OSSL_PKEY_PARAM_RSA_EXPONENT2},
                                                            {"InverseQ", OSSL_PKEY_PARAM_RSA_COEFFICIENT1},
                                                            {"D", OSSL_PKEY_PARAM_RSA_D}};
  std::string xml = "<RSAKeyValue>";
  for (const auto& [name, parameter] : kParts) {
    BIGNUM* number = nullptr;
    // Because the pointer is null, OpenSSL allocates the number; it belongs to this loop, which
    // frees it below.
    EVP_PKEY_get_bn_param(&key, parameter, &number);
    // Exactly as many bytes as the number needs, without leading zeros: an exponent of 65537 takes
    // 3 bytes, 01 00 01, and becomes "AQAB".
    std::string bytes(static_cast<size_t>(BN_num_bytes(number)), '\0');
    BN_bn2bin(number, reinterpret_cast<unsigned char*>(bytes.data()));
    BN_free(number);
    xml += std::string("<") + name + ">" + engine::ToBase64(bytes) + "</" + name + ">";
  }
  return xml + "</RSAKeyValue>";
}

inline const EVP_PKEY& TestKey() {
  // Made at the first call and kept until the process ends, as generating a key is slow and later
  // calls have to get the same one.
  static EVP_PKEY* const key = EVP_RSA_gen(2048);
  return *key;
}

// The settings of a game whose events go to this server, which takes all of them. The content has to be there.
inline void ConnectAnalyticsTo(engine::ScriptedServer& server) {
  // The pass phrase has to be set before Encrypt is called below. The loaded assets are changed in
  // memory, where Find then sees the settings without a file being written.
  engine::Content::Current().Load<EncryptionSettings>("ZelkorServices/Core/Encryption")->passPhrase =
      "a pass phrase of 32 characters..";
  const auto account =
      engine::Content::Current().Load<GoogleServiceAccount>("ZelkorServices/Analytics/GoogleServiceAccount");
  account->APITokenAuthURL = server.Address("oauth2/v4/token");
  account->PubSubAuthURL = "https://queue.example/auth/publish";
  // Only the host, since PublishUrl adds the path.
  account->APIPubsubURL = server.Address();
  account->ClientEmail = "game@example.com";
  account->ProjectID = "trains";
  account->PrivateKey = ZelkorEncryption::Encrypt(KeyAsXml(TestKey()));
  server.On("oauth2/v4/token", {.body = R"({"access_token": "abc", "expires_in": 3599})"});
  // The paths are those that PublishUrl builds for the project "trains". A further topic has to be
  // added here to get this answer.
  for (const char* topic : {"user_events", "user_events_zelkorers", "user_properties"}) {
    server.On(std::string("v1/projects/trains/topics/") + topic + ":publish", {.body = "{}"});
  }
}

// A message that has arrived, opened.
struct Published {
  JSONNode attributes, data;
};
using PublishedBatch = std::vector<Published>;

inline PublishedBatch Open(const engine::ScriptedServer::Request& request) {
  PublishedBatch batch;
  const JSONNode body = JSON::Parse(request.body);
  // The data is wrapped twice: the body is JSON, and in it stands Base64 of another JSON text.
  // Data that isn't Base64 breaks the precondition of the dereference.
  for (const JSONNode& message : body["messages"].Children()) {
    batch.push_back({message["attributes"], JSON::Parse(*engine::FromBase64(message["data"].Value()))});
  }
  return batch;
}

// Every request that published to a topic.
inline std::vector<PublishedBatch> PublishedTo(const engine::ScriptedServer& server,
                                               const std::string& topic = "user_events") {
  std::vector<PublishedBatch> batches;
  // One batch for each request, so that tests can also tell how events were grouped. The colon
  // marks the topic's end, which keeps "user_events" apart from "user_events_zelkorers".
  for (const auto& request : server.Requests("topics/" + topic + ":publish")) batches.push_back(Open(request));
  return batches;
}

}  // namespace vantor
