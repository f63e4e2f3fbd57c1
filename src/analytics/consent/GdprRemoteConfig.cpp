/*
 * Supplies the consent settings from the remote settings document and keeps them with the current
 * App. GetConfig reads the document at the first call and gives back the kept copy after that.
 * SetConfig fills the same place, so when it is called before the first GetConfig, the document
 * isn't read for this at all.
 */
#include "analytics/consent/GdprRemoteConfig.h"

#include "configuration/remote/IRemoteSettings.h"
#include "engine/base/App.h"
#include "engine/base/Format.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

struct RemoteSettingsData {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<RemoteSettingsData>().Field("gdpr", &RemoteSettingsData::gdpr);
  }
  GdprRemoteConfig gdpr;
};

// Empty means not read yet, which a config full of default values couldn't tell.
struct CachedConfig {
  std::optional<GdprRemoteConfig> config;
};

}  // namespace

void GdprRemoteConfig::Describe(engine::TypeBuilder& type) {
  type.Class<GdprRemoteConfig>()
      .Field("userCentricsNoticeId", &GdprRemoteConfig::userCentricsNoticeId)
      .Field("useZelkorCmp", &GdprRemoteConfig::useZelkorCmp)
      .Field("firstLayerImageUrl", &GdprRemoteConfig::firstLayerImageUrl)
      .Field("firstLayerImageHeightScale", &GdprRemoteConfig::firstLayerImageHeightScale)
      .Field("consentTestFlow", &GdprRemoteConfig::consentTestFlow);
}

std::string GdprRemoteConfig::ToString() const {
  return engine::Format(
      "userCentricsNoticeId: {0}, useZelkorCmp: {1}, firstLayerImageUrl: {2}, firstLayerImageHeightScale: {3}",
      userCentricsNoticeId, useZelkorCmp, firstLayerImageUrl, firstLayerImageHeightScale);
}

const GdprRemoteConfig& RemoteSettingsHandler::GetConfig() {
  auto& cached = engine::App::Current().Static<CachedConfig>().config;
  if (!cached) cached = IRemoteSettings::Get<RemoteSettingsData>().gdpr;
  return *cached;
}

void RemoteSettingsHandler::SetConfig(GdprRemoteConfig config) {
  // GetConfig gives out a reference to this same object, so whoever holds one sees the new values.
  engine::App::Current().Static<CachedConfig>().config = std::move(config);
}

}  // namespace vantor
