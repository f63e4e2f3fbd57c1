/*
 * Drives spawners by direct calls, through the SpawningController and by frames. The fixture
 * offers two enemy templates, Rat and Bat, in pools. Spawner builds a spawner with the tag that
 * requests are sent to, and Enemies writes the living ones as text to compare. LeaveWhileTheyLoad
 * holds loads back, so that a scene can end between a request and its object.
 */
#include "world/spawning/EntitySpawner.h"

#include <gtest/gtest.h>

#include "engine/content/Testing.h"
#include "entities/damage/Testing.h"
#include "world/spawning/SpawningController.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

class EntitySpawnerTest : public testing::Test {
 protected:
  EntitySpawnerTest() {
    for (const char* id : {"Rat", "Bat"}) {
      test.Put(std::string(id) + ".template.json",
               TestFight::Authored(id, "ENEMY", R"({"type": "vantor.PoolableEntity"})"));
    }
    test.UsePools({"Rat", "Bat"});
  }
  static std::string Entry(const std::string& id, int amount, int weight) {
    return R"({"_biomeEntity": {"type": "vantor.BiomeEntityContainer", "_defaultEntityPrefab": {"_prefab": ")" + id +
           R"("}}, "Amount": )" + std::to_string(amount) + R"(, "Weight": )" + std::to_string(weight) + "}";
  }
  // It does nothing by itself.
  EntitySpawner& Spawner(const std::string& fields, Vector3 place = {}) {
    // The given fields are put behind those that stand here, so they have to begin with a comma.
    EntityController& entity = test.Make("Spawner", "SPAWNER", place,
                                         R"({"type": "vantor.EntitySpawner", "_updateBehaviours":
          {"_updateBehaviours": [{"type": "vantor.NeverUpdateBehaviourSO"}]})" +
                                             fields + "}");
    entity.Tags().Add(EntityTag("gate"));
    return *entity.GetEntityComponent<EntitySpawner>();
  }
  // Those who live, with their places.
  std::string Enemies() {
    std::string text;
    for (EntityController& enemy : test.entities->GetControllers(EEntityGroup::ENEMY)) {
      const Vector3 place = enemy.Transforms().root->Position();
      // Places are rounded to whole numbers, which keeps small float errors out of the text. A Rat
      // at x 8 and z 0 reads "Rat8,0 ".
      text += enemy.Id() + std::to_string(std::lround(place.x)) + "," + std::to_string(std::lround(place.z)) + " ";
    }
    return text;
  }
  void LeaveWhileTheyLoad(const std::function<void()>& leave) {
    test.Put("Guard.template.json", TestFight::Authored("Guard", "ENEMY", ""));
    test.Mount();
    const auto gate = New<HeldLoads>();
    AssetLoader::Current().SetGate(gate);
    Spawner("");
    // One request goes by id and the other by reference, since the two wait for their objects in
    // different places.
    controller->SpawnEntity(SpawningData(EntityTag("gate")).EntityId("Guard"));
    controller->SpawnEntity(
        SpawningData(EntityTag("gate")).EntityReference(PoolableAssetReference(AssetReference("Guard"))));
    // Both have to be held here, or leaving would come too late to test anything.
    ASSERT_EQ(gate->Waiting().size(), 2u);
    leave();
    // Loads that still wait after the next frame are let go by the loop below.
    gate->Release("Guard");
    test.Frames();
    while (!gate->Waiting().empty()) gate->Release("Guard");
    test.Frames(3);
  }

  // This has to stand before the controller, which is built from its entities.
  TestFight test;
  Ptr<SpawningController> controller = New<SpawningController>(test.entities);
};

