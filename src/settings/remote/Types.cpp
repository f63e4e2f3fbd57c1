/*
 * Registers the remote settings types and a content check for the baseline document that
 * RemoteSettingsConfig carries.
 */
#include "settings/remote/Types.h"

#include "engine/content/ContentChecks.h"
#include "engine/types/Json.h"
#include "settings/remote/RemoteSettingsConfig.h"
#include "settings/remote/RemoteSettingsService.h"

namespace vantor {

namespace {

void CheckShippedDocument(const RemoteSettingsConfig& config, const engine::ContentChecks::Tell& tell) {
  // Text that can't be parsed becomes a message and no exception leaves the check. Text that
  // parses must still have an object at its root, so [] is told too.
  try {
    const engine::JsonDocument document(config.DefaultBaselineData());
    if (!document.Root().IsObject()) tell("defaultBaselineData holds no object.");
  } catch (const engine::FormatError& error) {
    tell("defaultBaselineData can't be read: " + error.Message());
  }
}

}  // namespace

void RegisterSettingsRemoteTypes() {
  engine::TypeRegistry::Current().Add<RemoteSettingsConfig, RemoteSettingsService>();
  engine::ContentChecks::Current().Add(&CheckShippedDocument);
}

}  // namespace vantor
