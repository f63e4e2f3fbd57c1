/*
 * Reads the application's names and version from the engine and keeps the texts in function-local
 * statics, made at the first call and handed out by reference afterwards.
 */
#include "backend/clients/ApplicationIdStatic.h"

#include "core/values/StringExtensions.h"
#include "engine/system/Application.h"

namespace vantor {

const std::string& ApplicationIdStatic::AppSlug() {
  static const std::string slug = LowerCased(std::string(engine::Application::ProductName()));
  return slug;
}
const std::string& ApplicationIdStatic::OrgSlug() {
  static const std::string slug = LowerCased(std::string(engine::Application::CompanyName()));
  return slug;
}
const std::string& ApplicationIdStatic::EntityId() {
  // Calls both slugs, so they needn't be asked first: Acme and Rails give acme.rails.
  static const std::string id = OrgSlug() + "." + AppSlug();
  return id;
}
const std::string& ApplicationIdStatic::Version() {
  static const std::string version(engine::Application::Version());
  return version;
}
int ApplicationIdStatic::BuildNumber() { return engine::Application::BuildNumber(); }
int ApplicationIdStatic::VersionCode() { return engine::Application::VersionCode(); }

}  // namespace vantor