TEST_F(EntitySpawnerTest, EntriesComeByWeightAndWalkThroughThePoints) {
  // The Bat has no weight, so it is neither picked nor counted for the points. That leaves 3
  // points, 2 apart and centred on x 10: 8, 10 and 12.
  EntitySpawner& spawner = Spawner(R"(, "_areaType": "Rect", "_rectArea": {"_distanceBetweenEntities": 2},
      "_spawnableEntities": [)" + Entry("Rat", 3, 1) +
                                       "," + Entry("Bat", 2, 0) + "]",
                                   {10, 0, 0});
  spawner.SpawnEntities();
  EXPECT_EQ(Enemies(), "Rat8,0 Rat10,0 Rat12,0 ");
  // The fourth entity begins the walk through the 3 points anew, at x 8.
  spawner.SpawnEntities(SpawningData().Amount(1));  // one without a template
  EXPECT_EQ(Enemies(), "Rat8,0 Rat10,0 Rat12,0 Rat8,0 ");
  spawner.SpawnEntities(SpawningData().EntityReference(PoolableAssetReference(AssetReference("Bat"))));
  EXPECT_EQ(test.entities->GetControllers(EEntityGroup::ENEMY).Count(), 4u) << "an amount of 0 is none";

  EntitySpawner& both = Spawner(R"(, "_spawnableEntities": [)" + Entry("Rat", 1, 1) + "," + Entry("Bat", 1, 3) + "]");
  int bats = 0;
  for (int i = 0; i < 400; ++i) {
    both.SpawnEntities(SpawningData().Amount(1));
    EntityController* last = nullptr;
    // The newest is the last in the list, behind the 3 Rats of the first batch and the single one
    // after it.
    for (EntityController& enemy : test.entities->GetControllers(EEntityGroup::ENEMY)) last = &enemy;
    bats += last->Id() == "Bat";
    // Ends it at once, so that the crowd doesn't grow over the 400 rounds.
    last->EventDispatcher()->Raise(DoResetEntityEvent{});
  }
  // Weights of 1 and 3 make 3 of 4 a Bat, so 300 of 400. The standard deviation is about 8.7, so a
  // margin of 40 hardly fails by chance.
  EXPECT_NEAR(bats, 300, 40);
  EXPECT_TRUE(PickSpawnable(std::vector<SpawnableEntity>(2)) == nullptr) << "nobody has a weight";
}

TEST_F(EntitySpawnerTest, ARequestIsToldToTheNewEntity) {
  Spawner("", {0, 0, 5});
  EntityController& parent = test.Spawn("parent", EEntityGroup::PLAYER);
  const auto effect = New<Effect>(EffectDefinition::Create(EffectId::CreateCustom(), "haste")
                                      .Modifier(ParameterModifierDefinition::Modify(P::MAX_SPEED).Add(1)),
                                  VersionedEntityController(parent));
  // The damage is given twice on purpose: both parts have to reach the entity, and 4 and 3 add up
  // to 7.
  const SpawningData request = SpawningData()
                                   .Tag("gate")
                                   .EntityId("Rat")
                                   .CustomConfigId("king")
                                   .Parameter({P::DAMAGE, 4})
                                   .Parameter({P::DAMAGE, 3})
                                   .AdditionalEntityTag(EntityTags::boss)
                                   .EntityParent(parent)
                                   .Effect(effect);
  controller->SpawnEntity(request);
  // The custom config id takes the place of "Rat" in the list, and the place is that of the
  // spawner.
  EXPECT_EQ(Enemies(), "king0,5 ");
  EntityController* rat = test.entities->GetController(EntityTags::boss);
  ASSERT_NE(rat, nullptr);
  EXPECT_EQ(rat->GetParameterValue(P::DAMAGE), 7);
  EXPECT_EQ(rat->View()->Parent().Get(), &parent);
  EXPECT_TRUE(effect->IsListed());

  // A parent that has gone gives way to the spawner.
  parent.EventDispatcher()->Raise(DoResetEntityEvent{});
  test.Frames(2);
  // The copy still names the parent that has gone. The new tag is there to find this entity beside
  // the first one.
  controller->SpawnEntity(SpawningData(request).AdditionalEntityTag(EntityTag("second")).Effect(nullptr));
  EXPECT_EQ(test.entities->GetController(EntityTag("second"))->View()->Parent()->Id(), "Spawner");
}

