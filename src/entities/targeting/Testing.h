/*
 * Turns a short query text into the JSON of a trait definition, mounts and loads it, and hands out
 * its container, so that a test can run the query on entities it has spawned. Query writes the
 * steps with StepsFrom and passes them to QueryOf, which goes through Trait; these two also take
 * ready JSON. The loaded definitions stay in the fixture.
 */
#pragma once

#include <deque>
#include <sstream>

#include "core/log/Testing.h"
#include "engine/collision/Collider.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/Testing.h"
#include "entities/targeting/TraitDefinitionSO.h"

namespace vantor {

// Entities at places, and queries written in short:
//
//   test.Query("Group _groups=ENEMY|TILE, SortedDistance _targetOrder=FARTHEST").TryGettingTarget(hero)
class TestTargets : public TestEntities {
 public:
  TestTargets() {
    LogEverything();
    log.clear();
  }

  template <class... Components>
  EntityController& Spawn(std::string name, EEntityGroup group, engine::Vector3 place = {}, EntityTagList tags = {}) {
    // The place is set after the spawn, so what runs during the spawn doesn't see it yet.
    EntityController& entity = TestEntities::Spawn<Components...>(Config(std::move(name), group, std::move(tags)));
    entity.Transforms().root->SetPosition(place);
    return entity;
  }

  const TargetBehaviourContainer& Query(const std::string& steps) { return QueryOf(StepsFrom(steps)); }
  const TargetBehaviourContainer& QueryOf(const std::string& steps) { return Trait(steps)->TargetBehaviour(); }
  const engine::Ptr<TraitDefinitionSO>& Trait(const std::string& steps, const std::string& effects = "") {
    // The count grows with each load: the first asset is Query0, the next Query1, and none
    // replaces an earlier one.
    const std::string name = "Query" + std::to_string(_definitions.size());
    Put(name + ".asset.json", R"({"type": "vantor.TraitDefinitionSO", "_targetBehaviour": {"_targetBehaviours": [)" +
                                  steps + R"(]}, "_effects": [)" + effects + "]}");
    Mount();
    return _definitions.emplace_back(engine::Content::Current().Load<TraitDefinitionSO>(name));
  }
  static std::string StepsFrom(const std::string& text) {
    std::string steps, step;
    // Steps end at commas, so a value can't contain one; std::ws drops the blanks after each
    // comma.
    for (std::istringstream all(text); std::getline(all >> std::ws, step, ',');) {
      std::istringstream words(step);
      std::string word;
      words >> word;
      // "Group _groups=ENEMY|TILE" becomes {"type": "vantor.GroupTargetBehaviourSO", "_groups":
      // ["ENEMY", "TILE"]}.
      steps += (steps.empty() ? "" : ",") + (R"({"type": "vantor.)" + word) + R"(TargetBehaviourSO")";
      while (words >> word) steps += ", " + Field(word);
      steps += "}";
    }
    return steps;
  }

  // Keeps the order found, so one comparison of strings checks both the choice and the sorting.
  static std::string Names(std::span<EntityController* const> found) {
    std::string names;
    for (const EntityController* entity : found) names += (names.empty() ? "" : " ") + entity->Id();
    return names;
  }

 private:
  static std::string Field(const std::string& word) {
    const size_t at = word.find('=');
    const std::string name = word.substr(0, at), value = word.substr(at + 1);
    std::string text = '"' + value + '"';
    // The ending fits "_parameter" as well as longer names that end in "Parameter".
    if (name.ends_with("arameter")) text = R"({"_name": )" + text + "}";
    // Numbers and true go without quotes, as in "_range": 2.5.
    if (value == "true" || value.find_first_not_of("0123456789.-") == std::string::npos) text = value;
    if (name == "_groups" || name == "_tags" || name == "_priorities" || name == "_eventTypes") {
      text = "[\"" + value + "\"]";
      // What is put in has no bar itself, so the loop ends.
      for (size_t bar; (bar = text.find('|')) != std::string::npos;) text.replace(bar, 1, "\", \"");
    }
    if (name == "_layerMask") text = "[" + value + "]";
    return '"' + name + "\": " + text;
  }

  // A deque, since adding at its end leaves references that Trait has returned valid.
  std::deque<engine::Ptr<TraitDefinitionSO>> _definitions;
};

}  // namespace vantor
