/*
 * Describes the remote settings asset, loads it, and derives from it the addresses of this
 * application's files and the settings document shipped with the game.
 */
#include "configuration/remote/RemoteSettingsConfig.h"

#include "backend/clients/ApplicationIdStatic.h"
#include "core/services/ConfigGetter.h"
#include "engine/types/Describe.h"

namespace vantor {

void RemoteSettingsConfig::Describe(engine::TypeBuilder& type) {
  type.Class<RemoteSettingsConfig>("Zelkor.RemoteSettingsNS.RemoteSettingsConfig")
      .Base<engine::DataAsset>()
      .Field("baseUrl", &RemoteSettingsConfig::baseUrl)
      .Field("segmentationFileNameDev", &RemoteSettingsConfig::segmentationFileNameDev)
      .Field("segmentationFileNameProd", &RemoteSettingsConfig::segmentationFileNameProd)
      .Field("webRequestTimeoutSeconds", &RemoteSettingsConfig::webRequestTimeoutSeconds)
      .Field("fallbackPlatform", &RemoteSettingsConfig::fallbackPlatform)
      .Field("defaultBaselineData", &RemoteSettingsConfig::defaultBaselineData)
      .Field("defaultBaselineName", &RemoteSettingsConfig::defaultBaselineName)
      .Field("defaultBaselineId", &RemoteSettingsConfig::defaultBaselineId)
      .Field("defaultBaselineEtag", &RemoteSettingsConfig::defaultBaselineEtag);
}

engine::Ptr<RemoteSettingsConfig> RemoteSettingsConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<RemoteSettingsConfig>("ZelkorServices/LiveOps", "RemoteSettings");
}

std::shared_ptr<const engine::JsonDocument> RemoteSettingsConfig::DefaultBaselineData() const {
  // Without a shipped document an empty object is parsed in its place, so callers can read it like
  // any other.
  return (defaultBaselineData ? defaultBaselineData : SettingsDocument::Parse("{}"))->Json();
}

std::string RemoteSettingsConfig::AppUrl(std::string_view fileName) const {
  const std::string& entityId = ApplicationIdStatic::EntityId();
  // Cuts all slashes off the end, so that the joined address has just one: "a/b//" becomes "a/b".
  // For an empty text or one of slashes only, find_last_not_of gives npos, which plus 1 is 0, and
  // the root is empty.
  const std::string root = baseUrl.substr(0, baseUrl.find_last_not_of('/') + 1);
  return root.empty() || entityId.empty() ? "" : root + "/" + entityId + "/" + std::string(fileName);
}

}  // namespace vantor
