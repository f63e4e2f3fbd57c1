/*
 * Registers the types of remote configuration, the loader for settings files and their check. The
 * check first compares a document with the types of all readers, then fills a record for each
 * plain reader and runs the content checks on it.
 */
#include <fstream>

#include "configuration/remote/IRemoteSettings.h"
#include "configuration/remote/RemoteSettingsConfig.h"
#include "configuration/remote/RemoteSettingsService.h"
#include "engine/content/Content.h"
#include "engine/content/ContentChecks.h"
#include "engine/types/Json.h"
#include "engine/types/ValueTypes.h"

namespace vantor {

namespace {

void CheckDocument(const SettingsDocument& document, const engine::ContentChecks::Tell& tell) {
  const engine::JsonValue root = document.Json()->Root();
  const std::vector<const engine::TypeInfo*> readers = IRemoteSettings::Readers();
  // The readers share the root object, so each member needs only one of them to know it. The empty
  // path makes the reported paths begin with the member's own name.
  CheckMembers(root, readers, "",
               [&](const std::string& path, const std::string& message) { tell(path + ": " + message); });
  for (const engine::TypeInfo* reader : readers) {
    if (reader->CanCreate()) continue;  // an asset has its checks already
    // A fresh record for each reader, so that members missing from the document are checked with
    // their defaults.
    const std::shared_ptr<void> record = reader->CreateRecord();
    engine::ReadContext context;
    engine::ReadFields(*reader, record.get(), root, context);
    engine::ContentChecks::Current().Run(*reader, record.get(), "", tell);
  }
}

}  // namespace

void RegisterConfigurationRemoteTypes() {
  engine::TypeRegistry::Current().Add<RemoteSettingsConfig, RemoteSettingsService, SettingsDocument>();
  engine::Content::Current().AddKind(".settings.json", [](const std::filesystem::path& file) {
    // Binary mode hands the bytes to the parser without any translation of line ends.
    std::ifstream text(file, std::ios::binary);
    return SettingsDocument::Parse({std::istreambuf_iterator<char>(text), {}});
  });
  engine::ContentChecks::Current().Add(&CheckDocument);
}

}  // namespace vantor
