#pragma once

#include "inventory/resources/PlayerInventorySettings.h"

namespace vantor {

// Older versions counted the ads that a player had seen in the player's data.
class InventoryAdsCountPatch : public AInventoryPatcher {
 public:
  static constexpr const char* CACHE_KEY = "ADS_EVENTS_COUNT";
  static void Describe(engine::TypeBuilder& type);
  std::vector<std::string> ApplyPatch(PlayerInventory& inventory, DataCache& dataCache,
                                      DataCacheLocal& dataCacheLocal) const override;
};

}  // namespace vantor
