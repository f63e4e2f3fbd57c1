#pragma once

#include "core/services/ServicesManager.h"
#include "progress/missions/MissionTracker.h"
#include "progress/missions/MissionTypes.h"

namespace vantor {

class EventDispatcherService;
class GameConfigService;
class PlayerInventoryService;
class Reward;
class RewardService;
struct ChapterConfigDTO;
struct Level_designConfigDTO;
struct StageConfigDTO;

// Actual is where the next run goes; Shown is what the player has seen of it, which catches up later.
ENGINE_ENUM(EStageVisibility, Actual, Shown);
ENGINE_ENUM(EStageState, Unknown, Locked, Current, Completed);

struct StageInfo {
  bool isFirst() const { return index == 0; }

  int totalIndex = -1;  // among all stages
  int index = -1;       // in its chapter
  const StageConfigDTO* config = nullptr;
  int chapterIndex = -1;
  const ChapterConfigDTO* chapterConfig = nullptr;
};

// The actual chapter is about to change. An index behind the last chapter says that the player has finished them all.
struct OnChapterChangedEvent {
  int chapterIndex = 0;
};
// The player has won the last stage of a chapter, and a new journey begins.
struct NewChapterUnlockedEvent {};

// Where the player is in the chapters and their stages. The inventory stores it.
class StagesService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  static const char* GetStageKey(EStageVisibility visibility);
  static const char* GetChapterKey(EStageVisibility visibility);

  // What is stored beyond the configured chapters and stages reads as the nearest one.
  int GetCurrentChapterIndex(EStageVisibility visibility) const;
  int GetCurrentStageLocalIndex(EStageVisibility visibility) const;
  StageInfo GetCurrentStage(EStageVisibility visibility) const;
  const StageConfigDTO& GetCurrentStageConfig(EStageVisibility visibility) const {
    return *GetCurrentStage(visibility).config;
  }
  const ChapterConfigDTO& GetCurrentChapterConfig(EStageVisibility visibility) const {
    return GetChapterByIndex(GetCurrentChapterIndex(visibility));
  }
  bool IsFirstStageInChapter() const { return GetCurrentStageLocalIndex(EStageVisibility::Actual) == 0; }

  int ChaptersCount() const { return static_cast<int>(_chapters.size()); }
  const ChapterConfigDTO& GetChapterByIndex(int chapterIndex) const { return *Chapter(chapterIndex).config; }
  int GetChapterIndex(std::string_view chapterId) const;  // -1 when there is none
  const std::vector<const StageConfigDTO*>& GetStagesInChapter(int chapterIndex) const {
    return Chapter(chapterIndex).stages;
  }
  // Without records when there is no such stage.
  StageInfo GetStage(std::string_view chapterId, std::string_view stageId) const;
  EStageState GetStageState(std::string_view chapterId, std::string_view stageId, EStageVisibility visibility) const;

  // The tiles for a run through the actual stage, drawn anew each time.
  std::vector<std::string> GenerateNewStage() const;
  const std::string& GetTileByPool(const std::string& poolId) const;

  // After a victory. From the last stage of a chapter it leads to the next chapter, or to the last one anew.
  void SetNextStage() { SetCurrentStage(GetCurrentStageLocalIndex(EStageVisibility::Actual) + 1); }
  void SetPreviousStage() { SetCurrentStage(GetCurrentStageLocalIndex(EStageVisibility::Actual) - 1); }
  void ResetCurrentStage() { SetCurrentStage(0); }
  void SetCurrentStage(int localIndex);
  void SetCurrentChapter(int chapterIndex);
  // Shows where the player is, and gives the rewards of the chapters that he has left and entered since.
  void MarkActualStageAsShown();
  std::vector<Reward> RewardsToCome() const;  // with the next showing
  void ResetData();
  void DebugSetNextChapter();
  void DebugSetPreviousChapter() { SetCurrentChapter(GetCurrentChapterIndex(EStageVisibility::Actual) - 1); }

 private:
  struct ChapterInfo {
    const ChapterConfigDTO* config;
    std::vector<const StageConfigDTO*> stages;
  };
  const ChapterInfo& Chapter(int index) const { return _chapters.at(static_cast<size_t>(index)); }
  const Level_designConfigDTO& Design() const;
  void SetNextChapter();
  void SetPlace(const char* key, int index, int current, int count);
  void ReportChapter() const;

  engine::Ref<GameConfigService> _gameConfigService;
  engine::Ref<PlayerInventoryService> _playerInventoryService;
  engine::Ref<EventDispatcherService> _eventDispatcherService;
  engine::Ref<RewardService> _rewardService;
  std::vector<ChapterInfo> _chapters;
  MissionTracker _missionTracker{MissionTypes::FinishChapter};
};

}  // namespace vantor
