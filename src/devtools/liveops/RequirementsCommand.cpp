/*
 * Writes a table of requirement ids, their types and their validity to the log as one entry. It
 * takes the rows from the validity map first and then adds the groups which that map lacks.
 * Without the service it logs nothing.
 */
#include "devtools/liveops/RequirementsCommand.h"

#include "core/services/GetService.h"
#include "engine/base/Format.h"
#include "engine/base/LogConsole.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/RequirementsService.h"

namespace vantor {

void RequirementsCommand::Describe(engine::TypeBuilder& type) {
  type.Class<RequirementsCommand>("Zelkor.Requirements.InGameEditor.RequirementsCommand")
      .Base<Component>()
      .Option("ExposeClass")
      .Operation("TestAllRequirements", &RequirementsCommand::TestAllRequirements)
      .Option("ExposeMethod");
}

void RequirementsCommand::TestAllRequirements() {
  const auto service = GetService<RequirementsService>();
  if (!service) return;
  const auto row = [](const std::string& id, const std::string& type, const auto& isValid) {
    // Negative widths align to the left, which keeps the header and the rows in the same columns.
    return engine::Format("{0,-60}|{1,-20}|{2,-20}\n", id, type, isValid);
  };
  std::string text = row("RequirementId", "Type", "IsValid") + std::string(100, '-') + "\n";
  const auto& validities = service->RequirementValidityMap();
  for (const auto& [id, validity] : validities) {
    const auto requirement = service->TryGetRequirement<RequirementDto>(id);
    // An id for which no requirement is found counts as a group.
    text += row(id, requirement ? requirement->requirementType : "Group", validity.IsValid);
  }
  for (const auto& [id, group] : service->RequirementGroupsMap()) {
    // Groups listed above are skipped, so they don't appear twice.
    if (!validities.contains(id)) text += row(id, "Group", service->GetValidity(id).IsValid);
  }
  engine::LogInfo(text);
}

}  // namespace vantor
