/*
 * Picks the base address of a server: one stored in the local cache, or else ProdUrl. Loading
 * starts a task that waits for the cache and copies its addresses into _moduleUrls; BaseUrl then
 * lets the derived class choose its own among them through OverridableUrl. Until the first such
 * task is done, _moduleUrls holds empty addresses.
 */
#include "backend/clients/OverridableRemoteSettingsAsset.h"

#include "core/async/TasksExtensions.h"
#include "core/services/GetService.h"
#include "core/services/ServicesManager.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/types/Describe.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

void ModuleUrls::Describe(engine::TypeBuilder& type) {
  type.Class<ModuleUrls>()
      .Field("player_inventory", &ModuleUrls::player_inventory)
      .Field("zel_login", &ModuleUrls::zel_login)
      .Field("data_cache", &ModuleUrls::data_cache);
}

void OverridableRemoteSettingsAsset::Describe(engine::TypeBuilder& type) {
  type.Class<OverridableRemoteSettingsAsset>("Zelkor.RemoteSettingsNS.OverridableRemoteSettingsAsset")
      .Base<engine::DataAsset>()
      .Field("ProdUrl", &OverridableRemoteSettingsAsset::ProdUrl)
      .Field("DevUrl", &OverridableRemoteSettingsAsset::DevUrl);
}

std::string OverridableRemoteSettingsAsset::BaseUrl() const {
  const std::string& other = OverridableUrl(_moduleUrls);
  std::string url = !other.empty() ? other : ProdUrl;
  // Callers add their own "/", so "host//" becomes "host". With nothing but slashes, npos + 1 is 0
  // and the whole text goes.
  url.erase(url.find_last_not_of('/') + 1);
  return url;
}

void OverridableRemoteSettingsAsset::OnLoad() {
  ServicesManagerEvents::OnServicesReset().Add(this, &OverridableRemoteSettingsAsset::OnLoad);  // for the next start
  LoadModuleUrls().Forget();
}

engine::Task<> OverridableRemoteSettingsAsset::LoadModuleUrls() {
  co_await WaitUntil([] { return ServicesManager::Instance().IsServiceRegistered<DataCacheLocal>(); });
  co_await ServicesManager::Instance().WaitForService<DataCacheLocal>();
  const auto store = TryGetService<DataCacheLocal>();
  const auto urls = store ? store->GetObject<ModuleUrls>(ModuleUrls::kStoredKey) : nullptr;
  // Nothing stored also overwrites, so addresses from an earlier start don't linger.
  _moduleUrls = urls ? *urls : ModuleUrls();
}

}  // namespace vantor
