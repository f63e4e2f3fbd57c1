/*
 * Keeps two places in the chapters, the actual and the shown one, as quantities in the inventory,
 * and resolves them against the configuration. AsyncInit groups the stages by chapter once and
 * keeps pointers into the configuration, so its vectors have to stay where they are. Reading
 * clamps what is stored. Moves of the actual place go through SetPlace, and a step past the last
 * stage of a chapter goes on to SetNextChapter. MarkActualStageAsShown lets the shown place catch
 * up and claims the rewards in between.
 */
#include "progress/chapters/StagesService.h"

#include <algorithm>

#include "configuration/game/GameConfigDTO.h"
#include "configuration/game/GameConfigService.h"
#include "core/log/ZelLog.h"
#include "core/values/ListExtension.h"
#include "engine/types/Describe.h"
#include "framework/events/EventDispatcherService.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "progress/rewards/RewardService.h"

namespace vantor {

void StagesService::Describe(engine::TypeBuilder& type) {
  type.Class<StagesService>("Game.Meta.Stages.StagesService").Base<IService>().Base<IServiceWithDependencies>();
}

// The same four services that AsyncInit binds; one that is added there belongs here too.
std::vector<const engine::TypeInfo*> StagesService::GetDependencyClasses() const {
  return ServiceTypes<GameConfigService, PlayerInventoryService, EventDispatcherService, RewardService>();
}

engine::Task<ServiceInitializationResponse> StagesService::AsyncInit() {
  BindService(_gameConfigService);
  BindService(_playerInventoryService);
  BindService(_eventDispatcherService);
  BindService(_rewardService);
  // Without this a second initialization would append the chapters again.
  _chapters.clear();
  // One entry for each configured chapter, in the same order: GetChapterIndex returns an offset in
  // the configuration, which is then used as an index into _chapters.
  for (const ChapterConfigDTO& chapter : Design().chapters) _chapters.push_back({&chapter, {}});
  for (const StageConfigDTO& stage : Design().stages) {
    const int chapter = GetChapterIndex(stage.chapterId);
    if (chapter < 0) {
      ZelLog::Error("The stage " + stage.stageId + " is in the unknown chapter " + stage.chapterId);
      // The stage is left out and the start goes on, unless this leaves a chapter empty.
      continue;
    }
    _chapters[static_cast<size_t>(chapter)].stages.push_back(&stage);
  }
  // The getters clamp to 0 and count - 1. With a count of 0 the upper bound would lie below the
  // lower one, which std::clamp doesn't allow.
  const bool isEmpty = _chapters.empty() ||
                       std::ranges::any_of(_chapters, &std::vector<const StageConfigDTO*>::empty, &ChapterInfo::stages);
  if (isEmpty) co_return {ServiceStatus::FAILURE, "There is a chapter without stages, or no chapter"};
  co_return ServiceInitializationResponse::Success;
}

const Level_designConfigDTO& StagesService::Design() const { return _gameConfigService->GameConfig().level_design; }

const char* StagesService::GetStageKey(EStageVisibility visibility) {
  return visibility == EStageVisibility::Actual ? ResourceKeys::currentStage : ResourceKeys::shownStage;
}
const char* StagesService::GetChapterKey(EStageVisibility visibility) {
  return visibility == EStageVisibility::Actual ? ResourceKeys::currentChapter : ResourceKeys::shownChapter;
}

int StagesService::GetCurrentChapterIndex(EStageVisibility visibility) const {
  return std::clamp(_playerInventoryService->GetQuantity(GetChapterKey(visibility)), 0, ChaptersCount() - 1);
}

// The limit comes from the chapter of the same visibility: a stored 9 in a chapter of 6 stages
// reads as 5.
int StagesService::GetCurrentStageLocalIndex(EStageVisibility visibility) const {
  const auto stages = static_cast<int>(Chapter(GetCurrentChapterIndex(visibility)).stages.size());
  return std::clamp(_playerInventoryService->GetQuantity(GetStageKey(visibility)), 0, stages - 1);
}

StageInfo StagesService::GetCurrentStage(EStageVisibility visibility) const {
  const int chapter = GetCurrentChapterIndex(visibility), stage = GetCurrentStageLocalIndex(visibility);
  const StageConfigDTO* config = Chapter(chapter).stages[static_cast<size_t>(stage)];
  // Design().stages holds the stages of all chapters, so the distance from its start is the total
  // index, while stage counts within the chapter.
  return {static_cast<int>(config - Design().stages.data()), stage, config, chapter, Chapter(chapter).config};
}

int StagesService::GetChapterIndex(std::string_view chapterId) const {
  const ChapterConfigDTO* chapter = Design().GetChapterById(chapterId);
  return chapter != nullptr ? static_cast<int>(chapter - Design().chapters.data()) : -1;
}

StageInfo StagesService::GetStage(std::string_view chapterId, std::string_view stageId) const {
  const int chapter = GetChapterIndex(chapterId);
  if (chapter < 0) return {};
  const auto& stages = Chapter(chapter).stages;
  const auto stage = std::ranges::find(stages, stageId, &StageConfigDTO::stageId);
  if (stage == stages.end()) return {};
  return {static_cast<int>(*stage - Design().stages.data()), static_cast<int>(stage - stages.begin()), *stage, chapter,
          Chapter(chapter).config};
}

EStageState StagesService::GetStageState(std::string_view chapterId, std::string_view stageId,
                                         EStageVisibility visibility) const {
  const StageInfo stage = GetStage(chapterId, stageId);
  if (stage.config == nullptr) return EStageState::Unknown;
  // Pairs compare the chapter first, so stage 9 of chapter 0 is Completed once the player is at
  // stage 0 of chapter 1.
  const std::pair place(stage.chapterIndex, stage.index);
  const std::pair current(GetCurrentChapterIndex(visibility), GetCurrentStageLocalIndex(visibility));
  if (place == current) return EStageState::Current;
  return place < current ? EStageState::Completed : EStageState::Locked;
}

std::vector<std::string> StagesService::GenerateNewStage() const {
  std::vector<std::string> tiles;
  for (const std::string& pool : GetCurrentStageConfig(EStageVisibility::Actual).stagePools) {
    tiles.push_back(GetTileByPool(pool));
  }
  return tiles;
}

// An id without a pool, or with an empty one, comes back as the tile itself. The result may then
// refer to the argument, so it mustn't outlive it.
const std::string& StagesService::GetTileByPool(const std::string& poolId) const {
  const TilePoolsConfigDTO* pool = Design().GetTilePoolById(poolId);
  return pool != nullptr && !pool->tiles.empty() ? RandomElement(pool->tiles) : poolId;
}

void StagesService::SetCurrentStage(int localIndex) {
  const int chapter = GetCurrentChapterIndex(EStageVisibility::Actual);
  const auto stages = static_cast<int>(Chapter(chapter).stages.size());
  // In a chapter of 5 stages, index 5 leads to the next chapter. SetNextChapter calls back with 0,
  // which is below any stage count, so the two don't go round in circles. A negative index stays
  // in the chapter and becomes 0 in SetPlace.
  if (localIndex >= stages) return SetNextChapter();
  SetPlace(ResourceKeys::currentStage, localIndex, GetCurrentStageLocalIndex(EStageVisibility::Actual), stages);
}

// Behind the last one there is no place to go. What is stored then may lie further behind, from a start with a larger
// configuration, and stays for the next one.
void StagesService::SetPlace(const char* key, int index, int current, int count) {
  // With 3 chapters and a stored 6, current reads as 2, so index 3 returns here and the 6
  // survives. From chapter 0, index 5 would store 2.
  if (index >= count && current == count - 1) return;
  _playerInventoryService->SetQuantity(key, std::clamp(index, 0, count - 1));
}

// Behind the last chapter lies the last chapter again: a journey has to end for the shop and the workshop to open.
void StagesService::SetNextChapter() {
  const SavedTogether save;
  SetCurrentChapter(GetCurrentChapterIndex(EStageVisibility::Actual) + 1);
  SetCurrentStage(0);
  // Raised after both writes, so listeners already read the new place.
  _eventDispatcherService->Raise<NewChapterUnlockedEvent>();
  // Reads the chapter after the move, so the progress goes to the one entered, or to the last one
  // again.
  ReportChapter();
}

void StagesService::SetCurrentChapter(int chapterIndex) {
  chapterIndex = std::max(chapterIndex, 0);
  // Raised before the write: listeners that ask for the actual chapter still get the old one. The
  // index has lost its negative values but not its excess, so stepping on from the last of 3
  // chapters sends 3.
  _eventDispatcherService->Raise(OnChapterChangedEvent{chapterIndex});
  SetPlace(ResourceKeys::currentChapter, chapterIndex, GetCurrentChapterIndex(EStageVisibility::Actual),
           ChaptersCount());
}

void StagesService::ReportChapter() const {
  _missionTracker.AddProgress(1, GetCurrentChapterConfig(EStageVisibility::Actual).id);
}

std::vector<Reward> StagesService::RewardsToCome() const {
  const int shown = GetCurrentChapterIndex(EStageVisibility::Shown);
  const int actual = GetCurrentChapterIndex(EStageVisibility::Actual);
  std::vector<Reward> rewards;
  // shown < actual doesn't change in the loop; it keeps the list empty when the shown chapter has
  // caught up. Otherwise both ends count: from 1 to 3 it asks for the rewards of 1, 2 and 3, and
  // skips those that aren't found.
  for (int chapter = shown; shown < actual && chapter <= actual; ++chapter) {
    if (auto reward = _rewardService->GetReward(GetChapterByIndex(chapter).rewardId)) {
      rewards.push_back(*std::move(reward));
    }
  }
  return rewards;
}

void StagesService::MarkActualStageAsShown() {
  // Has to come before the writes below: once the shown chapter equals the actual one, the list
  // would be empty. For the same reason a second call claims nothing.
  const std::vector<Reward> rewards = RewardsToCome();
  const int actual = GetCurrentChapterIndex(EStageVisibility::Actual);
  const SavedTogether save;
  // Both may lie behind the last chapter of a small configuration, and what wasn't paid yet comes with a larger one.
  if (GetCurrentChapterIndex(EStageVisibility::Shown) != actual) {
    _playerInventoryService->SetQuantity(ResourceKeys::shownChapter, actual);
  }
  // Copies the stored number itself, without the clamp of the getters.
  _playerInventoryService->SetQuantity(ResourceKeys::shownStage,
                                       _playerInventoryService->GetQuantity(ResourceKeys::currentStage));
  for (const Reward& reward : rewards) reward.Claim();
}

// Resets only the actual place; the shown one keeps its quantities. Stage 0 exists in each
// chapter, so it fits before and after the change of chapter.
void StagesService::ResetData() {
  SetCurrentStage(0);
  SetCurrentChapter(0);
}

// Unlike SetNextChapter this leaves the stored stage alone, to be clamped to the new chapter when
// read, and raises no NewChapterUnlockedEvent.
void StagesService::DebugSetNextChapter() {
  SetCurrentChapter(GetCurrentChapterIndex(EStageVisibility::Actual) + 1);
  ReportChapter();
}

}  // namespace vantor
