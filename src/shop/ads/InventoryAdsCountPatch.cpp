/*
 * Carries the ad counts kept under CACHE_KEY over into inventory resources and returns the ids of
 * those it changed.
 */
#include "shop/ads/InventoryAdsCountPatch.h"

#include "engine/types/Describe.h"
#include "player/store/DataCache.h"
#include "shop/ads/AdsModuleDto.h"

namespace vantor {

void InventoryAdsCountPatch::Describe(engine::TypeBuilder& type) {
  type.Class<InventoryAdsCountPatch>("Zelkor.Ads.Patches.InventoryAdsCountPatch").Base<AInventoryPatcher>();
}

std::vector<std::string> InventoryAdsCountPatch::ApplyPatch(PlayerInventory& inventory, DataCache& dataCache,
                                                            DataCacheLocal&) const {
  std::vector<std::string> changed;
  const auto counts = dataCache.GetDictionary<AD_TYPE, int>(CACHE_KEY);
  if (!counts) return changed;
  for (const AD_TYPE adType : {AD_TYPE::INTERSTITIAL, AD_TYPE::REWARDED, AD_TYPE::BANNER}) {
    const std::string resourceId = DisplayCountId(adType);
    const auto count = counts->find(adType);
    // A resource that already has a quantity is left alone, which keeps a later run from adding
    // the cached count on top. A cached 5 with quantity 0 adds 5, with quantity 3 it adds nothing.
    if (inventory.GetQuantity(resourceId) > 0 || count == counts->end() || count->second < 1) continue;
    inventory.Add(resourceId, count->second);
    changed.push_back(resourceId);
  }
  return changed;
}

}  // namespace vantor
