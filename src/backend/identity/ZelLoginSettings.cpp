#include "backend/identity/ZelLoginSettings.h"

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"

namespace vantor {

void ZelLoginSettings::Describe(engine::TypeBuilder& type) {
  type.Class<ZelLoginSettings>("Zelkor.Kesh.ZelkorLogin.ZelLoginSettings")
      .Base<OverridableRemoteSettingsAsset>()
      .Field("_offlineMode", &ZelLoginSettings::_offlineMode)
      .Field("_authTimeoutSeconds", &ZelLoginSettings::_authTimeoutSeconds)
      .Field("Providers", &ZelLoginSettings::Providers);
}

engine::Ptr<ZelLoginSettings> ZelLoginSettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<ZelLoginSettings>("ZelkorServices/AccountProgression", "ZelLogin");
}

}  // namespace vantor
