/*
 * Describes the account to the type system, loads it from the game's settings, and moves its key
 * into and out of the encrypted form that the settings hold. What EncryptKeyFile returns is meant
 * for PrivateKey, which DecryptedKey reads back.
 */
#include "analytics/inhouse/GoogleServiceAccount.h"

#include "backend/encryption/ZelkorEncryption.h"
#include "core/services/ConfigGetter.h"
#include "engine/system/Files.h"
#include "engine/types/Describe.h"

namespace vantor {

void GoogleServiceAccount::Describe(engine::TypeBuilder& type) {
  type.Class<GoogleServiceAccount>("Zelkor.Zelalytics.GoogleServiceAccount")
      .Base<engine::DataAsset>()
      .Option("ExposeClass")
      .Field("APITokenAuthURL", &GoogleServiceAccount::APITokenAuthURL)
      .Field("PubSubAuthURL", &GoogleServiceAccount::PubSubAuthURL)
      .Field("APIPubsubURL", &GoogleServiceAccount::APIPubsubURL)
      .Field("ClientEmail", &GoogleServiceAccount::ClientEmail)
      .Field("ProjectID", &GoogleServiceAccount::ProjectID)
      .Field("PrivateKey", &GoogleServiceAccount::PrivateKey)
      .Operation("EncryptKeyFile", &GoogleServiceAccount::EncryptKeyFile, {"file"})
      .Option("ExposeMethod");
}

engine::Ptr<GoogleServiceAccount> GoogleServiceAccount::Find() {
  auto account =
      ConfigGetter::GetConfigOrCreateInEditor<GoogleServiceAccount>("ZelkorServices/Analytics", "GoogleServiceAccount");
  // Only the queue's address and the key decide; the other fields aren't looked at here.
  const bool isSet = account && !account->APIPubsubURL.empty() && !account->PrivateKey.empty();
  return isSet ? account : nullptr;
}

std::string GoogleServiceAccount::PublishUrl(std::string_view topic) const {
  // For the project "trains" and the topic "user_events" the path is
  // /v1/projects/trains/topics/user_events:publish. The slash after the host is added here, so the
  // setting has to end without one.
  return APIPubsubURL + "/v1/projects/" + ProjectID + "/topics/" + std::string(topic) + ":publish";
}

std::string GoogleServiceAccount::DecryptedKey() const { return ZelkorEncryption::Decrypt(PrivateKey); }
std::string GoogleServiceAccount::EncryptKeyFile(std::string file) {
  // The text is encrypted as it stands, without a check that it is a key.
  const auto xml = engine::ReadText(file);
  if (!xml) throw engine::FileError("There is no file " + file);
  return ZelkorEncryption::Encrypt(*xml);
}

}  // namespace vantor
