/*
 * Spawns entities from small recording components and checks which hooks EntityView calls on them,
 * in what order, and what stays registered afterwards. The recorders write to one static log that
 * a test empties with Take, so each comparison covers only what happened since the last one. A
 * static callback runs after each note, which lets a test end a life or a parent in the middle of
 * a hook. The later tests leave the hooks aside and follow parameter values between a parent and
 * its child. Errors that the engine logs make a test fail unless it clears them itself.
 */
#include "entities/model/EntityView.h"

#include <gtest/gtest.h>

#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// Notes its hooks under its place in the order.
class Recorder : public EntityComponent {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Recorder>().Base<EntityComponent>(); }
  void OnInitialize() override { Note(" begins"); }
  void OnReset(bool isBeingDestroyed) override { Note(isBeingDestroyed ? " ends for good" : " ends"); }
  void OnUpdate() override { Note(" updates"); }
  void OnFixedUpdate() override { Note(" steps"); }
  void OnLateUpdate() override { Note(" follows"); }
  void Note(std::string what) {
    // The 5 cuts off "Test.", so the type "Test.EntityHealth" of an entity "Monster" notes
    // "Monster.EntityHealth begins". A new recorder type needs the same prefix to be readable
    // here.
    log.push_back(Controller().Id() + "." + Type().FullName().substr(5) + what);
    // Runs after the note is stored, so whatever it sets off is logged behind its cause. The
    // string is a reference into the log, which moves when the log grows: callbacks compare it
    // first and act afterwards.
    if (then) then(log.back());
  }
  static inline std::vector<std::string> log;
  static inline std::function<void(const std::string&)> then;
};
// The part of the name after the dot has to stand in the table of OrderedEntityComponents, since
// that gives the place: 0 for this one, 13 for EntityWeapon, 19 for EntityHealth. A name that the
// table lacks would log an error and fail the test.
struct Initializer : Recorder {
  static void Describe(TypeBuilder& type) {
    type.Class<Initializer>("Test.EntityParameterInitializer").Base<Recorder>();
  }
};
struct Weapon : Recorder {
  static void Describe(TypeBuilder& type) { type.Class<Weapon>("Test.EntityWeapon").Base<Recorder>(); }
};
struct Health : Recorder {
  static void Describe(TypeBuilder& type) { type.Class<Health>("Test.EntityHealth").Base<Recorder>(); }
};

using Names = std::vector<std::string>;

class EntityViewTest : public testing::Test {
 protected:
  // The log is static and outlives a test, so notes from an earlier one are dropped here.
  EntityViewTest() { Recorder::log.clear(); }
  ~EntityViewTest() override {
    // The callback holds references to locals of the test body, which are gone by now, while the
    // member test is still to be destroyed and could run hooks.
    Recorder::then = nullptr;
    // The message is only built when the check fails, so an empty log is not indexed.
    EXPECT_EQ(test.log.size(), 0u) << test.log[0].text;
  }
  static Names Take() { return std::exchange(Recorder::log, {}); }

  TestEntities test;
  Ptr<EntityConfigSO> monster = TestEntities::Config("Monster", EEntityGroup::ENEMY, {EntityTags::horde});
};

// The components are added in the reverse of their order, so the expected notes show that the
// table decides and not the order of adding.
TEST_F(EntityViewTest, LivesFromItsObjectsWakingToItsReset) {
  EntityController& controller = test.Spawn<Health, Weapon, Initializer>(monster);
  EXPECT_EQ(Take(), (Names{"Monster.EntityParameterInitializer begins", "Monster.EntityWeapon begins",
                           "Monster.EntityHealth begins"}));
  // Taken while the life lasts, to tell the end of the life from the end of the object further
  // down.
  const VersionedEntityController reference = controller;
  test.Frames();
  EXPECT_EQ(Take(), (Names{"Monster.EntityParameterInitializer updates", "Monster.EntityWeapon updates",
                           "Monster.EntityHealth updates"}));
  EXPECT_EQ(test.entities->GetController(EEntityGroup::ENEMY), &controller);
  controller.EventDispatcher()->Raise<DoResetEntityEvent>();
  EXPECT_EQ(Take(), (Names{"Monster.EntityParameterInitializer ends for good", "Monster.EntityWeapon ends for good",
                           "Monster.EntityHealth ends for good"}));
  // The reset disables and unregisters the entity at once, but the object goes only with the next
  // frame. Until then the reference stays valid, and the later destruction must not end the
  // components a second time.
  EXPECT_FALSE(reference.IsOutdated());
  EXPECT_FALSE(controller.Enabled());
  EXPECT_TRUE(test.entities->GetControllers().IsEmpty());
  test.Frames();
  EXPECT_TRUE(reference.IsOutdated());
  EXPECT_EQ(Take(), Names{});
}

