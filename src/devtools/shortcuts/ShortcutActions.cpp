/*
 * Carries out debug actions on the run and on the player's progress by passing them to the
 * services in charge. Actions on the run open popups, ask for a new level, change the biome or
 * switch enemy spawning. Moves between chapters and stages go through two helpers, which call the
 * given method of the stages service and then bring the station page up to date. Nothing is stored
 * here: each action looks up what it needs when it is called.
 */
#include "devtools/shortcuts/ShortcutActions.h"

#include "core/services/GetService.h"
#include "core/values/EnumUtils.h"
#include "devtools/shortcuts/DebugLoadoutPopup.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"
#include "entities/simulation/SimulationService.h"
#include "framework/events/EventDispatcherService.h"
#include "inventory/schedules/ScheduledResetService.h"
#include "loadout/upgrades/UpgradePopupConfig.h"
#include "loadout/upgrades/UpgradeService.h"
#include "meta/station/MainPages.h"
#include "progress/chapters/StagesService.h"
#include "progress/daily/MissionsService.h"
#include "ui/context/GameContextService.h"
#include "ui/views/UIService.h"
#include "world/biomes/BiomeDebugConfigSO.h"
#include "world/biomes/BiomeService.h"
#include "world/level/LevelEvents.h"
#include "world/spawning/EntitySpawner.h"

namespace vantor {

namespace {

// Used twice in OpenUpgrades, for the check and for the popup, which must speak of the same box.
constexpr const char* kUpgradeBox = "default";

// The station tells where the next run goes.
void UpdateStation() {
  // Outside the station there is no page to correct, so a move made during a run stops here.
  if (GetService<GameContextService>()->GetContext() != EGameContext::META) return;
  // The page change runs on by itself; the caller doesn't wait for its end.
  MainPageHelper::SetSuitablePageAsync(GetService<UIService>(), GetService<StagesService>()).Forget();
}

// Chapters beyond the first and the last one would be told to the whole game.
void MoveChapter(int steps, void (StagesService::*move)()) {
  // The target is checked before the move. With 5 chapters the indices are 0 to 4: from 4 a step
  // of 1 gives 5, from 0 a step of -1 gives -1, and both end in the warning with nothing changed.
  // The steps must agree with the direction of the method passed along, as only the method does
  // the moving.
  const auto stages = GetService<StagesService>();
  const int chapter = stages->GetCurrentChapterIndex(EStageVisibility::Actual) + steps;
  if (chapter < 0 || chapter >= stages->ChaptersCount()) return engine::LogWarning("There is no such chapter");
  ((*stages).*move)();
  UpdateStation();
}
// Has no range check of its own, unlike MoveChapter; the stages service gets each request as it
// is.
void MoveStage(void (StagesService::*move)()) {
  ((*GetService<StagesService>()).*move)();
  UpdateStation();
}

}  // namespace

void ShortcutActions::Describe(engine::TypeBuilder& type) {
  type.Class<ShortcutActions>("Game.Gameplay.Shortcuts.ShortcutActions")
      .Base<DataAsset>()
      .Operation("OpenUpgrades", &ShortcutActions::OpenUpgrades)
      .Operation("OpenDebugLoadoutPage", &ShortcutActions::OpenDebugLoadoutPage)
      .Operation("RegenerateLevel", &ShortcutActions::RegenerateLevel)
      .Operation("ChangeBiome", &ShortcutActions::ChangeBiome)
      .Operation("EnableDisableEnemySpawning", &ShortcutActions::EnableDisableEnemySpawning)
      .Operation("NextChapter", &ShortcutActions::NextChapter)
      .Operation("PreviousChapter", &ShortcutActions::PreviousChapter)
      .Operation("NextStage", &ShortcutActions::NextStage)
      .Operation("PreviousStage", &ShortcutActions::PreviousStage)
      .Operation("ResetShopCounters", &ShortcutActions::ResetShopCounters)
      .Operation("ResetDaily", &ShortcutActions::ResetDaily)
      .Operation("ResetWeekly", &ShortcutActions::ResetWeekly);
}

// --- the run ---

void ShortcutActions::OpenUpgrades() {
  // A local hold: the simulation is paused while the picker is made and looked at, on the early
  // returns too, and the hold ends with the function.
  const TokenHold pause(GetService<SimulationService>()->Pause());
  // This picker only answers whether the box has something to offer. The popup gets the box id,
  // not the picker.
  const auto picker = GetService<UpgradeService>()->GetUpgradePickerFromBoxId(
      engine::New<UpdgradePickerTimesShownCounter>(), kUpgradeBox);
  if (!picker) return;
  if (picker->IsEmpty()) return engine::LogWarning("No upgrades available");
  GetService<UIService>()->EnqueuePopup(UpgradePopupConfig::FromUpgradeBoxId(kUpgradeBox));
}

void ShortcutActions::OpenDebugLoadoutPage() {
  GetService<UIService>()->EnqueuePopup(engine::New<DebugLoadoutPopup::Config>());
}

void ShortcutActions::RegenerateLevel() { GetService<EventDispatcherService>()->Raise(LevelReloadingRequested()); }

void ShortcutActions::ChangeBiome() {
  const EBiome current = BiomeService::GetCurrentBiomeEditorSafe(CachedService<BiomeService>());
  // Without a debug config there is nowhere to put the choice, and the biome stays.
  if (const auto& config = BiomeDebugConfigSO::Instance()) {
    // Takes the number after the current biome, so repeated calls step through the values of the
    // enum.
    config->SetCustomBiome(LoopElement<EBiome>(static_cast<int>(current) + 1));
  }
}

void ShortcutActions::EnableDisableEnemySpawning() {
  EntitySpawner::SetDebugSpawnersDisabled(!EntitySpawner::DebugSpawnersDisabled());
}

// --- the player's progress ---

void ShortcutActions::NextChapter() { MoveChapter(1, &StagesService::DebugSetNextChapter); }
void ShortcutActions::PreviousChapter() { MoveChapter(-1, &StagesService::DebugSetPreviousChapter); }
void ShortcutActions::NextStage() { MoveStage(&StagesService::SetNextStage); }
void ShortcutActions::PreviousStage() { MoveStage(&StagesService::SetPreviousStage); }

void ShortcutActions::ResetShopCounters() { GetService<ScheduledResetService>()->PerformScheduledReset(); }
void ShortcutActions::ResetDaily() { GetService<MissionsService>()->DebugResetDaily(); }
void ShortcutActions::ResetWeekly() { GetService<MissionsService>()->DebugResetWeekly(); }

}  // namespace vantor
