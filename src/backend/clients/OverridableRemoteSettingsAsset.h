#pragma once

#include "engine/base/Task.h"
#include "engine/content/DataAsset.h"

namespace vantor {

// Addresses that the servers told, in place of those that came with the game. An empty one changes nothing.
struct ModuleUrls {
  static constexpr const char* kStoredKey = "remote_urls";
  static void Describe(engine::TypeBuilder& type);

  std::string player_inventory, zel_login, data_cache;
};

// Base of the settings of those who talk to a server whose address can change after a release. Addresses that are
// stored now hold from the moment when the services start again.
class OverridableRemoteSettingsAsset : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::string BaseUrl() const;
  void OnLoad() override;

  std::string ProdUrl, DevUrl;

 protected:
  virtual const std::string& OverridableUrl(const ModuleUrls& urls) const = 0;

 private:
  engine::Task<> LoadModuleUrls();
  ModuleUrls _moduleUrls;
};

}  // namespace vantor
