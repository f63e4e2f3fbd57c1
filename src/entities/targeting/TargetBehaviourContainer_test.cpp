/*
 * Tests queries for targets from end to end: steps are written as short strings or as JSON, the
 * fixture turns them into a container, and entities spawned at known places ask it, after which
 * the names found are compared in order. Further tests cover the arithmetic of scores, the limit
 * of ranks, a second look at a known target, remembered visibility, components that sleep far from
 * a target, and allocations. Several entities stand exactly on a limit, so moving one changes what
 * many cases find.
 */
#include "entities/targeting/TargetBehaviourContainer.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/types/Describe.h"
#include "entities/targeting/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// Counts its updates. JSON finds it under the name given in Describe, not under that of the
// struct.
struct Counter : EntityComponent {
  static void Describe(TypeBuilder& type) { type.Class<Counter>("Test.EntityHealth").Base<EntityComponent>(); }
  void OnUpdate() override { ++updates; }
  int updates = 0;
};

class TargetBehaviourContainerTest : public testing::Test {
 protected:
  TestTargets test;
};

TEST_F(TargetBehaviourContainerTest, StepsFindFilterSortAndPick) {
  const auto fire = New<ElementaryDamageType>();
  EntityController& hero = test.Spawn("hero", EEntityGroup::PLAYER, kZero, {EntityTags::player});
  // Reaches near at 3 and side at exactly 10, as limits are inclusive, but not far at 20.
  hero.SetParameter(EntityParameters::RANGE, 10);
  EntityController& near = test.Spawn("near", EEntityGroup::ENEMY, {0, 0, 3}, {EntityTags::boss, EntityTags::fire});
  EntityController& side = test.Spawn("side", EEntityGroup::ENEMY, {10, 0, 0}, {EntityTags::fire});
  EntityController& far = test.Spawn("far", EEntityGroup::ENEMY, {0, 0, 20}, {EntityTags::ground});
  test.Spawn("crate", EEntityGroup::VEHICLE, {0, 0, -5});
  // Far and crate are given no health, and the cases rely on it reading as 0: far passes the
  // limits from 0 to 0, and crate has no weight for the random pick.
  near.SetParameter(EntityParameters::CURRENT_HEALTH, 50);
  side.SetParameter(EntityParameters::CURRENT_HEALTH, 20);
  test.entities->SetPlayerEntity(&hero);

  // Near and far lie in the same direction from hero, and side is 90 degrees away from it. So
  // SortedAngle leaves a tie between near and far, which FARTHEST settles as far, near, side. In
  // boss||fire the empty entry in the middle is the place of those with neither tag, which puts
  // far between near and side. TakeWeightedRandom may pick the same target again, hence near three
  // times.
  const struct {
    const char *steps, *found;
  } cases[] = {
      // Sources. Each begins anew.
      {"", ""},
      {"Group _groups=ENEMY|VEHICLE, SortedDistance", "near crate side far"},
      {"Group _groups=TILE", ""},
      {"Group _groups=ENEMY, Self", "hero"},
      {"PlayerTrain", "hero"},
      {"Event", ""},
      // Filters
      {"FilterRange", ""},
      {"Group _groups=PLAYER|VEHICLE, ExcludeSelf", "crate"},
      {"Group _groups=ENEMY, FilterRange, SortedDistance", "near side"},
      {"Group _groups=ENEMY, FilterRange _customRange=true _range=3", "near"},
      {"Group _groups=ENEMY, FilterTag _tags=boss|fire", "near"},
      {"Group _groups=ENEMY|VEHICLE, FilterGroup _groups=VEHICLE|TILE", "crate"},
      {"Group _groups=ENEMY, FilterGroup", ""},
      {"Group _groups=ENEMY, FilterParameter _parameter=CURRENT_HEALTH _hasMinLimit=true _minLimitIncluded=0 "
       "_hasMaxLimit=true _maxLimitIncluded=0",
       "far"},
      {"Group _groups=ENEMY, FilterParameter _parameter=CURRENT_HEALTH _hasMinLimit=true _minLimitIncluded=50", "near"},
      // Sorts. An earlier one decides before a later one.
      {"Group _groups=ENEMY, SortedDistance _targetOrder=FARTHEST", "far side near"},
      {"Group _groups=ENEMY, SortedDistance _useBounds=true", "near side far"},
      {"Group _groups=ENEMY, SortedAngle, SortedDistance _targetOrder=FARTHEST", "far near side"},
      {"Group _groups=ENEMY, SortedParameter _parameter=CURRENT_HEALTH _targetOrder=DECENDING", "near side far"},
      {"Group _groups=ENEMY, SortedTag _priorities=boss||fire, SortedDistance", "near far side"},
      {"Group _groups=ENEMY, SortedTag _priorities=fire|boss, SortedDistance _targetOrder=FARTHEST", "side near far"},
      // Picks
      {"Group _groups=ENEMY, SortedDistance, TakeFirst", "near"},
      {"Group _groups=ENEMY, SortedDistance, TakeFirst _count=2", "near side"},
      {"Group _groups=ENEMY, FilterTag _tags=boss, TakeWeightedRandom _weightParameter=CURRENT_HEALTH _count=3",
       "near near near"},
      {"Group _groups=VEHICLE, TakeWeightedRandom _weightParameter=CURRENT_HEALTH", ""},
      // An interrupt is content with what there is, or begins anew with ranks from 0.
      {"Group _groups=VEHICLE, Interrupt, Group _groups=ENEMY", "crate"},
      {"Group _groups=TILE, FilterRange, Interrupt, Group _groups=ENEMY, SortedDistance", "near side far"},
      {"Group _groups=VEHICLE, Interrupt _targetsAmountToInterrupt=2", ""},
      {"Self, Self, Self, Self, Interrupt _targetsAmountToInterrupt=2, Group _groups=ENEMY, Group _groups=ENEMY, "
       "Group _groups=ENEMY, Group _groups=ENEMY, Group _groups=ENEMY, SortedDistance",
       "near side far"},
  };
  // The last case has ten steps before its sort, more than there are ranks. It works because
  // Interrupt finds one target instead of two and begins anew, so that the five Group steps take
  // ranks 0 to 4 and SortedDistance gets 5.
  for (const auto& [steps, found] : cases) {
    EXPECT_EQ(TestTargets::Names(test.Query(steps).TryGettingTarget(hero)), found) << steps;
  }
  // One warning in all, from the single case with an Event step, since a request made from hero
  // carries no queue.
  EXPECT_EQ(test.TakeLog(), std::vector<std::string>{"EventTargetBehaviourSO requires eventQueue in request to work. "
                                                     "Dev team should help with this"});

  // From a place there is neither a range nor somebody who asks.
  const TargetBehaviourRequest place(*far.Transforms().root);
  // Seen from far itself, far is at 0, near at 17 and side at about 22.4. The absent range lets
  // all three pass.
  EXPECT_EQ(TestTargets::Names(test.Query("Group _groups=ENEMY, FilterRange, SortedDistance").TryGettingTarget(place)),
            "far near side");
  EXPECT_EQ(TestTargets::Names(test.Query("Self").TryGettingTarget(place)), "");
}

