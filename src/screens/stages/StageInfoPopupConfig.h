#pragma once

#include "ui/views/AAssetConfig.h"

namespace vantor {

// Tells over the run which stage is beginning, and goes by itself.
struct StageInfoPopupConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "StageInfoPopup"; }
  bool IsReusable() const override { return false; }

  std::string news;  // what happens now, in place of the stage's beginning
};

}  // namespace vantor
