/*
 * Runs the service in a small test world: entities are spawned, frames are stepped, and counts,
 * events and the log are compared. Stepper counts the steps it gets, and the fixture's Spawn puts
 * one into a template with the update behaviours of the case. The fixture demands an empty log at
 * the end of each test, so tests that make the service speak clear it themselves.
 */
#include "entities/model/EntityService.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/picture/ShaderValues.h"
#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/EntityUpdater.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// Counts its steps.
class Stepper : public EntityComponent {
 public:
  // The name given here is the one that the JSON in Spawn uses as the component's type.
  static void Describe(TypeBuilder& type) { type.Class<Stepper>("Test.EntityMovement").Base<EntityComponent>(); }
  void OnUpdate() override { ++updates; }
  void OnFixedUpdate() override { ++fixedUpdates; }
  void OnLateUpdate() override { ++lateUpdates; }
  int updates = 0, fixedUpdates = 0, lateUpdates = 0;
};

class EntityServiceTest : public testing::Test {
 protected:
  // The text is read only when the check fails, and then there is a first entry.
  ~EntityServiceTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }
  // An entity whose view and component have these update behaviours.
  Ref<Stepper> Spawn(const std::string& ofView, const std::string& ofComponent) {
    TypeRegistry::Current().Add<Stepper>();
    // Each call gets a new name, because templates are loaded by name and one test can spawn
    // several with different behaviours.
    const std::string name = "Stepper" + std::to_string(++_spawned);
    test.Put(
        name + ".template.json", R"({"components": [{"type": "Test.EntityMovement", "_updateBehaviours":
      {"_updateBehaviours": [)" + ofComponent +
                                     R"(]}}, {"type": "vantor.EntityView", "_updateBehaviours":
      {"_updateBehaviours": [)" + ofView +
                                     R"(]}, "_entityConfig": {"type": "vantor.EntityConfigSO", "Id": "Stepper"}}]})");
    test.Mount();
    return Content::Current().Load<Template>(name)->Instantiate()->Get<Stepper>();
  }

  TestEntities test;
  int _spawned = 0;
};

TEST_F(EntityServiceTest, APauseStopsEntitiesAndTheirClock) {
  const Ref<Stepper> stepper = Spawn("", "");
  std::vector<float> intervals;
  test.entities->OnInterval.Add([&](float seconds) { intervals.push_back(seconds); });
  test.Frames(6);  // of 0.02 s
  // Six frames make 0.12 s, so the interval of 0.1 s has passed once. The listener gets the length
  // of the interval, not the time that went by.
  EXPECT_EQ(intervals, (std::vector<float>{0.1f}));
  EXPECT_EQ(stepper->updates, 6);
  EXPECT_FLOAT_EQ(test.simulation->SimulationTime(), 0.12f);
  const auto pause = test.simulation->Pause();
  test.Frames(6);
  EXPECT_EQ(stepper->updates, 6);
  EXPECT_EQ(test.simulation->SimulationFrame(), 6);
  pause->Dispose();
  // The six paused frames are not made up for: one more frame gives the seventh update, not the
  // thirteenth.
  test.Frames();
  EXPECT_EQ(stepper->updates, 7);
}

TEST_F(EntityServiceTest, BehavioursTellInWhichStepsAComponentTakesPart) {
  const auto behaviour = [](const std::string& type, const std::string& fields = "",
                            const std::string& step = "Frame") {
    return R"({"type": "vantor.)" + type + R"(", "_updateType": ")" + step + "\"" + fields + "}";
  };
  const std::string fixed = behaviour("UpdateBehaviourSO", "", "FixedStep"),
                    late = behaviour("UpdateBehaviourSO", "", "LateFrame");
  struct Case {
    std::string ofView, ofComponent;
    int updates, fixedUpdates, lateUpdates;
  };
  // The frame step runs unless a behaviour holds it back; the fixed and late steps run only when
  // view and component both name them. A limit of 2.5 lets 3 updates through, as 2 is still below
  // it. The 30 frames make 0.6 s: a delay of 0.195 s takes up 10 of them and leaves 20, and an
  // interval of 0.05 s is reached in every third, which gives 10. In the last case 10 frames would
  // agree, but the limit ends it at 4.
  const Case cases[] = {
      {"", "", 30, 0, 0},
      {"", fixed, 30, 0, 0},
      {fixed, fixed, 30, 30, 0},
      {late + "," + fixed, late, 30, 0, 30},
      {"", "null", 30, 0, 0},
      {"", behaviour("LimitedUpdateBehaviourSO", R"(, "_numberOfUpdates": 2.5)"), 3, 0, 0},
      {behaviour("NeverUpdateBehaviourSO"), "", 0, 0, 0},
      {"", behaviour("FramesUpdateBehaviourSO", R"(, "_numberOfFrames": 3)"), 10, 0, 0},
      {"", behaviour("DelayUpdateBehaviour", R"(, "_delayInSeconds": 0.195)"), 20, 0, 0},
      {"", behaviour("FixedUpdateBehaviourSO", R"(, "_updateIntervalInSeconds": 0.05)"), 10, 0, 0},
      // The second is asked only when the first agrees.
      {"",
       behaviour("FramesUpdateBehaviourSO", R"(, "_numberOfFrames": 3)") + "," +
           behaviour("LimitedUpdateBehaviourSO", R"(, "_numberOfUpdates": 4)"),
       4, 0, 0},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.ofView + " " + one.ofComponent);
    // Each case has its own stepper with counts from 0, though those of earlier cases are still in
    // the same scene.
    const Ref<Stepper> stepper = Spawn(one.ofView, one.ofComponent);
    test.Frames(30);
    EXPECT_EQ(stepper->updates, one.updates);
    EXPECT_EQ(stepper->fixedUpdates, one.fixedUpdates);
    EXPECT_EQ(stepper->lateUpdates, one.lateUpdates);
  }
}

