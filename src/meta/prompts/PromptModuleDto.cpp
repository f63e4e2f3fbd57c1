/*
 * Ties the field names of the settings document to the members of its parts. The root holds three
 * flat lists. A placement refers to its two sets by id, while a set holds its prompters itself, so
 * one set can serve several placements. Nothing here checks that an id exists.
 */
#include "meta/prompts/PromptModuleDto.h"

#include "engine/types/Describe.h"

namespace vantor {

void PrompterDto::Describe(engine::TypeBuilder& type) {
  // Option belongs to the Field before it: "Requirement" marks requirementId, not weight. A new
  // field must not come between the two, or it would take the mark.
  type.Class<PrompterDto>("Zelkor.Prompt.PrompterDto")
      .Field("id", &PrompterDto::id)
      .Field("stopAfter", &PrompterDto::stopAfter)
      .Field("weight", &PrompterDto::weight)
      .Field("requirementId", &PrompterDto::requirementId)
      .Option("Requirement");
}

void PromptersSetDto::Describe(engine::TypeBuilder& type) {
  type.Class<PromptersSetDto>("Zelkor.Prompt.PromptersSetDto")
      .Field("id", &PromptersSetDto::id)
      .Field("prompters", &PromptersSetDto::prompters);
}

void PromptPlacementDto::Describe(engine::TypeBuilder& type) {
  // The two set ids are ordinary strings here; the mark at the end is for
  // optionalPromptsRequirementId alone.
  type.Class<PromptPlacementDto>("Zelkor.Prompt.PromptPlacementDto")
      .Field("id", &PromptPlacementDto::id)
      .Field("promptsCap", &PromptPlacementDto::promptsCap)
      .Field("mandatoryPromptersSetId", &PromptPlacementDto::mandatoryPromptersSetId)
      .Field("optionalPromptersSetId", &PromptPlacementDto::optionalPromptersSetId)
      .Field("optionalPromptsRequirementId", &PromptPlacementDto::optionalPromptsRequirementId)
      .Option("Requirement");
}

void PromptDto::Describe(engine::TypeBuilder& type) {
  type.Class<PromptDto>("Zelkor.Prompt.PromptDto")
      .Field("id", &PromptDto::id)
      .Field("showRewards", &PromptDto::showRewards)
      .Field("ignoreRewards", &PromptDto::ignoreRewards);
}

void PromptModuleDto::Describe(engine::TypeBuilder& type) {
  type.Class<PromptModuleDto>("Zelkor.Prompt.PromptModuleDto")
      .Field("placements", &PromptModuleDto::placements)
      .Field("prompterSets", &PromptModuleDto::prompterSets)
      .Field("prompts", &PromptModuleDto::prompts);
}

}  // namespace vantor
