/*
 * Declares debug actions as static methods of a data asset without fields, so they need no state
 * of the asset and act on services and global switches when called.
 */
#pragma once

#include "engine/content/DataAsset.h"

namespace vantor {

// What shortcuts can do besides changing entities.
class ShortcutActions : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  static void OpenUpgrades();
  static void OpenDebugLoadoutPage();
  static void RegenerateLevel();
  static void ChangeBiome();
  static void EnableDisableEnemySpawning();

  static void NextChapter();
  static void PreviousChapter();
  static void NextStage();
  static void PreviousStage();

  static void ResetShopCounters();
  static void ResetDaily();
  static void ResetWeekly();
};

}  // namespace vantor
