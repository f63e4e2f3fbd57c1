#pragma once

#include "progress/rewards/Reward.h"
#include "ui/views/AAssetConfig.h"

namespace vantor {

struct ChapterConfigDTO;

// Asks for the page that ends a run: the delivery, the question whether to go on, or the defeat.
struct EndGamePageConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "EndGamePage"; }
  bool IsReusable() const override { return false; }

  bool victory = false;
  bool isFinale = false;  // the last stage of all was won
  bool reviveDisabled = false;
  Reward reward;  // which the player has already
};

// Greets the player in a new chapter.
struct NewChapterPopupConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "NewChapterPopup"; }
  bool IsReusable() const override { return false; }

  const ChapterConfigDTO* chapter = nullptr;
  Reward gift;  // which he gets when he has seen where he is
};

// Thanks a player who has won the last stage of all.
struct FinalePopupConfig : AAssetConfig {
  std::string PrefabAddress() const override { return "FinalePopup"; }
  bool IsReusable() const override { return false; }

  Reward present;  // which the player has already
};

}  // namespace vantor
