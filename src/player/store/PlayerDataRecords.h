#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What the server of the players' data sends and receives. The names of the fields are its own.
namespace engine {
class TypeBuilder;
}

namespace vantor {

struct DataItem {
  static void Describe(engine::TypeBuilder& type);
  std::string dataKey, data;  // without data the server forgets the key
};

struct UpsertPlayerDataParams {
  static void Describe(engine::TypeBuilder& type);
  std::string entityId;  // of the application
  std::vector<DataItem> items;
};

struct UpsertPlayerDataResponse {
  static void Describe(engine::TypeBuilder& type);
  int inserted_count = 0, modified_count = 0, deleted_count = 0;
};

struct StoredDataItem {
  static void Describe(engine::TypeBuilder& type);
  std::string data_key, data;
};

// Also the form of snapshots.
struct GetPlayerDataResponse {
  static void Describe(engine::TypeBuilder& type);
  std::optional<std::vector<StoredDataItem>> items;
};

struct DeletePlayerDataResponse {
  static void Describe(engine::TypeBuilder& type);
  int deleted_count = 0;
};

// Values that the server changes for one player, once, and what the game may tell him about it.
struct ServerPatch {
  static void Describe(engine::TypeBuilder& type);
  std::string patchId;
  int64_t timestamp = 0;  // earlier ones are applied first
  std::string titleKey, titleFallback, messageKey, messageFallback;
  std::vector<DataItem> data;
};

}  // namespace vantor