TEST_F(TargetBehaviourContainerTest, CriteriaAddUpWithinTheirLimits) {
  EntityController& hero = test.Spawn("hero", EEntityGroup::PLAYER);
  test.Spawn("enemy", EEntityGroup::ENEMY, {0, 0, 5}).SetParameter(EntityParameters::CURRENT_HEALTH, 50);
  // Each criterion is its value divided by its limit, cut off at 1 in either direction, times its
  // weight. Health gives 50 / 100 * 1 = 0.5 and distance 5 / 10 * 2 = 1. FARTHEST negates the
  // distance: -5 / 2 is cut off to -1, and times 3 that is -3. The limit of 0 adds nothing,
  // despite its weight of 9.
  const auto& query = test.QueryOf(R"({"type": "vantor.GroupTargetBehaviourSO", "_groups": ["ENEMY"]},
    {"type": "vantor.SortedMultiCriteriaTargetBehaviourSO", "_criteria": [
      {"targetBehaviour": {"type": "vantor.SortedParameterTargetBehaviourSO", "_parameter": {"_name": "CURRENT_HEALTH"}},
       "weight": 1, "hasNormalizationLimit": true, "normalizationLimit": 100},
      {"targetBehaviour": {"type": "vantor.SortedDistanceTargetBehaviourSO"},
       "weight": 2, "hasNormalizationLimit": true, "normalizationLimit": 10},
      {"targetBehaviour": {"type": "vantor.SortedDistanceTargetBehaviourSO", "_targetOrder": "FARTHEST"},
       "weight": 3, "hasNormalizationLimit": true, "normalizationLimit": 2},
      {"targetBehaviour": {"type": "vantor.SortedDistanceTargetBehaviourSO"},
       "weight": 9, "hasNormalizationLimit": true, "normalizationLimit": 0}]})");
  const auto found = query.TryGettingTargetWithScores(hero);
  ASSERT_EQ(found.size(), 1u);
  // Group takes rank 0 and leaves no score there, so the sum is found at rank 1.
  EXPECT_FLOAT_EQ(found[0].scores.Get(1), 0.5f + 1 - 3);
  EXPECT_EQ(found[0].scores.Get(0), 0);
}

