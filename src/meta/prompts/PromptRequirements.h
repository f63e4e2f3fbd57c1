#pragma once

#include "inventory/requirements/CalendarDurationRequirementController.h"
#include "inventory/requirements/GameCounterRequirementController.h"
#include "inventory/requirements/PlaytimeDurationRequirementController.h"

// Requirements by which the settings document spaces out prompts: they count since the last placement that had any.
namespace vantor {

class GameCountPromptRequirementController : public AGameCounterRequirementController {
 public:
  static constexpr const char* GAME_PLAY_PROMPT_COUNTER_ID = "prompt";
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "game_count_since_last_prompt"; }
  void Dispose() override;

 protected:
  std::string CounterId() const override { return GAME_PLAY_PROMPT_COUNTER_ID; }
  void OnDependenciesInitialized() override;

 private:
  engine::Subscription _prompts;
};

class CalendarPromptRequirementController : public ACalendarDurationRequirementController {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "calendar_time_since_last_prompt"; }
  void Dispose() override;

 protected:
  std::string LastOccurenceDateCacheKey() const override { return "EngagementPromptService.LastPromptTimestampMs"; }
  void OnDependenciesInitialized() override;

 private:
  engine::Subscription _prompts;
};

class PlaytimeSincePromptRequirementController : public APlaytimeDurationRequirementController {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "playtime_since_last_prompt"; }
  void Dispose() override;

 protected:
  std::string LastOccurenceTotalPlaytimeCacheKey() const override {
    return "EngagementPrompt.LastPromptTotalPlaytimeSeconds";
  }
  void OnDependenciesInitialized() override;

 private:
  engine::Subscription _prompts;
};

}  // namespace vantor
