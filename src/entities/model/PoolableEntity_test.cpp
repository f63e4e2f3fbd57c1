/*
 * Tests that a pooled entity is reused without traces of its former life. The fixture mounts a Rat
 * template, sets up its pool and offers Spawn and End for one life. Body, a component on each Rat,
 * lets a test run code in the middle of a birth or an end through two static hooks. Versioned
 * controllers tell one life of the same object from the next.
 */
#include "entities/model/PoolableEntity.h"

#include <gtest/gtest.h>

#include "assets/pools/ObjectPoolingManager.h"
#include "assets/pools/PoolableAssetReference.h"
#include "engine/base/Allocations.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// Calls back from its hooks.
class Body : public EntityComponent {
 public:
  // The name must match the component type in the Rat template, which is how a Body gets onto each
  // Rat.
  static void Describe(TypeBuilder& type) { type.Class<Body>("Test.EntityHealth").Base<EntityComponent>(); }
  void OnInitialize() override {
    if (onInitialize) onInitialize(*this);
  }
  void OnReset(bool isBeingDestroyed) override {
    // Going back to the pool resets the components but destroys nothing.
    EXPECT_FALSE(isBeingDestroyed);
    if (onReset) onReset(*this);
  }
  void OnTarget(const DoSetTargetEntityEvent&) {}
  void OnChange(const EntityParameterDTO&) {}
  void Validate(EEntityParameterMode, const ParameterChangeInfo&, float, float&) {}
  // Static because the template creates the bodies and a test has none at hand beforehand. One
  // hook therefore serves every Body, and either may be empty.
  static inline std::function<void(Body&)> onInitialize, onReset;
};

class PoolableEntityTest : public testing::Test {
 protected:
  // The type and the assets have to be there before the pool is initialized, since its config
  // names the Rat prefab and the prefab names Body.
  PoolableEntityTest() {
    TypeRegistry::Current().Add<Body>();
    test.Put("Rat.template.json", R"({"name": "Rat", "components": [{"type": "Test.EntityHealth"},
      {"type": "vantor.EntityView", "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": "Rat", "Group": "ENEMY",
        "Tags": ["horde"], "SyncParameters": [{"_name": "MAX_SPEED"}]}}, {"type": "vantor.PoolableEntity"}]})");
    test.Put(
        "PoolServiceConfig.asset.json",
        R"({"type": "PoolingSystem.PoolServiceConfig", "PoolConfigs": [{"prefab": "Rat", "preLoadAddressable": true}]})");
    test.Mount();
    Serve<ManagersLocatorService>(test);
    test.Await(SceneObject::Create("Pools")->Add<ObjectPoolingManager>().InitializePools());
  }
  ~PoolableEntityTest() override {
    // The hooks hold references to locals of a test, so they must not outlive it.
    Body::onInitialize = Body::onReset = nullptr;
    // Errors that were only logged fail the test as well. The message reads log[0] only when the
    // check fails, and then there is an entry.
    EXPECT_EQ(test.log.size(), 0u) << test.log[0].text;
  }
  EntityController* Spawn() {
    const Ref<SceneObject> object = test.Await(rats.TryGet({}, {}));
    // Null when the pool gave no object, as happens when the entity ended during its own birth.
    return object ? &object->Get<EntityView>()->Controller() : nullptr;
  }
  static void End(EntityController& entity) { entity.EventDispatcher()->Raise<DoResetEntityEvent>(); }

  TestEntities test;
  const PoolableAssetReference rats{AssetReference("Rat")};
};

