/*
 * Looks up settings assets for the template in the header and logs a message for those it doesn't
 * get.
 */
#include "core/services/ConfigGetter.h"

#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/content/Content.h"

namespace vantor {

engine::Ptr<engine::DataAsset> ConfigGetter::Find(std::string_view folderPath, std::string_view fileName) {
  engine::Content& content = engine::Content::Current();
  // Without a folder the asset is looked up by its name alone.
  return folderPath.empty() ? content.LoadAsset(fileName) : content.Load<engine::DataAsset>(folderPath, fileName);
}

void ConfigGetter::TellMissing(std::string_view folderPath, std::string_view fileName) {
  engine::LogError(engine::Format("Config not found at {0}/{1}. Please create one.", folderPath, fileName));
}

}  // namespace vantor
