#pragma once

#include "inventory/requirements/CalendarDurationRequirementController.h"
#include "inventory/requirements/GameCounterRequirementController.h"
#include "inventory/requirements/PlaytimeDurationRequirementController.h"

// Requirements by which the settings document spaces out prompts: they count since the last placement that had any.
namespace vantor {

engine::Subscription WhenPromptsClosed(const engine::Delegate<void()>& action);

// Makes a type that counts since something happened count since the prompts.
template <class Counting, void (Counting::*Happened)()>
class CountingSincePrompts : public Counting {
 public:
  void Dispose() override {
    _prompts.Dispose();
    Counting::Dispose();
  }

 protected:
  void OnDependenciesInitialized() override {
    Counting::OnDependenciesInitialized();
    _prompts = WhenPromptsClosed({this, Happened});
  }

 private:
  engine::Subscription _prompts;
};

class GameCountPromptRequirementController
    : public CountingSincePrompts<AGameCounterRequirementController, &AGameCounterRequirementController::ResetCounter> {
 public:
  static constexpr const char* GAME_PLAY_PROMPT_COUNTER_ID = "prompt";
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "game_count_since_last_prompt"; }

 protected:
  std::string CounterId() const override { return GAME_PLAY_PROMPT_COUNTER_ID; }
};

class CalendarPromptRequirementController
    : public CountingSincePrompts<ACalendarDurationRequirementController,
                                  &ACalendarDurationRequirementController::OnNewOccurence> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "calendar_time_since_last_prompt"; }

 protected:
  std::string LastOccurenceDateCacheKey() const override { return "EngagementPromptService.LastPromptTimestampMs"; }
};

class PlaytimeSincePromptRequirementController
    : public CountingSincePrompts<APlaytimeDurationRequirementController,
                                  &APlaytimeDurationRequirementController::OnNewOccurence> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "playtime_since_last_prompt"; }

 protected:
  std::string LastOccurenceTotalPlaytimeCacheKey() const override {
    return "EngagementPrompt.LastPromptTotalPlaytimeSeconds";
  }
};

}  // namespace vantor
