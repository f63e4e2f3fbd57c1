/*
 * Describes the client settings to the engine, with the salt as their one field, and fetches them
 * by folder and asset name through ConfigGetter.
 */
#include "backend/clients/ApiClientSettings.h"

#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"

namespace vantor {

void ApiClientSettings::Describe(engine::TypeBuilder& type) {
  type.Class<ApiClientSettings>("Zelkor.Networking.ApiClientSettings")
      .Base<engine::DataAsset>()
      .Field("signingSalt", &ApiClientSettings::signingSalt);
}

engine::Ptr<ApiClientSettings> ApiClientSettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<ApiClientSettings>("ZelkorServices/Core", "ApiClient");
}

}  // namespace vantor
