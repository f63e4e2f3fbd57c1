#pragma once

#include "engine/content/AssetReference.h"
#include "engine/content/DataAsset.h"

namespace vantor {

struct PoolConfig {
  static void Describe(engine::TypeBuilder& type);

  std::string name;  // for people
  engine::AssetReference prefab;
  int size = 10;      // objects that are made beforehand, where preWarm is on
  int maxSize = 100;  // unused objects that are kept
  bool preLoadAddressable = false;
  bool preWarm = false;
};

// The templates whose objects come from pools. They are told apart by the text of their reference, so all references to
// one of them have to be written alike.
class PoolServiceConfig : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the content has none.
  static const engine::Ref<PoolServiceConfig>& Instance();

  bool DoesPoolExist(std::string_view assetGuid) const { return Find(assetGuid) != nullptr; }
  // None, after a word to the log, for a template that isn't listed.
  const PoolConfig* GetPoolConfig(std::string_view assetGuid) const;

  std::vector<PoolConfig> PoolConfigs;

 private:
  const PoolConfig* Find(std::string_view assetGuid) const;
};

}  // namespace vantor
