#include "analytics/inhouse/GoogleServiceAccount.h"

#include "backend/encryption/ZelkorEncryption.h"
#include "core/services/ConfigGetter.h"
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
      .Operation("EncryptKey", &GoogleServiceAccount::EncryptKey, {"xml"})
      .Option("ExposeMethod");
}

engine::Ptr<GoogleServiceAccount> GoogleServiceAccount::Find() {
  auto account =
      ConfigGetter::GetConfigOrCreateInEditor<GoogleServiceAccount>("ZelkorServices/Analytics", "GoogleServiceAccount");
  const bool isSet = account && !account->APIPubsubURL.empty() && !account->PrivateKey.empty();
  return isSet ? account : nullptr;
}

std::string GoogleServiceAccount::PublishUrl(std::string_view topic) const {
  return APIPubsubURL + "/v1/projects/" + ProjectID + "/topics/" + std::string(topic) + ":publish";
}

std::string GoogleServiceAccount::DecryptedKey() const { return ZelkorEncryption::Decrypt(PrivateKey); }
std::string GoogleServiceAccount::EncryptKey(std::string xml) { return ZelkorEncryption::Encrypt(xml); }

}  // namespace vantor