TEST_F(EntitySpawnerTest, NobodyComesToTheNextScene) {
  // The other scene becomes active while both loads are held, so neither Guard may appear once
  // they are let go.
  LeaveWhileTheyLoad([] { SceneWorld::Current().SetActive(SceneWorld::Current().Make("next")); });
  EXPECT_EQ(Enemies(), "");
}

// The scene that ends then stays the active one until the first has loaded.
TEST_F(EntitySpawnerTest, NobodyComesWhenTheGameBeginsAnew) {
  LeaveWhileTheyLoad([] { SceneWorld::Current().BeginAnew(); });
  EXPECT_EQ(Enemies(), "");
}

TEST_F(EntitySpawnerTest, NewEntitiesFaceTheirTarget) {
  test.Spawn("train", EEntityGroup::PLAYER, {20, 0, 0});
  EntitySpawner& spawner =
      Spawner(R"(, "_spawnableEntities": [)" + Entry("Rat", 1, 1) + R"(], "_lookAtTarget": {"_targetBehaviours": [)" +
              TestFight::StepsFrom("Group _groups=PLAYER") + "]}");
  spawner.SpawnEntities();
  const Vector3 forward = test.entities->GetController(EEntityGroup::ENEMY)->Transforms().root->Forward();
  // The target stands at x 20 and the Rat at the origin, so it looks along x.
  EXPECT_NEAR(forward.x, 1, 1e-4);
}

TEST_F(EntitySpawnerTest, PoolableSpawnersSurroundThemselves) {
  // Weights of 1, 3 and 4 share out the 40 turns as about 5 Rats, 15 Bats and 20 turns without
  // anybody.
  EntityController& nest = test.Make("Nest", "DEFAULT", {50, 0, 0}, R"({"type": "vantor.EntityPoolableSpawner",
      "_amount": 40, "_spawnRadius": 3, "_spawnableEntities": [{"Prefab": {"_prefab": "Rat"}, "Weight": 1},
      {"Prefab": {"_prefab": "Bat"}, "Weight": 3}, {"Prefab": {}, "Weight": 4}]})");
  test.Frames(1);
  int rats = 0, bats = 0;
  for (EntityController& enemy : test.entities->GetControllers(EEntityGroup::ENEMY)) {
    ++(enemy.Id() == "Rat" ? rats : bats);
    // The ball has a radius of 3, and the rest allows for rounding.
    EXPECT_LE((enemy.TargetPosition() - Vector3{50, 0, 0}).Length(), 3.001f);
    EXPECT_TRUE(enemy.Transforms().root->IsChildOf(*nest.Transforms().root));
  }
  // The picks are random, so the test asks for their order and for some empty turns, not for exact
  // numbers.
  EXPECT_TRUE(rats > 0 && bats > rats && rats + bats < 40) << rats << " " << bats;
}

TEST_F(EntitySpawnerTest, TheNewestOfAKindStays) {
  const auto make = [&](const char* id, const char* group) {
    // The handle is versioned because the first entity may be gone by the time it is checked.
    return VersionedEntityController(test.Make(id, group, {}, R"({"type": "vantor.EntityDisallowMultiple"})"));
  };
  // The second has the same id in another group and the third another id in the same group, so
  // both have to outlive the newest Umbrella.
  const auto first = make("Umbrella", "ABILITY"), otherGroup = make("Umbrella", "DEFAULT"),
             other = make("Hat", "ABILITY");
  const auto second = make("Umbrella", "ABILITY");
  // An entity that has gone and one that is merely disabled both count as ended.
  EXPECT_FALSE(first && first->Enabled());
  EXPECT_TRUE(second->Enabled() && otherGroup->Enabled() && other->Enabled());
}

}  // namespace
}  // namespace vantor