TEST_F(TargetBehaviourContainerTest, ThereAreNineRanks) {
  EntityController& hero = test.Spawn("hero", EEntityGroup::PLAYER);
  // Eight steps before the sort give it rank 8, the last there is; with nine it would need rank 9,
  // and the query throws.
  EXPECT_EQ(TestTargets::Names(
                test.Query("Self, Self, Self, Self, Self, Self, Self, Self, SortedAngle").TryGettingTarget(hero)),
            "hero");
  EXPECT_THROW(test.Query("Self, Self, Self, Self, Self, Self, Self, Self, Self, SortedAngle").TryGettingTarget(hero),
               ArgumentOutOfRangeError);
}

TEST_F(TargetBehaviourContainerTest, WhatIsNoNumberComesFirst) {
  const auto scores = [](float first, float second) {
    TargetOrderScores made;
    made.Set(0, first);
    made.Set(1, second);
    return made;
  };
  // Plain comparison with NaN is false both ways, which std::sort can't work with, as it needs a
  // strict weak ordering. So NaN has to come before any number, even -1e9, and when both have it
  // at the first rank, the lower second score does not win.
  const float none = std::numeric_limits<float>::quiet_NaN();
  EXPECT_TRUE(scores(none, 5) < scores(-1e9f, 0));
  EXPECT_FALSE(scores(-1e9f, 0) < scores(none, 5));
  EXPECT_FALSE(scores(none, 1) < scores(none, 2));
  EXPECT_TRUE(scores(1, 1) < scores(1, 2));
}

TEST_F(TargetBehaviourContainerTest, ATargetIsLookedAtAgain) {
  EntityController& hero = test.Spawn("hero", EEntityGroup::PLAYER);
  hero.SetParameter(EntityParameters::RANGE, 10);
  // Near and next share a place, so sorting by distance ends in a tie.
  EntityController &near = test.Spawn("near", EEntityGroup::ENEMY, {0, 0, 3}),
                   &next = test.Spawn("next", EEntityGroup::ENEMY, {0, 0, 3}),
                   &far = test.Spawn("far", EEntityGroup::ENEMY, {0, 0, 20});
  const auto& inRange = test.Query("FilterRange");
  EXPECT_TRUE(inRange.TryFilterTarget(hero, near));
  EXPECT_FALSE(inRange.TryFilterTarget(hero, far));
  EXPECT_FALSE(test.Query("").TryFilterTarget(hero, near));
  // Of two that are equally good it stays with the one that it gave.
  const auto& nearest = test.Query("Group _groups=ENEMY, SortedDistance");
  EntityController* const found = nearest.TryGettingTarget(hero)[0];
  EXPECT_TRUE(nearest.TryFilterTarget(hero, found));
  // Asked again, the query has to settle the tie in the same way, so the other one is turned down
  // although it is just as near.
  EXPECT_FALSE(nearest.TryFilterTarget(hero, found == &near ? next : near));

  // Taken before the reset. The same entity passed this filter above, but a frame after its reset
  // the old reference no longer does.
  const VersionedEntityController reference = near;
  near.EventDispatcher()->Raise<DoResetEntityEvent>();
  test.Frames(1);
  EXPECT_FALSE(inRange.TryFilterTarget(hero, reference));
}

