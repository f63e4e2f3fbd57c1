#pragma once

#include "engine/content/DataAsset.h"

namespace vantor {

// The asset "ZelkorServices/Analytics/GoogleServiceAccount": where the events go, and in whose name.
class GoogleServiceAccount : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None when the game has neither a server nor a key: then nothing is gathered either.
  static engine::Ptr<GoogleServiceAccount> Find();

  std::string PublishUrl(std::string_view topic) const;
  std::string DecryptedKey() const;
  // A command for the maker: the setting for the key in a file. Commands are remembered, so the key itself is none of
  // its words.
  static std::string EncryptKeyFile(std::string file);

  std::string APITokenAuthURL;  // where tokens are asked for
  std::string PubSubAuthURL;    // the right that a token gives
  std::string APIPubsubURL;     // scheme and host of the message queue
  std::string ClientEmail, ProjectID;
  std::string PrivateKey;  // an RSA key as XML, encrypted
};

}  // namespace vantor