// What is done to one life of an entity, and must not show in the next.
TEST_F(PoolableEntityTest, EachLifeBeginsAnew) {
  const EffectId id = EffectId::CreateCustom();
  // Runs one update after adding the effect, so that it has had the chance to act on the values
  // before the life ends.
  const auto effect = [id](EntityController& rat, ParameterModifierDefinition modifier) {
    rat.Model().Effects().AddEffect(New<Effect>(EffectDefinition::Create(id, "effect").Modifier(modifier), rat));
    rat.Model().UpdateEffects(0.1f);
  };
  // Rat takes MAX_SPEED from its parent. The train's 9 must neither stay with the next rat nor be
  // changed by it.
  EntityController& train = test.Spawn<Body>(TestEntities::Config("Train"));
  train.SetParameter(EntityParameters::MAX_SPEED, 9);
  const std::pair<const char*, std::function<void(EntityController&)>> cases[] = {
      {"nothing", [](auto&) {}},
      {"id", [](auto& rat) { rat.Model().SetCustomConfigId("King"); }},
      {"tags", [](auto& rat) { rat.Tags().Add(EntityTags::boss); }},
      {"values", [](auto& rat) { rat.AddParameter(EntityParameters::DAMAGE, 5); }},
      {"first values", [](auto& rat) { rat.InitializeParameter(EntityParameters::DAMAGE, 5); }},
      {"modified values", [](auto& rat) { rat.ModifyParameter(EntityParameters::DAMAGE, 5); }},
      {"an effect that lasts",
       [&](auto& rat) { effect(rat, ParameterModifierDefinition::Modify(EntityParameters::DAMAGE).Add(5)); }},
      {"an effect on base values",
       [&](auto& rat) {
         effect(rat, ParameterModifierDefinition()
                         .Target(EntityParameters::DAMAGE)
                         .Add(5)
                         .Frequency(EValueUpdateFrequency::PerSecond));
       }},
      {"a parent", [&](auto& rat) { rat.View()->SetParent(&train); }},
      {"a pending event", [](auto& rat) { rat.Raise(DoInteractEntityEvent()); }},
  };
  // Counts the lives of the one rat that the pool hands out again and again: version 0 in the
  // first case, 1 in the second, and 9 in the tenth.
  int version = 0;
  VersionedEntityController last;
  for (const auto& [name, act] : cases) {
    SCOPED_TRACE(name);
    EntityController& rat = *Spawn();
    // The first round has no former life to compare with. From the second on it must be the same
    // object, or the checks below would only look at a fresh one.
    if (last.Entity()) EXPECT_EQ(last.Entity(), &rat);
    // Holds for the empty handle of the first round too. Later the handle stems from the life
    // before, whose version has passed.
    EXPECT_TRUE(last.IsOutdated());
    EXPECT_EQ(rat.Model().Version(), version++);
    EXPECT_TRUE(rat.Enabled());
    EXPECT_TRUE(rat.IsPoolable());
    EXPECT_EQ(test.entities->GetController(EEntityGroup::ENEMY), &rat);
    EXPECT_EQ(rat.Id(), "Rat");
    EXPECT_FALSE(rat.Tags().Contains(EntityTags::boss));
    EXPECT_TRUE(rat.Tags().Contains(EntityTags::horde));
    EXPECT_TRUE(rat.Model().Effects().IsEmpty());
    // An entity without a parent names itself as its parent.
    EXPECT_EQ(rat.View()->Parent().Get(), &rat);
    EXPECT_EQ(rat.GetParameterValue(EntityParameters::DAMAGE), 0);
    EXPECT_EQ(rat.GetParameterValue(EntityParameters::MAX_SPEED), 0);
    EXPECT_EQ(rat.InitializeParameter(EntityParameters::DAMAGE, 2)->BaseValue(), 2);

    last = rat;
    act(rat);
    const float damage = rat.GetParameterValue(EntityParameters::DAMAGE, EEntityParameterMode::Base);
    End(rat);
    // The version moves on at the next birth, not at the end, so handles to the dead one hold
    // until the pool gives it out again.
    EXPECT_FALSE(last.IsOutdated());
    EXPECT_FALSE(rat.Enabled());
    EXPECT_FALSE(rat.View()->Owner().IsActive());
    // What shows its death can still read them.
    EXPECT_EQ(rat.GetParameterValue(EntityParameters::DAMAGE, EEntityParameterMode::Base), damage);
  }
  EXPECT_EQ(train.GetParameterValue(EntityParameters::MAX_SPEED), 9);
}

// The rider took 9 from the rat as its child. When the rat is reborn, the tie must be cut both
// ways: the rat's 5 doesn't reach the rider, and the rider's 7 doesn't reach the rat.
TEST_F(PoolableEntityTest, ItsNextLifeIsNoParent) {
  const auto config = TestEntities::Config("Rider");
  config->SyncParameters = {EntityParameters::MAX_SPEED};
  EntityController &rat = *Spawn(), &rider = test.Spawn<>(config);
  rat.SetParameter(EntityParameters::MAX_SPEED, 9);
  rider.View()->SetParent(&rat);
  End(rat);
  // Without the same object in a second life the checks below would prove nothing.
  ASSERT_EQ(Spawn(), &rat);
  rat.SetParameter(EntityParameters::MAX_SPEED, 5);
  EXPECT_EQ(rider.GetParameterValue(EntityParameters::MAX_SPEED), 9);
  rider.SetParameter(EntityParameters::MAX_SPEED, 7);
  EXPECT_EQ(rat.GetParameterValue(EntityParameters::MAX_SPEED), 5);
}