// Ends a life from inside a hook and compares what still runs after that hook. Only components
// that have begun may end, and each of them once.
TEST_F(EntityViewTest, WhatEndsItsLifeStopsWhatIsUnderWay) {
  const auto end = [](EntityController& controller) { controller.EventDispatcher()->Raise<DoResetEntityEvent>(); };
  struct Case {
    std::string when;
    Names after;
  };
  // In the first case two of three components have begun, so two end. In the second all three have
  // begun, and health gets no update but still its end. In the third the reset comes while the
  // life is already ending, so only health is left.
  const Case cases[] = {
      {"Monster.EntityWeapon begins", {"EntityParameterInitializer ends", "EntityWeapon ends"}},  // no health yet
      {"Monster.EntityWeapon updates", {"EntityParameterInitializer ends", "EntityWeapon ends", "EntityHealth ends"}},
      {"Monster.EntityWeapon ends for good", {"EntityHealth ends"}},  // which ends it once more
  };
  for (const Case& one : cases) {
    Recorder::then = [&](const std::string& what) {
      // Looks the entity up because Spawn has not returned yet in the first case. For the third
      // case it has to be still registered while its components end.
      if (what == one.when) end(*test.entities->GetController(monster->Group));
    };
    EntityController& controller = test.Spawn<Initializer, Weapon, Health>(monster);
    // The first case is over after Spawn and the second after the frame; only the third reaches
    // the reset below.
    if (controller.Enabled()) test.Frames();
    if (controller.Enabled()) end(controller);
    const Names log = Take();
    const auto at = std::ranges::find(log, one.when) + 1;
    // Stops the test on a different size, since the loop indexes both lists.
    ASSERT_EQ(static_cast<size_t>(log.end() - at), one.after.size()) << one.when;
    for (size_t i = 0; i < one.after.size(); ++i)
      EXPECT_EQ(at[static_cast<int>(i)], "Monster." + one.after[i] + " for good");
    test.Frames();
    EXPECT_EQ(Take(), Names{});
  }
}

// A wagon below a train begins before the train's own components and ends after them.
TEST_F(EntityViewTest, EntitiesBelowLiveAndEndWithIt) {
  const auto object = SceneObject::CreateAsleep("Train");
  object->Add<Health>();
  object->Add<EntityView>().SetEntityConfig(TestEntities::Config("Train", EEntityGroup::PLAYER));
  const auto wagon = SceneObject::CreateAsleep("Wagon");
  wagon->Transform().SetParent(&object->Transform());
  // Switched off, so that it does not wake by itself: its life has to come from the train's.
  wagon->SetActive(false);
  wagon->Add<Health>();
  wagon->Add<EntityView>().SetEntityConfig(TestEntities::Config("Wagon"));
  // Both objects are built asleep, and nothing is noted before this step lets the train wake with
  // its components and configuration in place.
  object->Transform().SetParent(nullptr);
  EXPECT_EQ(Take(), (Names{"Wagon.EntityHealth begins", "Train.EntityHealth begins"}));
  EXPECT_EQ(test.entities->GetControllers().Count(), 2u);
  object->Get<EntityView>()->EventDispatcher()->Raise<DoResetEntityEvent>();
  EXPECT_EQ(Take(), (Names{"Train.EntityHealth ends for good", "Wagon.EntityHealth ends for good"}));
  EXPECT_TRUE(test.entities->GetControllers().IsEmpty());
}

TEST_F(EntityViewTest, AParentThatEndsAtOnceLeavesNobodyEnabled) {
  // The template names the component only by text, so its type has to be registered before
  // loading.
  TypeRegistry::Current().Add<Health>();
  // The last brace closes the component that this text is pasted into, not the configuration.
  const std::string config = R"("_entityConfig": {"type": "vantor.EntityConfigSO", "Id": "Train"}})";
  test.Put("Train.template.json", R"({"components": [{"type": "Test.EntityHealth"}, {"type": "vantor.PoolableEntity"},
    {"type": "vantor.EntityView", )" + config +
                                      R"(], "children": [{"components": [{"type": "vantor.EntityView",
    "_defaultParentEntityView": "#", )" +
                                      config + "]}]}");
  test.Mount();
  const Ref<SceneObject> train = Content::Current().Load<Template>("Train")->Instantiate();
  const auto view = train->Get<EntityView>();
  const auto wagon = train->Transform().Children()[0]->Owner().Get<EntityView>();
  const auto end = [&] { view->EventDispatcher()->Raise<DoResetEntityEvent>(); };
  // Ends the first life. The train is poolable, so its object remains and can begin another.
  end();
  // The only recorder sits on the train, so this fires only if beginning the wagon begins its
  // parent too. The train then ends while the wagon is still on its way into life.
  Recorder::then = [&](const std::string& what) {
    if (what.ends_with("begins")) end();
  };
  wagon->InitializeEntity();
  EXPECT_TRUE(test.entities->GetControllers().IsEmpty());
  EXPECT_FALSE(wagon->Controller().Enabled());
}

