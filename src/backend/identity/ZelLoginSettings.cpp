#include "backend/identity/ZelLoginSettings.h"

#include "backend/identity/ZelLogin.h"
#include "core/services/ConfigGetter.h"
#include "core/services/GetService.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

namespace {

void ChangeStoredUser(std::string ZelUser::* field, const std::string& value) {
  const auto store = TryGetService<DataCacheLocal>();
  if (!store) return;
  const auto stored = store->GetObject<ZelUser>(ZelLogin::AUTH_USER);
  const auto user = stored ? std::make_shared<ZelUser>(*stored) : std::make_shared<ZelUser>();
  (*user).*field = value;
  store->SetObject(ZelLogin::AUTH_USER, user);
  store->SetString(ZelLogin::AUTH_TOKEN, user->authToken);  // which the clients read
}

}  // namespace

void ZelLoginSettings::Describe(engine::TypeBuilder& type) {
  type.Class<ZelLoginSettings>("Zelkor.Kesh.ZelkorLogin.ZelLoginSettings")
      .Base<OverridableRemoteSettingsAsset>()
      .Option("ExposeClass")
      .Field("_offlineMode", &ZelLoginSettings::_offlineMode)
      .Field("_authTimeoutSeconds", &ZelLoginSettings::_authTimeoutSeconds)
      .Field("Providers", &ZelLoginSettings::Providers)
      .Field("_authId", &ZelLoginSettings::_authId)
      .Option("ExposeField")
      .Field("_authToken", &ZelLoginSettings::_authToken)
      .Option("ExposeField")
      .Option("Secret")
      .Operation("SaveAuthID", &ZelLoginSettings::SaveAuthID)
      .Option("ExposeMethod")
      .Operation("SaveAuthToken", &ZelLoginSettings::SaveAuthToken)
      .Option("ExposeMethod");
}

void ZelLoginSettings::SaveAuthID() { ChangeStoredUser(&ZelUser::authId, _authId); }
void ZelLoginSettings::SaveAuthToken() { ChangeStoredUser(&ZelUser::authToken, _authToken); }

engine::Ptr<ZelLoginSettings> ZelLoginSettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<ZelLoginSettings>("ZelkorServices/AccountProgression", "ZelLogin");
}

}  // namespace vantor
