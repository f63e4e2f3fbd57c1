#pragma once

#include "ui/views/AAssetConfig.h"

namespace vantor {

// What stands over a run: the way ahead, abilities, health, the pause button.
struct GameplayHudConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "GameplayHud"; }
  bool IsReusable() const override { return false; }
};

}  // namespace vantor