TEST_F(EntityServiceTest, FindsTheLiving) {
  EntityController& rat = test.Spawn<>(TestEntities::Config("Rat", EEntityGroup::ENEMY, {EntityTags::horde}));
  EntityController& king =
      test.Spawn<>(TestEntities::Config("King", EEntityGroup::ENEMY, {EntityTags::horde, EntityTags::boss}));
  test.Spawn<>(TestEntities::Config("Rock"));
  EXPECT_EQ(test.entities->GetControllers().Count(), 3u);
  EXPECT_EQ(test.entities->GetControllers(EEntityGroup::ENEMY).Count(), 2u);
  EXPECT_EQ(test.entities->GetControllers(EntityTags::boss).Count(), 1u);
  EXPECT_EQ(test.entities->GetController(EntityControllerRequest().ConfigId("Rat")), &rat);
  EXPECT_EQ(test.entities->GetController(EntityControllerRequest(EEntityGroup::ENEMY).Tag(EntityTags::boss)), &king);
  EXPECT_EQ(test.entities->GetController(EEntityGroup::TILE), nullptr);
  // Rat and King both match. The one that was spawned first is returned, along with the warning
  // that the next check looks for.
  EXPECT_EQ(test.entities->GetController(EntityTags::horde), &rat);
  EXPECT_TRUE(test.Logged("Multiple controllers found for request", LogKind::Warning));
  test.log.clear();
  // Who comes or goes meanwhile is not met.
  int met = 0;
  for (EntityController& entity : test.entities->GetControllers(EntityTags::horde)) {
    ++met;
    EXPECT_EQ(&entity, &rat);
    // King goes before its turn, and the new Rat isn't part of this walk, so the body runs once.
    // Afterwards the old and the new Rat are left, which makes 2.
    king.EventDispatcher()->Raise<DoResetEntityEvent>();
    test.Spawn<>(TestEntities::Config("Rat", EEntityGroup::ENEMY, {EntityTags::horde}));
  }
  EXPECT_EQ(met, 1);
  EXPECT_EQ(test.entities->GetControllers(EntityTags::horde).Count(), 2u);
}

TEST_F(EntityServiceTest, ThePlayerComesAndGoes) {
  std::string heard;
  test.bus->AddListener<PlayerEntitySpawnedEvent>(
      [&](const auto& event) { heard += event.playerEntity.Id() + " comes "; });
  test.bus->AddListener<PlayerEntityDestroyedEvent>([&](const auto&) { heard += "is gone "; });
  // There is no player yet, so this must raise nothing, just like the second call with the same
  // train below.
  test.entities->SetPlayerEntity(nullptr);
  EntityController& train = test.Spawn<>(TestEntities::Config("Train", EEntityGroup::PLAYER));
  test.entities->SetPlayerEntity(&train);
  test.entities->SetPlayerEntity(&train);
  EXPECT_EQ(test.entities->TryGettingPlayerEntity(), &train);
  // As the player's own component does it.
  train.AddListener<DoResetEntityEvent>([&](const auto&) { test.entities->SetPlayerEntity(nullptr); });
  // The reset calls SetPlayerEntity, which raises the reset again, and that calls it once more.
  // The round ends there because the catalogue no longer has a player, so "is gone" is heard once.
  train.EventDispatcher()->Raise<DoResetEntityEvent>();
  EXPECT_EQ(heard, "Train comes is gone ");
  EXPECT_FALSE(train.Enabled());
  EXPECT_EQ(test.entities->TryGettingPlayerEntity(), nullptr);
}

