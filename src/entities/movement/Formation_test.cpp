/*
 * Takes three entities through a shared move, a death and a dropped slot, and checks the centre, a
 * slot's place and the list of slots along the way.
 */
#include "entities/movement/Formation.h"

#include <gtest/gtest.h>

#include "engine/scene/SceneObject.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using engine::Vector3;

TEST(FormationTest, PlacesFollowTheMiddleOfThoseWhoLive) {
  TestEntities test;
  const auto formation = engine::New<Formation>();
  std::vector<EntityController*> entities;
  std::vector<engine::Ptr<FormationSlot>> slots;
  for (const float x : {0.0f, 4.0f, 8.0f}) {
    entities.push_back(&test.Spawn<>(TestEntities::Config("nib")));
    entities.back()->Transforms().root->SetPosition({x, 0, 0});
    slots.push_back(formation->Add(VersionedEntityController(*entities.back())));
  }
  formation->TryUpdate(1);
  // (0 + 4 + 8) / 3 = 4, and as nobody has moved, the first slot's target is its own starting
  // place.
  EXPECT_EQ(formation->FormationCenter(), Vector3(4, 0, 0));
  EXPECT_EQ(slots[0]->CurrentTargetPosition(), Vector3(0, 0, 0));

  for (EntityController* entity : entities) entity->Transforms().root->Translate({0, 0, 6});
  formation->TryUpdate(1);  // of the same frame
  EXPECT_EQ(formation->FormationCenter(), Vector3(4, 0, 0));
  formation->TryUpdate(2);
  // The centre went from z = 0 to z = 6, and the target with it.
  EXPECT_EQ(slots[0]->CurrentTargetPosition(), Vector3(0, 0, 6));

  entities[2]->EventDispatcher()->Raise(DoResetEntityEvent{});
  slots[2]->TryUpdate(3);
  // The dead entity at x = 8 no longer counts: (0 + 4) / 2 = 2. The call through a slot reaches
  // the formation as well.
  EXPECT_EQ(formation->FormationCenter(), Vector3(2, 0, 6));
  EXPECT_FALSE(formation->Add(slots[2]->Entity()));
  // Drops the last owner of the slot, whose destructor takes it out of the formation.
  slots.pop_back();
  EXPECT_EQ(formation->Slots().size(), 2u);
}

}  // namespace
}  // namespace vantor
