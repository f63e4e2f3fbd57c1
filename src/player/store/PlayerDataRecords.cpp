/*
 * Ties the members of each record to the field names that a type builder knows them by. Each
 * Describe is static and touches no record: it only hands over pairs of a name and a member
 * pointer. A name is a string of its own, so renaming a member in C++ leaves it as it was, while
 * editing the string changes what the server has to send or accept.
 */
#include "player/store/PlayerDataRecords.h"

#include "engine/types/Describe.h"

namespace vantor {

void DataItem::Describe(engine::TypeBuilder& type) {
  type.Class<DataItem>().Field("dataKey", &DataItem::dataKey).Field("data", &DataItem::data);
}

void UpsertPlayerDataParams::Describe(engine::TypeBuilder& type) {
  type.Class<UpsertPlayerDataParams>()
      .Field("entityId", &UpsertPlayerDataParams::entityId)
      .Field("items", &UpsertPlayerDataParams::items);
}

void UpsertPlayerDataResponse::Describe(engine::TypeBuilder& type) {
  type.Class<UpsertPlayerDataResponse>()
      .Field("inserted_count", &UpsertPlayerDataResponse::inserted_count)
      .Field("modified_count", &UpsertPlayerDataResponse::modified_count)
      .Field("deleted_count", &UpsertPlayerDataResponse::deleted_count);
}

// The key is spelled data_key here but dataKey in DataItem, so the two records can't stand in for
// each other.
void StoredDataItem::Describe(engine::TypeBuilder& type) {
  type.Class<StoredDataItem>().Field("data_key", &StoredDataItem::data_key).Field("data", &StoredDataItem::data);
}

// Since items is optional, a missing list can be told from an empty one.
void GetPlayerDataResponse::Describe(engine::TypeBuilder& type) {
  type.Class<GetPlayerDataResponse>().Field("items", &GetPlayerDataResponse::items);
}

void DeletePlayerDataResponse::Describe(engine::TypeBuilder& type) {
  type.Class<DeletePlayerDataResponse>().Field("deleted_count", &DeletePlayerDataResponse::deleted_count);
}

void ServerPatch::Describe(engine::TypeBuilder& type) {
  type.Class<ServerPatch>()
      .Field("patchId", &ServerPatch::patchId)
      .Field("timestamp", &ServerPatch::timestamp)
      .Field("titleKey", &ServerPatch::titleKey)
      .Field("titleFallback", &ServerPatch::titleFallback)
      .Field("messageKey", &ServerPatch::messageKey)
      .Field("messageFallback", &ServerPatch::messageFallback)
      .Field("data", &ServerPatch::data);
}

}  // namespace vantor
