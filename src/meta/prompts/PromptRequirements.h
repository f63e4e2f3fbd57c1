/*
 * Builds three requirements after one pattern. CountingSince takes a controller that measures
 * something, the member that starts its measure anew, and the function that subscribes to the
 * event for it. With WhenPromptsClosed as that function, games, calendar time and playtime are all
 * measured from the last closing. The classes themselves add just what tells them apart: a type
 * name and the key of what is kept.
 */
#pragma once

#include "inventory/requirements/CalendarDurationRequirementController.h"
#include "inventory/requirements/CountingSince.h"
#include "inventory/requirements/GameCounterRequirementController.h"
#include "inventory/requirements/PlaytimeDurationRequirementController.h"

// Requirements by which the settings document spaces out prompts: they count since the last placement that had any.
namespace vantor {

// Serves as a template argument below, so it has to be declared before the classes and keep this
// signature.
engine::Subscription WhenPromptsClosed(const engine::Delegate<void()>& action);

class GameCountPromptRequirementController
    : public CountingSince<AGameCounterRequirementController, &AGameCounterRequirementController::ResetCounter,
                           &WhenPromptsClosed> {
 public:
  // A counter id of its own keeps the reset after prompts away from counters with other ids.
  static constexpr const char* GAME_PLAY_PROMPT_COUNTER_ID = "prompt";
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "game_count_since_last_prompt"; }

 protected:
  std::string CounterId() const override { return GAME_PLAY_PROMPT_COUNTER_ID; }
};

class CalendarPromptRequirementController
    : public CountingSince<ACalendarDurationRequirementController,
                           &ACalendarDurationRequirementController::OnNewOccurence, &WhenPromptsClosed> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "calendar_time_since_last_prompt"; }

 protected:
  // What was kept is found again by this text, so a changed text would lose it. The playtime key
  // below begins differently; don't align the two.
  std::string LastOccurenceDateCacheKey() const override { return "EngagementPromptService.LastPromptTimestampMs"; }
};

class PlaytimeSincePromptRequirementController
    : public CountingSince<APlaytimeDurationRequirementController,
                           &APlaytimeDurationRequirementController::OnNewOccurence, &WhenPromptsClosed> {
 public:
  static void Describe(engine::TypeBuilder& type);
  std::string RequirementType() const override { return "playtime_since_last_prompt"; }

 protected:
  std::string LastOccurenceTotalPlaytimeCacheKey() const override {
    return "EngagementPrompt.LastPromptTotalPlaytimeSeconds";
  }
};

}  // namespace vantor