TEST_F(EntityViewTest, DestructionIsNoEndOfALife) {
  const Ref<SceneObject> sleeping = SceneObject::CreateAsleep("Sleeping");
  sleeping->SetActive(false);
  sleeping->Add<Health>();
  auto& view = sleeping->Add<EntityView>();
  view.SetEntityConfig(monster);
  sleeping->Transform().SetParent(nullptr);
  // The object is inactive and does not wake, so the life is begun by hand.
  view.InitializeEntity();
  const VersionedEntityController first = view.Controller(), second = test.Spawn<Health>(monster);
  Take();
  const Ptr<EntityView> memory(&view);  // as the engine keeps it while hooks run
  // Leaves the registry at once, with one entity of two remaining, and without an end for the
  // components.
  DestroyNow(sleeping);
  EXPECT_EQ(test.entities->GetControllers().Count(), 1u);
  // Takes effect only with the frame, so this entity still updates once. That update is the single
  // note expected below.
  Destroy(Ref<SceneObject>(&second->View()->Owner()));
  test.Frames();
  EXPECT_TRUE(first.IsOutdated());
  EXPECT_TRUE(second.IsOutdated());
  EXPECT_TRUE(test.entities->GetControllers().IsEmpty());
  EXPECT_EQ(Take(), (Names{"Monster.EntityHealth updates"}));
}

struct BrokenTrait : ATraitDefinition {
  struct Targets : ATraitTargets {
    // Throws whenever the trait looks for its targets.
    std::span<EntityController* const> Find() override { throw InvalidOperationError("broken"); }
  };
  Ptr<ATraitTargets> MakeTargets(EntityController&) const override { return New<Targets>(); }
};

// The exception is logged and goes no further: the components still end, the entity is
// unregistered and its traits are removed.
TEST_F(EntityViewTest, ALifeEndsThoughItsTraitsFail) {
  EntityController& controller = test.Spawn<Health>(monster);
  controller.Model().Traits().CreateTrait(*New<BrokenTrait>(), "broken");
  controller.EventDispatcher()->Raise<DoResetEntityEvent>();
  EXPECT_TRUE(test.Logged("InvalidOperationError: broken", LogKind::Exception));
  EXPECT_EQ(Take(), (Names{"Monster.EntityHealth begins", "Monster.EntityHealth ends for good"}));
  EXPECT_TRUE(test.entities->GetControllers().IsEmpty());
  EXPECT_TRUE(controller.Model().Traits().Traits().empty());
  // The exception was expected; left in the log it would fail the fixture's check.
  test.log.clear();
}

// An inherited parameter is taken over from the parent, while a synced one passes changes both
// ways until the link is cut.
TEST_F(EntityViewTest, ChildrenFollowTheirParent) {
  const auto config = TestEntities::Config("Wagon");
  config->InheritedParameters = {EntityParameters::DAMAGE};
  config->SyncParameters = {EntityParameters::CURRENT_HEALTH};
  EntityController &train = test.Spawn<Health>(monster), &other = test.Spawn<Health>(monster);
  EntityController& wagon = test.Spawn<Health>(config);
  train.SetParameter(EntityParameters::DAMAGE, 7);
  train.SetParameter(EntityParameters::CURRENT_HEALTH, 100);
  wagon.View()->SetParent(&train);
  EXPECT_EQ(wagon.GetParameterValue(EntityParameters::DAMAGE), 7);
  // 100 - 30 = 70 has to arrive at the train, though the change was made on the wagon.
  wagon.AddParameter(EntityParameters::CURRENT_HEALTH, -30);
  EXPECT_EQ(train.GetParameterValue(EntityParameters::CURRENT_HEALTH), 70);
  // Changes only the modified value: both show 60 over a base of 70, and the frame below brings
  // them back to 70.
  train.ModifyParameter(EntityParameters::CURRENT_HEALTH, 60);
  EXPECT_EQ(wagon.GetParameterValue(EntityParameters::CURRENT_HEALTH), 60);
  EXPECT_EQ(wagon.GetParameterValue(EntityParameters::CURRENT_HEALTH, EEntityParameterMode::Base), 70);
  test.Frames();  // effects leave alone what follows a parent
  EXPECT_EQ(wagon.GetParameterValue(EntityParameters::CURRENT_HEALTH), 70);
  // The wagon takes the other's health, which is 0, and no longer hears of the first train's 50.
  wagon.View()->SetParent(&other);
  EXPECT_EQ(wagon.GetParameterValue(EntityParameters::CURRENT_HEALTH), 0);
  train.SetParameter(EntityParameters::CURRENT_HEALTH, 50);
  EXPECT_EQ(wagon.GetParameterValue(EntityParameters::CURRENT_HEALTH), 0);
  EXPECT_FALSE(train.GetParameter(EntityParameters::CURRENT_HEALTH)->SyncedWithChildren());
  // The end of a life cuts the link just as a change of parent does.
  wagon.EventDispatcher()->Raise<DoResetEntityEvent>();
  EXPECT_FALSE(other.GetParameter(EntityParameters::CURRENT_HEALTH)->SyncedWithChildren());
}

