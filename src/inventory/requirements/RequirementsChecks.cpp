/*
 * Checks the settings document in two ways: that its requirement records fit the type they name,
 * and that texts elsewhere name an id that exists. Both rest on RequirementIds, which gathers the
 * ids of all the lists and reports duplicates on the way. AddRequirementsChecks registers the two
 * with the content checks.
 */
#include "inventory/requirements/RequirementsChecks.h"

#include <set>

#include "configuration/remote/RemoteSettingsConfig.h"
#include "core/types/TypeReflection.h"
#include "engine/base/Format.h"
#include "engine/content/ContentChecks.h"
#include "engine/types/Json.h"
#include "inventory/requirements/ARequirementController.h"

namespace vantor {

namespace {

using engine::Format;
using engine::JsonValue;
using Tell = engine::ContentChecks::Tell;

// Lists whose rows are, or become, requirements and groups.
struct List {
  const char *section, *name, *id;
  bool isOfRecords;  // whose fields depend on their type
};
// A new list in the document has to be entered here, or its ids count as unknown; the flag decides
// whether CheckRecords looks at the type of its rows.
constexpr List kLists[] = {{"requirements", "requirements", "requirementId", true},
                           {"requirements", "requirementGroups", "groupId", false},
                           {"scheduler", "segments", "requirementId", true},
                           {"scheduler", "segmentGroups", "groupId", false},
                           {"scheduler", "schedules", "id", false}};

std::set<std::string> RequirementIds(const SettingsDocument& document, const Tell& tell) {
  std::set<std::string> ids;
  const JsonValue root = document.Json()->Root();
  for (const List& list : kLists) {
    for (const JsonValue row : root[list.section][list.name]) {
      const std::string id = row[list.id].TextOr("");
      // All lists share one set, so a segment with the id of a requirement group is reported too.
      if (!ids.insert(id).second) tell(Format("{0}.{1}: There is another {2}.", list.section, list.name, id));
    }
  }
  for (const JsonValue row : root["scheduler"]["abTests"]) {
    // Joined as test, underscore, group: test T with group B gives T_B. Repeated pairs are not
    // reported.
    ids.insert(row["abTestId"].TextOr("") + "_" + row["abGroupId"].TextOr(""));
  }
  return ids;
}

void CheckRecords(const SettingsDocument& document, const Tell& tell) {
  // Called for the duplicates that it reports; the ids themselves aren't needed here.
  RequirementIds(document, tell);
  const auto controllers = GetInstances<IRequirementController>();
  for (const List& list : kLists) {
    if (!list.isOfRecords) continue;
    for (const JsonValue row : document.Json()->Root()[list.section][list.name]) {
      const std::string type = row["requirementType"].TextOr("");
      const std::string place = Format("{0}.{1} {2}", list.section, list.name, row[list.id].TextOr(""));
      const auto controller = std::ranges::find(controllers, type, &IRequirementController::RequirementType);
      if (controller == controllers.end()) {
        tell(Format("{0}: There is no type {1}.", place, type));
        continue;
      }
      // Fields are checked against the record class of the type's controller, which knows more of
      // them than the common base.
      CheckMembers(row, {&(*controller)->RecordType()}, place,
                   [&](const std::string& path, const std::string& message) { tell(path + ": " + message); });
    }
  }
}

void CheckName(const std::string& id, const Tell& tell) {
  const engine::Ptr<RemoteSettingsConfig> config = RemoteSettingsConfig::Instance();
  // Without an id there is nothing to look up, and without the baseline document nothing to
  // compare with.
  if (id.empty() || !config || !config->defaultBaselineData) return;
  // The empty function keeps duplicates quiet, which CheckRecords reports already; otherwise they
  // would come up again for each text checked.
  if (!RequirementIds(*config->defaultBaselineData, [](const std::string&) {}).contains(id)) {
    tell("There is no requirement " + id + ".");
  }
}

}  // namespace

void AddRequirementsChecks() {
  engine::ContentChecks::Current().Add(&CheckRecords);
  engine::ContentChecks::Current().AddForTexts("Requirement", &CheckName);
}

}  // namespace vantor
