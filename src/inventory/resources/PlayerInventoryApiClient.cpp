/*
 * Fetches the player's inventory from the server and sends it changes, both at one address and in
 * the player's name. A failed fetch throws to whoever awaits it, while a failed patch becomes
 * false, so that the sender can keep its changes for another try. Address and logging are asked of
 * the settings at each call.
 */
#include "inventory/resources/PlayerInventoryApiClient.h"

#include "backend/clients/ApplicationIdStatic.h"
#include "configuration/remote/JsonText.h"
#include "engine/types/Describe.h"
#include "inventory/resources/PlayerInventorySettings.h"

namespace vantor {

namespace {

struct InventoryAnswer {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<InventoryAnswer>().Field("items", &InventoryAnswer::items);
  }
  // Tells a missing list from an empty one: {"items": []} is a player who owns nothing, {} is no
  // list at all.
  std::optional<std::vector<ResourceItem>> items;
};

}  // namespace

void PatchUserInventoryParams::Describe(engine::TypeBuilder& type) {
  type.Class<PatchUserInventoryParams>()
      .Field("entityId", &PatchUserInventoryParams::entityId)
      .Field("inventory", &PatchUserInventoryParams::inventory)
      .Field("resourcesToDelete", &PatchUserInventoryParams::resourcesToDelete);
}

PlayerInventoryApiClient::PlayerInventoryApiClient(engine::Ptr<PlayerInventorySettings> settings, int timeout)
    : _settings(std::move(settings)) {
  SetTimeout(timeout);
}

std::string PlayerInventoryApiClient::Url() const { return _settings->BaseUrl() + "/players-data/inventory"; }

ZelApiV2Client::Answer<std::vector<ResourceItem>> PlayerInventoryApiClient::GetPlayerInventory() {
  const RequestEntries query{{"entityId", ApplicationIdStatic::EntityId()}};
  auto answer = co_await SendGetRequest<InventoryAnswer>(AuthenticationType::Player, Url(), query, {},
                                                         _settings->DebugApiCalls());
  co_return answer ? std::move(answer->items) : std::nullopt;
}

// The parameters come by value, so they live in the coroutine while it waits.
engine::Task<bool> PlayerInventoryApiClient::PatchPlayerInventory(PatchUserInventoryParams parameters) {
  try {
    // An answer that can't be read still counts as success; with false the optimized controller
    // would keep the same changes as unsent.
    co_await SendJsonPatchRequest<JsonText>(AuthenticationType::Player, Url(), engine::ToJson(parameters), {},
                                            _settings->DebugApiCalls());
    co_return true;
  } catch (const engine::FormatError&) {
    co_return true;  // it was done, whatever the answer says
  } catch (const engine::Error&) {
    co_return false;  // the base has told the log
  }
}

}  // namespace vantor
