/*
 * Looks for references in the tutorial configuration that lead nowhere and reports each as a line
 * of text. CheckDocument goes through a settings document, first its steps and then the rows they
 * refer to; CheckRule looks for the tutorial of a requirement in the default settings. The JSON is
 * read directly, so a broken entry can be named by its place and the search goes on.
 */
#include "screens/tutorials/TutorialChecks.h"

#include <algorithm>

#include "configuration/game/EconomyConfigDTO.h"
#include "configuration/remote/RemoteSettingsConfig.h"
#include "configuration/remote/SettingsDocument.h"
#include "engine/base/Format.h"
#include "engine/content/ContentChecks.h"
#include "engine/types/Json.h"
#include "screens/tutorials/CharactersTutorialSettings.h"
#include "screens/tutorials/TutorialService.h"

namespace vantor {

namespace {

using engine::Format;
using engine::JsonValue;
using Tell = engine::ContentChecks::Tell;

constexpr const char* kSection = "tutorial_steps";

// A missing number reads as 0, so a step without referencedStepId is checked against row 0.
int64_t NumberIn(const JsonValue& value) { return value.Int().value_or(0); }

bool HasRow(const JsonValue& rows, int64_t id) {
  for (const JsonValue row : rows) {
    if (NumberIn(row["id"]) == id) return true;
  }
  return false;
}

void CheckSteps(const JsonValue& section, const Tell& tell) {
  // The controllers themselves say which types there are and which list belongs to each, so a new
  // type needs no change here.
  const auto types = TutorialServiceSettings::Instance()->StepControllers;
  for (const JsonValue step : section["steps"]) {
    const std::string name = step["stepType"].TextOr("");
    const std::string place = Format("{0}.steps {1}", kSection, NumberIn(step["stepId"]));
    const auto type = std::ranges::find(types, name, &AStepController::StepName);
    // An unknown type is told alone: without its controller there is no list in which to look for
    // the row.
    if (type == types.end()) {
      tell(Format("{0}: There is no type {1}.", place, name));
    } else if (const int64_t row = NumberIn(step["referencedStepId"]); !HasRow(section[(*type)->ListOfRows()], row)) {
      tell(Format("{0}: {1} has no row {2}.", place, (*type)->ListOfRows(), row));
    }
  }
}

void CheckRows(const JsonValue& section, const Tell& tell) {
  const auto& speakers = CharactersTutorialSettings::Instance()->CharactersDataMap();
  // The list of steps is walked too, but its entries are described with neither speaker nor
  // slidesId.
  for (const JsonValue list : section) {
    for (const JsonValue row : list) {
      const std::string place = Format("{0}.{1} {2}", kSection, list.Key(), NumberIn(row["id"]));
      const std::string speaker = row["speaker"].TextOr("");
      // A row without a speaker is fine; an empty one is looked up like a name. A report reads
      // like "tutorial_steps.characterDialogSteps 7: Nobody is called X."
      if (row["speaker"].Exists() && !speakers.contains(speaker)) tell(place + ": Nobody is called " + speaker + ".");
      for (const JsonValue slide : row["slidesId"]) {
        if (!HasRow(section["popupSteps"], NumberIn(slide))) {
          tell(Format("{0}: There is no slide {1}.", place, NumberIn(slide)));
        }
      }
    }
  }
}

void CheckDocument(const SettingsDocument& document, const Tell& tell) {
  const JsonValue section = document.Json()->Root()[kSection];
  CheckSteps(section, tell);
  CheckRows(section, tell);
}

void CheckRule(const TutorialRequirementsDTO& rule, const Tell& tell) {
  const engine::Ptr<RemoteSettingsConfig> config = RemoteSettingsConfig::Instance();
  // Without default settings there is nothing to compare with, so the rule passes in silence.
  if (!config || !config->defaultBaselineData) return;
  const JsonValue steps = config->defaultBaselineData->Json()->Root()[kSection]["steps"];
  for (const JsonValue step : steps) {
    // A tutorial has no entry of its own: it exists as soon as one step carries its id.
    if (step["tutorialId"].TextOr("") == rule.tutorialId) return;
  }
  tell("There is no tutorial " + rule.tutorialId + ".");
}

}  // namespace

void AddTutorialChecks() {
  // The checks differ in what they take: one a settings document, the other a tutorial's
  // requirements.
  engine::ContentChecks::Current().Add(&CheckDocument);
  engine::ContentChecks::Current().Add(&CheckRule);
}

}  // namespace vantor
