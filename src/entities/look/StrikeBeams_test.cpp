/*
 * Builds a coil with two beams from a template, raises three impacts at its controller and checks
 * where the beams end.
 */
#include "entities/look/StrikeBeams.h"

#include <gtest/gtest.h>

#include "engine/particles/Beam.h"
#include "entities/model/TargetingEvent.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;

TEST(StrikeBeamsTest, ReachToEachWhoIsStruck) {
  TestEntities test;
  // The ids "a" and "b" link the entries of _beams to the Beam components of the children, and
  // their order in the list is the order of use.
  test.Put("Coil.template.json", R"({"name": "Coil", "components": [
      {"type": "vantor.EntityView", "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": "coil"}},
      {"type": "vantor.StrikeBeams", "_beams": ["#a", "#b"]}],
    "children": [{"name": "A", "id": "a", "components": [{"type": "engine.Beam", "duration": 1}]},
                 {"name": "B", "id": "b", "components": [{"type": "engine.Beam", "duration": 1}]}]})");
  test.Mount();
  const auto coil = Content::Current().Load<Template>("Coil")->Instantiate();
  const auto beams = coil->GetAllInChildren<Beam>();
  // Three strikes for two beams: the first beam gets 3 and later 5, the second one gets -4.
  for (const float x : {3.f, -4.f, 5.f}) {
    EntityController& target = test.Spawn<>(TestEntities::Config("burr"));
    target.Transforms().root->SetPosition({x, 0, 0});
    coil->Get<EntityView>()->Controller().Raise(TargetingEvent{ETargetingEventType::Local_Impact, target});
  }
  EXPECT_FLOAT_EQ(beams[0]->end.x, 5);  // the third one takes the first beam again
  EXPECT_FLOAT_EQ(beams[1]->end.x, -4);
}

}  // namespace
}  // namespace vantor