TEST_F(EntityServiceTest, EntitiesOutliveTheirService) {
  const Ref<Stepper> stepper = Spawn("", "");
  test.entities->SetPlayerEntity(&stepper->Controller());
  test.entities->ResetService();
  test.Frames();
  // The entity is still there, but a stopped updater gives it no step.
  EXPECT_EQ(stepper->updates, 0);
  // A second service starts in the same world. It must find the one updater instead of making
  // another, and get the player and the living from its catalogue.
  const auto next = New<EntityService>();
  test.Await(next->AsyncInit());
  test.log.clear();
  EXPECT_EQ(SceneWorld::Current().FindAll<EntityUpdater>().size(), 1u);
  EXPECT_EQ(next->TryGettingPlayerEntity(), &stepper->Controller());
  test.Frames();
  // The count goes from 0 to 1, so the entity is updated once in a frame and not by both services.
  EXPECT_EQ(stepper->updates, 1);
  stepper->EventDispatcher()->Raise<DoResetEntityEvent>();
  EXPECT_TRUE(next->GetControllers().IsEmpty());
}

// Gives 1 DAMAGE to whichever entity asks, so the sums below show whether and when the reward was
// added.
struct Road : Shared, ITrainRoadRewards {
  std::vector<EntityParameterBaseValue> RewardsFor(const EntityController&) override {
    return {{EntityParameters::DAMAGE, 1}};
  }
};
struct First : EntityComponent {
  static void Describe(TypeBuilder& type) {
    type.Class<First>("Test.EntityParameterInitializer").Base<EntityComponent>();
  }
  void OnInitialize() override { Controller().SetParameter(EntityParameters::DAMAGE, 10); }
};
struct Second : EntityComponent {
  static void Describe(TypeBuilder& type) { type.Class<Second>("Test.EntityWeapon").Base<EntityComponent>(); }
  // Keeps what the parameter holds at this moment, which shows what has run before this component.
  void OnInitialize() override { damage = Controller().GetParameterValue(EntityParameters::DAMAGE); }
  float damage = 0;
};

TEST_F(EntityServiceTest, ItsResetInTheMiddleOfAnUpdateEndsThat) {
  const Ref<Stepper> stepper = Spawn("", "");
  // The effect below changes DAMAGE while the effects are counted. The reset thus comes before
  // Stepper has its turn, and its updates stay 0 through all ten rounds.
  stepper->Model().Parameters().Subscribe(EntityParameters::DAMAGE,
                                          [&](const auto&) { test.entities->ResetService(); });
  stepper->Model().Effects().AddEffect(
      New<Effect>(EffectDefinition::Create(EffectId::CreateCustom(), "growing")
                      .Modifier(ParameterModifierDefinition().Target(EntityParameters::DAMAGE).Add(1)),
                  stepper->Controller()));
  for (int i = 0; i < 10; ++i) {  // some of them would tell of the interval
    test.Frames();
    // The listener has stopped the updater in the frame before, so each round has to start the
    // service anew.
    test.Await(test.entities->AsyncInit());
  }
  EXPECT_EQ(stepper->updates, 0);
  // An empty text stands for any message here, so what counts is the kind.
  EXPECT_FALSE(test.Logged("", LogKind::Exception));
  test.log.clear();
}

TEST_F(EntityServiceTest, RewardsOfTheRoadComeOnTopOfFirstValues) {
  const auto road = New<Road>();
  test.entities->SetTrainRoad(Ref<ITrainRoadRewards>(road));
  // SetTrainRoad has told the log of the road, which the fixture would count as a failure.
  test.log.clear();
  const auto config = TestEntities::Config("Wagon");
  // Second stands first in the list and still reads 11: the 10 of First and the 1 of the road are
  // there before it initializes. Without First the reward is added to 0, which gives 1.
  EXPECT_EQ((test.Spawn<Second, First>(config).GetEntityComponent<Second>()->damage), 11);
  EXPECT_EQ(test.Spawn<Second>(config).GetEntityComponent<Second>()->damage, 1);
}

TEST_F(EntityServiceTest, AFrameAllocatesNothing) {
  const auto config = TestEntities::Config("Rat");
  // One definition is shared by the effects of all 50 rats, and its two modifiers keep the
  // counting of parameters at work during the measured frames.
  const auto burning = New<EffectDefinition>(
      EffectDefinition::Create(EffectId::CreateCustom(), "burning")
          .Modifier(ParameterModifierDefinition().Target(EntityParameters::CURRENT_HEALTH).Add(-1))
          .Modifier(ParameterModifierDefinition::Modify(EntityParameters::MAX_SPEED).Add(-1)));
  for (int i = 0; i < 50; ++i) {
    EntityController& rat = test.Spawn<Stepper>(config);
    rat.Model().Effects().AddEffect(New<Effect>(burning, rat));
  }
  // These frames let the lists grow to the size they need, so that the five measured ones can use
  // the same memory again.
  test.Frames(3);
  EXPECT_EQ(CountAllocations([&] { test.Frames(5); }), 0u);
}

}  // namespace
}  // namespace vantor
