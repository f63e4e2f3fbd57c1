#pragma once

#include "inventory/resources/PlayerInventory.h"

namespace vantor {

// One way to interrupt the player.
struct PrompterDto {
  static void Describe(engine::TypeBuilder& type);
  float Weight() const { return weight; }

  std::string id;          // the type of its controller
  bool stopAfter = false;  // nothing more comes after it
  float weight = 0;        // its share where chance picks
  std::string requirementId;
};

struct PromptersSetDto {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::vector<PrompterDto> prompters;
};

// A moment of the game that may be interrupted. First comes all that the mandatory set has to show, then, as long as
// there were fewer than the cap, what chance picks from the optional one.
struct PromptPlacementDto {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  int promptsCap = 0;
  std::string mandatoryPromptersSetId, optionalPromptersSetId;
  std::string optionalPromptsRequirementId;
};

// What players get for looking at an item, and what for closing it without doing anything.
struct PromptDto {
  static void Describe(engine::TypeBuilder& type);

  std::string id;
  std::vector<ResourceItem> showRewards, ignoreRewards;
};

struct PromptModuleDto {
  static void Describe(engine::TypeBuilder& type);

  std::vector<PromptPlacementDto> placements;
  std::vector<PromptersSetDto> prompterSets;
  std::vector<PromptDto> prompts;
};

}  // namespace vantor
