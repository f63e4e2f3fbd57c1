#pragma once

#include "backend/clients/ZelApiV2Client.h"
#include "player/store/PlayerDataRecords.h"

namespace vantor {

class DataCacheLocal;
class DataCacheOnlineConfig;

// The server's copy of the player's data. Failures throw.
class DataCacheAPIClient : public ZelApiV2Client {
 public:
  DataCacheAPIClient(engine::Ref<DataCacheLocal> dataCacheLocal, engine::Ptr<DataCacheOnlineConfig> settings,
                     int timeoutToUse);

  Answer<GetPlayerDataResponse> GetPlayerData(const std::vector<std::string>& keys = {});  // all without keys
  Answer<UpsertPlayerDataResponse> UpsertPlayerData(const UpsertPlayerDataParams& parameters);
  Answer<DeletePlayerDataResponse> DeletePlayerData();  // everything

 private:
  std::string Url(std::string_view route) const;

  engine::Ref<DataCacheLocal> _dataCacheLocal;
  engine::Ptr<DataCacheOnlineConfig> _settings;
};

}  // namespace vantor
