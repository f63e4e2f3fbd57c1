#pragma once

#include "engine/content/DataAsset.h"

namespace vantor {

// Names an upgrade box of the configuration, for pickups.
class UpgradeBoxIdSO : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  const std::string& ConfigId() const { return _configId; }

 private:
  std::string _configId;
};

}  // namespace vantor
