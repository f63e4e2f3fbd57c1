/*
 * Checks which events a queue hears, in what order it gives them out, what happens to outdated
 * entities, how the filters decide, and that traits act on what their queries find. The fixture
 * spawns a player as the owner and three enemies, and the tests raise events by hand on the bus or
 * on an entity's dispatcher. Queries are written as short texts of steps, and their results are
 * compared by name. Asking empties the queue, so the order of the expectations matters.
 */
#include "entities/targeting/TargetingEventQueue.h"

#include <gtest/gtest.h>

#include "entities/targeting/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using Type = ETargetingEventType;

class TargetingEventQueueTest : public testing::Test {
 protected:
  std::string Ask(const TargetBehaviourContainer& query, const Ptr<TargetingEventQueue>& queue) {
    return TestTargets::Names(query.TryGettingTarget(TargetBehaviourRequest(owner).EventQueue(queue.Get())));
  }
  static void End(EntityController& entity) { entity.EventDispatcher()->Raise<DoResetEntityEvent>(); }

  // Has to be declared before the entities, since members are initialized in this order and it
  // spawns them.
  TestTargets test;
  EntityController& owner = test.Spawn("owner", EEntityGroup::PLAYER);
  EntityController& a = test.Spawn("a", EEntityGroup::ENEMY);
  EntityController& b = test.Spawn("b", EEntityGroup::ENEMY);
  EntityController& c = test.Spawn("c", EEntityGroup::ENEMY);
};

TEST_F(TargetingEventQueueTest, HearsTheBusAndItsOwner) {
  const auto& query = test.Query("Event _eventTypes=Global_Killed|Local_Impact");
  const auto queue = New<TargetingEventQueue>(owner, query);
  int changes = 0;
  queue->OnTargetsChanged.Add([&] { ++changes; });
  // Reaches the queue but is dropped, because the query doesn't name this type.
  test.bus->Raise(TargetingEvent{Type::Global_Attacked, a});
  // Raised at b, not at the owner, so the queue doesn't hear it although the type fits.
  b.EventDispatcher()->Raise(TargetingEvent{Type::Local_Impact, a});
  EXPECT_TRUE(queue->IsEmpty());
  // Stored, but without a change being announced: only Global_Killed does that.
  owner.EventDispatcher()->Raise(TargetingEvent{Type::Local_Impact, b});
  EXPECT_EQ(changes, 0);
  test.bus->Raise(TargetingEvent{Type::Global_Killed, c});
  EXPECT_EQ(changes, 1);
  // In order of arrival, b from the owner and c from the bus. The second query finds nothing, as
  // the first has taken both.
  EXPECT_EQ(Ask(query, queue), "b c");
  EXPECT_EQ(Ask(query, queue), "");

  test.bus->Raise(TargetingEvent{Type::Global_Killed, a});
  queue->Dispose();
  // No longer heard, so a, which came before Dispose, is the only one left.
  test.bus->Raise(TargetingEvent{Type::Global_Killed, b});
  const std::optional<TargetingEvent> kept = queue->TryDequeue();
  ASSERT_TRUE(kept);
  EXPECT_EQ(&kept->target, &a);
  EXPECT_TRUE(queue->IsEmpty());
}

TEST_F(TargetingEventQueueTest, StopsAtWhoIsGone) {
  const auto& query = test.Query("Event _eventTypes=Global_Attacked");
  const auto queue = New<TargetingEventQueue>(owner, query);
  for (EntityController* entity : {&a, &b, &c}) test.bus->Raise(TargetingEvent{Type::Global_Attacked, *entity});
  // Ends b's life while its event waits between those of a and c.
  End(b);
  test.Frames(1);
  // The first query stops at b and uses up its place, so c is left for the second one.
  EXPECT_EQ(Ask(query, queue), "a");
  EXPECT_EQ(Ask(query, queue), "c");
}

TEST_F(TargetingEventQueueTest, FiltersByAttackAndElement) {
  constexpr EAttackType kShot = EAttackType::Projectile, kArea = EAttackType::AOE, kMelee = EAttackType::Melee;
  const auto with = [](EAttackType required, EAttackType any, EAttackType forbidden) {
    TargetingEventFilters filters;
    filters.checkAttackType = true;
    filters.requiredAttackTypes = required;
    filters.anyAttackTypes = any;
    filters.forbiddenAttackTypes = forbidden;
    return filters;
  };
  const struct {
    TargetingEventFilters filters;
    EAttackType attack;
    bool isSuitable;
  } cases[] = {
      {{}, kMelee, true},
      {with(kShot, {}, kArea), kShot | kArea, false},
      {with(kShot, {}, kArea), kShot, true},
      {with(kShot | kArea, {}, {}), kShot, false},
      {with({}, kShot | kArea, {}), kArea, true},
      {with({}, kShot | kArea, {}), kMelee, false},
      {with({}, {}, {}), EAttackType::Unknown, true},
  };
  for (const auto& [filters, attack, isSuitable] : cases) {
    EXPECT_EQ(filters.IsSuitable({.Type = Type::Global_Attacked, .target = a, .AttackType = attack}), isSuitable)
        << EnumText(attack);
  }
  TargetingEventFilters fire;
  fire.checkElementaryType = true;
  fire.elementaryType = New<ElementaryDamageType>();
  // An event without an element doesn't match a filter that wants a particular one.
  EXPECT_FALSE(fire.IsSuitable({.Type = Type::Global_Attacked, .target = a}));
  const auto frost = New<ElementaryDamageType>();
  // A second object is another element, even though both were made alike.
  EXPECT_FALSE(fire.IsSuitable({.Type = Type::Global_Attacked, .target = a, .elementaryType = frost}));
  EXPECT_TRUE(fire.IsSuitable({.Type = Type::Global_Attacked, .target = a, .elementaryType = fire.elementaryType}));
}

TEST_F(TargetingEventQueueTest, TraitsActOnWhomTheirQueryFinds) {
  const auto& near = test.Trait(TestTargets::StepsFrom("Group _groups=ENEMY, FilterRange"),
                                R"({"type": "vantor.EffectDefinitionSO"})");
  const auto& killed = test.Trait(TestTargets::StepsFrom("Event _eventTypes=Global_Killed"),
                                  R"({"type": "vantor.EffectDefinitionSO", "_isDetachable": true})");
  owner.SetParameter(EntityParameters::RANGE, 10);
  // One beyond the range of 10, so only b gets the effect at first.
  a.Transforms().root->SetPosition({0, 0, 11});
  owner.Model().Traits().CreateTrait(*near, "near");
  test.Frames(1);
  const auto count = [](EntityController& entity) { return entity.Model().Effects().Effects().size(); };
  EXPECT_EQ(count(a), 0u);
  EXPECT_EQ(count(b), 1u);
  // Both cross the border of the range, a inwards and b outwards, so the effect has to leave b and
  // appear on a.
  a.Transforms().root->SetPosition({0, 0, 9});
  b.Transforms().root->SetPosition({0, 0, 11});
  test.Frames(2);
  EXPECT_EQ(count(a), 1u);
  EXPECT_EQ(count(b), 0u);

  // At once, since the killed are gone in the next frame.
  owner.Model().Traits().CreateTrait(*killed, "killed");
  // No frame runs before the check. The count of b was 0 just before, so the 1 comes from the
  // killed trait.
  test.bus->Raise(TargetingEvent{Type::Global_Killed, b});
  EXPECT_EQ(count(b), 1u);
}

}  // namespace
}  // namespace vantor