TEST_F(PoolableEntityTest, ItsPoolHasItBackWhenItsEndIsOver) {
  EntityController* rat = Spawn();
  Ref<SceneObject> next;
  Body::onReset = [&](Body&) {
    Body::onReset = nullptr;
    // Asks the pool for a rat while the first is still in its reset. The pool must not yet have
    // that one to give.
    next = rats.TryGet({}, {}).Result();
  };
  End(*rat);
  ASSERT_TRUE(next);
  EXPECT_NE(&next->Get<EntityView>()->Controller(), rat);
  // The other rat is still out, held by next, so the one whose end is now over is handed out.
  EXPECT_EQ(Spawn(), rat);
}

TEST_F(PoolableEntityTest, WhatHangsOnItGoesBackToo) {
  EntityController &king = *Spawn(), &rider = *Spawn(), &flea = *Spawn();
  // Builds a chain of transforms, king over rider over flea, without setting entity parents.
  // Ending the king has to reach the flea two levels down.
  rider.View()->Transform().SetParent(&king.View()->Transform());
  flea.View()->Transform().SetParent(&rider.View()->Transform());
  End(king);
  EXPECT_TRUE(test.entities->GetControllers().IsEmpty());
  // The one view left is the king's own. The others must have left its tree, or they would come
  // along when the king is handed out again.
  EXPECT_TRUE(king.View()->Owner().GetAllInChildren<EntityView>(true).size() == 1);
  for (int i = 0; i < 3; ++i) EXPECT_NE(Spawn(), nullptr);
  EXPECT_EQ(test.entities->GetControllers().Count(), 3u);
  // Each was at version 0 and is now at 1, which adds up to 3. If the pool had made a new object
  // in place of one of them, that one would still be at 0.
  EXPECT_EQ(king.Model().Version() + rider.Model().Version() + flea.Model().Version(), 3);  // each lives anew
}

// An end raised from within OnInitialize must leave no entity in the service and give the caller
// none. Alternating such births with ordinary lives shows that the pool is still usable
// afterwards.
TEST_F(PoolableEntityTest, OneThatDiesAtItsBirthIsNobodys) {
  for (int life = 0; life < 3; ++life) {
    Body::onInitialize = [](Body& body) { End(body.Controller()); };
    EXPECT_EQ(Spawn(), nullptr);
    EXPECT_TRUE(test.entities->GetControllers().IsEmpty());
    Body::onInitialize = nullptr;
    EntityController* rat = Spawn();
    EXPECT_TRUE(rat->Enabled());
    // Ends it through the component this time, the way that a user of the pool does.
    rat->View()->Get<PoolableEntity>()->Release();
    EXPECT_FALSE(rat->Enabled());
  }
}

// With what the components of a fighter do; only each effect on it is an object of its own.
TEST_F(PoolableEntityTest, ALifeAllocatesNothing) {
  Body::onInitialize = [&](Body& body) {
    body.Controller().AddListener(&body, &Body::OnTarget);
    body.Controller().InitializeParameter(EntityParameters::CURRENT_HEALTH, 100);
    body.Model().Parameters().Subscribe(EntityParameters::CURRENT_HEALTH, {&body, &Body::OnChange});
    body.Model().Parameters().AddValidator(EntityParameters::CURRENT_HEALTH, {&body, &Body::Validate});
  };
  // Undoes everything that the other hook set up. A listener or validator left behind would add up
  // with each life and need memory.
  Body::onReset = [&](Body& body) {
    body.Controller().RemoveListener(&body, &Body::OnTarget);
    body.Model().Parameters().Unsubscribe(EntityParameters::CURRENT_HEALTH, {&body, &Body::OnChange});
    body.Model().Parameters().RemoveValidator(EntityParameters::CURRENT_HEALTH, {&body, &Body::Validate});
  };
  const auto live = [&] {
    const Ref<SceneObject> object = rats.TryGet({}, {}).Result();
    EntityController& rat = object->Get<EntityView>()->Controller();
    // Reaches OnTarget, and the next line takes 10 from the health of 100, so that the listeners
    // are used and not just registered.
    rat.Raise(DoSetTargetEntityEvent{rat, {}});
    rat.AddParameter(EntityParameters::CURRENT_HEALTH, -10);
    End(rat);
  };
  // Lets pools and containers grow to the size they need. Only the life after these is counted.
  for (int i = 0; i < 3; ++i) live();
  test.Frames(2);
  EXPECT_EQ(CountAllocations(live), 0u);
}

}  // namespace
}  // namespace vantor
