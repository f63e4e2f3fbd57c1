#pragma once

#include <span>
#include <string>
#include <vector>

#include "loadout/upgrades/UpgradeBoxIdSO.h"
#include "ui/views/AAssetConfig.h"

namespace vantor {

// Asks for the popup of a level-up: the player takes one thing from each box of the configuration. The simulation
// stands still while it's open.
//
//   co_await ui->EnqueuePopupAsync(UpgradePopupConfig::FromUpgradeBoxId("perk"));
struct UpgradePopupConfig : AAssetConfig {
  explicit UpgradePopupConfig(std::vector<std::string> boxIds) : boxIds(std::move(boxIds)) {}
  static engine::Ptr<UpgradePopupConfig> FromUpgradeBoxId(std::string boxId) {
    return engine::New<UpgradePopupConfig>(std::vector{std::move(boxId)});
  }
  // Without the missing ones.
  static engine::Ptr<UpgradePopupConfig> FromUpgradeBoxes(std::span<const engine::Ptr<UpgradeBoxIdSO>> boxes) {
    std::vector<std::string> ids;
    for (const auto& box : boxes) {
      if (box) ids.push_back(box->ConfigId());
    }
    return engine::New<UpgradePopupConfig>(std::move(ids));
  }

  std::string PrefabAddress() const override { return "UpgradePopup"; }
  bool IsReusable() const override { return false; }

  const std::vector<std::string> boxIds;
};

}  // namespace vantor
