#pragma once

#include "backend/clients/ZelApiV2Client.h"
#include "inventory/resources/PlayerInventory.h"

namespace vantor {

class PlayerInventorySettings;

// What has changed: the quantities of today, and what there is no more.
struct PatchUserInventoryParams {
  static void Describe(engine::TypeBuilder& type);

  std::string entityId;
  std::vector<ResourceItem> inventory;
  std::vector<std::string> resourcesToDelete;
};

// The server's copy of the inventory.
class PlayerInventoryApiClient : public ZelApiV2Client {
 public:
  explicit PlayerInventoryApiClient(engine::Ptr<PlayerInventorySettings> settings, int timeout = 2);

  // None when the answer has no list. Failures throw.
  Answer<std::vector<ResourceItem>> GetPlayerInventory();
  engine::Task<bool> PatchPlayerInventory(PatchUserInventoryParams parameters);  // whether it succeeded

 private:
  std::string Url() const;
  engine::Ptr<PlayerInventorySettings> _settings;
};

}  // namespace vantor
