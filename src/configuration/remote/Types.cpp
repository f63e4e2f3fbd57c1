#include "configuration/remote/Types.h"

#include "configuration/remote/RemoteSettingsConfig.h"
#include "configuration/remote/RemoteSettingsService.h"
#include "engine/content/ContentChecks.h"
#include "engine/types/Json.h"

namespace vantor {

namespace {

void CheckShippedDocument(const RemoteSettingsConfig& config, const engine::ContentChecks::Tell& tell) {
  try {
    const engine::JsonDocument document(config.DefaultBaselineData());
    if (!document.Root().IsObject()) tell("defaultBaselineData holds no object.");
  } catch (const engine::FormatError& error) {
    tell("defaultBaselineData can't be read: " + error.Message());
  }
}

}  // namespace

void RegisterConfigurationRemoteTypes() {
  engine::TypeRegistry::Current().Add<RemoteSettingsConfig, RemoteSettingsService>();
  engine::ContentChecks::Current().Add(&CheckShippedDocument);
}

}  // namespace vantor
