#include "backend/clients/ApplicationIdStatic.h"

#include <algorithm>

#include "engine/system/Application.h"

namespace vantor {

namespace {

std::string Slug(std::string_view name) {
  std::string slug(name);
  std::ranges::transform(slug, slug.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
  return slug;
}

}  // namespace

const std::string& ApplicationIdStatic::AppSlug() {
  static const std::string slug = Slug(engine::Application::ProductName());
  return slug;
}
const std::string& ApplicationIdStatic::OrgSlug() {
  static const std::string slug = Slug(engine::Application::CompanyName());
  return slug;
}
const std::string& ApplicationIdStatic::EntityId() {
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
