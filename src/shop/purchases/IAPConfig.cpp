/*
 * Holds the products on sale and the settings for reporting them, read from an asset and then
 * overridden by the remote settings. The document is first read into transfer types whose defaults
 * mark what was left out, and InitializeFromRemoteSettings copies over what passes its checks.
 * Products are looked up by their id in the game, while BundleId gives the name that the store of
 * the running platform uses.
 */
#include "shop/purchases/IAPConfig.h"

#include <algorithm>

#include "configuration/remote/IRemoteSettings.h"
#include "core/services/ConfigGetter.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

// The section of the settings document. What it leaves out keeps the asset's value, but for the flag.
struct IapManagerConfigDTO {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<IapManagerConfigDTO>("Zelkor.IAP.RemoteSettings.IapManagerConfigDTO")
        .Field("s2sAdjustRevenue", &IapManagerConfigDTO::s2sAdjustRevenue)
        .Field("retryFetchProductsInterval", &IapManagerConfigDTO::retryFetchProductsInterval)
        .Field("revenueMultiplierAdjustFirebase", &IapManagerConfigDTO::revenueMultiplierAdjustFirebase)
        .Field("products", &IapManagerConfigDTO::products);
  }
  bool s2sAdjustRevenue = false;
  // Below zero means left out. Zero is a valid interval and gets through, so it can't be the mark.
  int retryFetchProductsInterval = -1;
  // Here zero is the mark, since InitializeFromRemoteSettings takes only a multiplier above it.
  float revenueMultiplierAdjustFirebase = 0;
  std::vector<IAPProduct> products;
};

struct IapManagerRemoteSettingsDTO {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<IapManagerRemoteSettingsDTO>("Zelkor.IAP.RemoteSettings.IapManagerRemoteSettingsDTO")
        .Field("iap_manager", &IapManagerRemoteSettingsDTO::iap_manager);
  }
  // Stays empty when the document has no such section, and then the whole config is left as it
  // was.
  std::optional<IapManagerConfigDTO> iap_manager;
};

}  // namespace

// --- IAPProduct ---

void IAPProduct::Describe(engine::TypeBuilder& type) {
  type.Class<IAPProduct>("Zelkor.IAP.IAPProduct")
      .Field("_id", &IAPProduct::_id)
      .Field("_type", &IAPProduct::_type)
      .Field("_androidBundleId", &IAPProduct::_androidBundleId)
      .Field("_iosBundleId", &IAPProduct::_iosBundleId);
}

// The bundle ids are copied from the member _id, as the parameter has been moved from by then.
// This needs _id to be declared before them.
IAPProduct::IAPProduct(std::string id, ProductType type)
    : _id(std::move(id)), _type(type), _androidBundleId(_id), _iosBundleId(_id) {}

const std::string& IAPProduct::BundleId() const {
  // Static, because a reference to it is returned and must outlive the call.
  static const std::string none;
  const std::string& platform = engine::Device::Current().platform;
  return platform == "iOS" ? _iosBundleId : platform == "Android" ? _androidBundleId : none;
}

// --- IAPConfig ---

void IAPEditorTester::Describe(engine::TypeBuilder& type) {
  type.Class<IAPEditorTester>("Zelkor.IAP.IAPEditorTester")
      .Field("fakeStoreUIMode", &IAPEditorTester::fakeStoreUIMode)
      .Field("purchaseDelayedTime", &IAPEditorTester::purchaseDelayedTime);
}

void IAPConfig::Describe(engine::TypeBuilder& type) {
  type.Class<IAPConfig>("Zelkor.IAP.IAPConfig")
      .Base<DataAsset>()
      .Field("products", &IAPConfig::products)
      .Field("retryFetchProductsInterval", &IAPConfig::retryFetchProductsInterval)
      .Field("s2sAdjustRevenue", &IAPConfig::s2sAdjustRevenue)
      .Field("revenueMultiplierAdjustFirebase", &IAPConfig::revenueMultiplierAdjustFirebase)
      .Field("editorTester", &IAPConfig::editorTester);
}

engine::Ptr<IAPConfig> IAPConfig::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<IAPConfig>("ZelkorServices/IAP", "IAP");
}

// Points into the list itself, so a pointer kept across InitializeFromRemoteSettings may dangle
// once the list is replaced. Null for an unknown id.
const IAPProduct* IAPConfig::GetProductById(std::string_view productId) const {
  const auto found = std::ranges::find(products, productId, &IAPProduct::ProductId);
  return found != products.end() ? &*found : nullptr;
}

void IAPConfig::InitializeFromRemoteSettings(const IRemoteSettings* remoteSettings) {
  if (remoteSettings == nullptr) return;
  auto remote = remoteSettings->GetConfig<IapManagerRemoteSettingsDTO>().iap_manager;
  if (!remote) return;
  s2sAdjustRevenue = remote->s2sAdjustRevenue;
  if (remote->retryFetchProductsInterval >= 0) retryFetchProductsInterval = remote->retryFetchProductsInterval;
  // The remote list replaces the whole list and isn't merged: with A and B in the asset and only C
  // in the document, C alone is sold.
  if (!remote->products.empty()) products = std::move(remote->products);
  if (remote->revenueMultiplierAdjustFirebase > 0) {
    revenueMultiplierAdjustFirebase = remote->revenueMultiplierAdjustFirebase;
  }
}

}  // namespace vantor
