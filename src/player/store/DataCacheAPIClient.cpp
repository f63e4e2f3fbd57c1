#include "player/store/DataCacheAPIClient.h"

#include "backend/clients/ApplicationIdStatic.h"
#include "core/values/StringExtensions.h"
#include "engine/types/Records.h"
#include "framework/storage/DataCacheLocal.h"
#include "player/store/DataCacheOnlineConfig.h"

namespace vantor {

DataCacheAPIClient::DataCacheAPIClient(engine::Ref<DataCacheLocal> dataCacheLocal,
                                       engine::Ptr<DataCacheOnlineConfig> settings, int timeoutToUse)
    : _dataCacheLocal(std::move(dataCacheLocal)), _settings(std::move(settings)) {
  SetTimeout(timeoutToUse);
}

std::string DataCacheAPIClient::Url(std::string_view route) const { return _settings->BaseUrl() + std::string(route); }

ZelApiV2Client::Answer<GetPlayerDataResponse> DataCacheAPIClient::GetPlayerData(const std::vector<std::string>& keys) {
  const bool ignoreInventory = _settings->IgnoreInventory() && _dataCacheLocal->HasDataKey("PlayerInventory.Inventory");
  RequestEntries query{{"stringifyDataContent", "true"},
                       {"ignoreInventory", ignoreInventory ? "True" : "False"},
                       {"entityId", ApplicationIdStatic::EntityId()}};
  if (!keys.empty()) query.Add("keys", Joined(keys, ","));
  return SendGetRequest<GetPlayerDataResponse>(AuthenticationType::Player, Url("/players-data"), std::move(query));
}

ZelApiV2Client::Answer<UpsertPlayerDataResponse> DataCacheAPIClient::UpsertPlayerData(
    const UpsertPlayerDataParams& parameters) {
  return SendJsonPostRequest<UpsertPlayerDataResponse>(AuthenticationType::Player, Url("/players-data/bulk"),
                                                       engine::ToJson(parameters));
}

ZelApiV2Client::Answer<DeletePlayerDataResponse> DataCacheAPIClient::DeletePlayerData() {
  return SendDeleteRequest<DeletePlayerDataResponse>(AuthenticationType::Player, Url("/players-data/bulk"),
                                                     {{{"entityId", ApplicationIdStatic::EntityId()}}});
}

}  // namespace vantor