// As a train that wears armour: every hit on a wagon counts the same.
TEST_F(EntityViewTest, WhatTheParentMakesOfAChangeHoldsForItsChildToo) {
  const auto config = TestEntities::Config("Wagon");
  config->SyncParameters = {EntityParameters::CURRENT_HEALTH};
  EntityController &train = test.Spawn<Health>(monster), &wagon = test.Spawn<Health>(config);
  train.SetParameter(EntityParameters::CURRENT_HEALTH, 100);
  wagon.View()->SetParent(&train);
  // The mean of old and wanted value halves each hit. From 100 the wagon asks for 90 and the train
  // makes it 95; then 85 becomes 90 and 80 becomes 85. The wagon has to take the train's result,
  // not keep its own.
  const auto halve = [](EEntityParameterMode, const ParameterChangeInfo&, float previous, float& value) {
    value = (previous + value) / 2;
  };
  train.Model().Parameters().AddValidator(EntityParameters::CURRENT_HEALTH, halve);
  for (const float left : {95.0f, 90.0f, 85.0f}) {
    wagon.AddParameter(EntityParameters::CURRENT_HEALTH, -10);
    EXPECT_EQ(train.GetParameterValue(EntityParameters::CURRENT_HEALTH), left);
    EXPECT_EQ(wagon.GetParameterValue(EntityParameters::CURRENT_HEALTH), left);
  }
}

TEST_F(EntityViewTest, WhoeverHearsOfAParentMayTakeItAwayAgain) {
  const auto config = TestEntities::Config("Wagon");
  config->SyncParameters = {EntityParameters::CURRENT_HEALTH};
  EntityController &train = test.Spawn<Health>(monster), &wagon = test.Spawn<Health>(config);
  train.SetParameter(EntityParameters::CURRENT_HEALTH, 100);
  // Linking copies the 100 to the wagon, which calls this while SetParent is still running. The
  // inner call removes the parent, and the outer one must not leave either side marked as synced.
  wagon.Model().Parameters().Subscribe(EntityParameters::CURRENT_HEALTH,
                                       [&](const EntityParameterDTO&) { wagon.View()->SetParent(nullptr); });
  wagon.View()->SetParent(&train);
  EXPECT_FALSE(wagon.GetParameter(EntityParameters::CURRENT_HEALTH)->SyncedWithParent());
  EXPECT_FALSE(train.GetParameter(EntityParameters::CURRENT_HEALTH)->SyncedWithChildren());
}

TEST_F(EntityViewTest, ParametersWithoutANameAreNotKeptEqual) {
  const auto config = TestEntities::Config("Wagon");
  // The nameless one comes first, to show that it is reported and skipped while health behind it
  // is still synced.
  config->SyncParameters = {EntityParameter(), EntityParameters::CURRENT_HEALTH};
  EntityController &train = test.Spawn<Health>(monster), &wagon = test.Spawn<Health>(config);
  train.SetParameter(EntityParameters::CURRENT_HEALTH, 100);
  wagon.View()->SetParent(&train);
  EXPECT_EQ(wagon.GetParameterValue(EntityParameters::CURRENT_HEALTH), 100);
  wagon.View()->SetParent(nullptr);
  EXPECT_TRUE(test.Logged("Invalid parameter", LogKind::Error));
  test.log.clear();
}

TEST_F(EntityViewTest, EventsWaitForItsNextLife) {
  EntityController& controller = test.Spawn<Health>(monster);
  std::string heard;
  controller.AddListener<DoInteractEntityEvent>([&](const auto&) { heard += "touched "; });
  controller.Raise(DoInteractEntityEvent());
  EXPECT_EQ(std::exchange(heard, {}), "touched ");
  controller.EventDispatcher()->Raise<DoResetEntityEvent>();
  // The controller can still be used, as its object lasts until the next frame, but the listener
  // hears nothing once the life is over.
  controller.Raise(DoInteractEntityEvent());
  EXPECT_EQ(heard, "");
}

}  // namespace
}  // namespace vantor