TEST_F(TargetBehaviourContainerTest, WallsHideTargets) {
  EntityController& hero = test.Spawn<SphereCollider>("hero", EEntityGroup::PLAYER);
  test.Spawn<SphereCollider>("enemy", EEntityGroup::ENEMY, {0, 0, 10});
  const Ref<SceneObject> wall = SceneObject::Create("wall");
  wall->SetLayer(5);
  wall->Add<BoxCollider>();
  const auto& overlapping = test.Query("Group _groups=ENEMY, FilterVisible _cacheLifetime=0.5");
  const auto& obstacles =
      test.Query("Group _groups=ENEMY, FilterVisible _mode=TargetNonOverlapping _layerMask=5 _cacheLifetime=0.5");
  // Moves the wall and asks both queries: what TargetOverlapping finds stands before the comma,
  // and what TargetNonOverlapping finds after it.
  const auto look = [&](float place) {
    wall->Transform().SetPosition({0, 0, place});
    return TestTargets::Names(overlapping.TryGettingTarget(hero)) + "," +
           TestTargets::Names(obstacles.TryGettingTarget(hero));
  };
  // At 5 the wall stands between hero at 0 and enemy at 10, so neither query finds anybody and
  // just the comma is left.
  EXPECT_EQ(look(5), ",");
  EXPECT_EQ(look(50), ",");  // remembered for half a second
  test.Frames(30);
  // The 30 frames have used up the half second, so rays are cast anew, and at 50 the wall is
  // behind the enemy.
  EXPECT_EQ(look(50), "enemy,enemy");
  test.Frames(10);
  // Only 10 frames after that cast the answer still holds, though the wall is back in between. The
  // next 21 make it 31 frames, and the wall counts again.
  EXPECT_EQ(look(5), "enemy,enemy");
  test.Frames(21);
  EXPECT_EQ(look(5), ",");
  // A place has no entity to look from, so the filter drops its target with a warning; one enemy
  // makes one warning.
  EXPECT_EQ(
      TestTargets::Names(overlapping.TryGettingTarget(TargetBehaviourRequest(hero.Transforms().root.operator*()))), "");
  EXPECT_EQ(test.TakeLog(),
            std::vector<std::string>{"For the raycast filter to work, you need to specify the request entity"});
}

TEST_F(TargetBehaviourContainerTest, ComponentsMayRunOnlyNearATarget) {
  // Has to come before the template is loaded, which names this type.
  TypeRegistry::Current().Add<Counter>();
  test.Put("Sleeper.template.json", R"({"components": [
    {"type": "vantor.EntityView", "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": "sleeper", "Group": "ENEMY"}},
    {"type": "Test.EntityHealth", "_updateBehaviours": {"_updateBehaviours": [
      {"type": "vantor.EntityDistanceUpdateBehaviour", "_distance": 10, "_targetBehaviours": {"_targetBehaviours": [
        {"type": "vantor.GroupTargetBehaviourSO", "_groups": ["PLAYER"]}]}}]}}]})");
  test.Mount();
  const auto made = Content::Current().Load<Template>("Sleeper");
  const Ref<Counter> counter = made->Instantiate()->Get<Counter>();
  // Gives the number of updates within a single frame.
  const auto run = [&] {
    counter->updates = 0;
    test.Frames(1);
    return counter->updates;
  };
  // Without a player the query finds nobody, and that stops the updates too.
  EXPECT_EQ(run(), 0);
  // A distance of exactly 10 still counts, while 10.1 below does not.
  EntityController& hero = test.Spawn("hero", EEntityGroup::PLAYER, {0, 0, 10});
  EXPECT_EQ(run(), 1);
  hero.Transforms().root->SetPosition({0, 0, 10.1f});
  EXPECT_EQ(run(), 0);
}

TEST_F(TargetBehaviourContainerTest, AllocatesNothingInTheLongRun) {
  std::vector<EntityController*> heroes;
  for (int i = 0; i < 10; ++i) {
    heroes.push_back(&test.Spawn("hero", EEntityGroup::PLAYER));
    heroes.back()->SetParameter(EntityParameters::RANGE, 50);
  }
  // From the origin the enemy with i = 49 is about 49.3 away and the one with i = 50 about 50.2.
  // So 50 of them are within the range of 50, more than the 20 that TakeFirst needs.
  for (int i = 0; i < 100; ++i) test.Spawn("enemy", EEntityGroup::ENEMY, {static_cast<float>(i), 0, 5});
  // No minimum is given, so it stays 0, which enemies without health still meet.
  const auto& query = test.Query(
      "Group _groups=ENEMY, FilterRange, FilterVisible _cacheLifetime=0.1 _mode=TargetNonOverlapping, "
      "FilterParameter _parameter=CURRENT_HEALTH _hasMinLimit=true, SortedDistance, SortedAngle, TakeFirst _count=20");
  const auto ask = [&] {
    for (int i = 0; i < 20; ++i) {
      // Lets game time pass, so that remembered visibility grows older than its 0.1 seconds within
      // a round and is found out again.
      test.Frames(1);
      for (EntityController* hero : heroes) EXPECT_EQ(query.TryGettingTarget(*hero).size(), 20u);
    }
  };
  // The first round lets the lists and the cache grow; the second has to manage with the memory
  // they hold by then.
  ask();
  EXPECT_EQ(CountAllocations(ask), 0u);
}

}  // namespace
}  // namespace vantor
