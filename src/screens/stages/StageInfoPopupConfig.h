#pragma once

#include "ui/views/AAssetConfig.h"

namespace vantor {

// Tells which stage is beginning, over the run, and goes by itself.
struct StageInfoPopupConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "StageInfoPopup"; }
  bool IsReusable() const override { return false; }
};

}  // namespace vantor
