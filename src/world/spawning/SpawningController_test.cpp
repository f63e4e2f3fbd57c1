/*
 * Tests how requests are spread over spawners, and when a request carries data for the new entity.
 * Asked listens on each test entity and appends id, config id and amount to one static string,
 * which Ask returns and empties after each request.
 */
#include "world/spawning/SpawningController.h"

#include <gtest/gtest.h>

#include "engine/types/Describe.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// Notes what its entity is asked for.
class Asked : public EntityComponent {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Asked>("test.Asked").Base<EntityComponent>(); }
  void OnInitialize() override { Controller().AddListener(this, &Asked::OnSpawnEntity); }
  void OnReset(bool) override { Controller().RemoveListener(this, &Asked::OnSpawnEntity); }
  void OnSpawnEntity(const SpawnEntityEvent& event) {
    calls += Controller().Id() + event.data.customConfigId + std::to_string(event.data.amount) + " ";
  }
  inline static std::string calls;
};

class SpawningControllerTest : public testing::Test {
 protected:
  // The string is static and outlives a test, so it has to be emptied before the next one.
  SpawningControllerTest() { Asked::calls.clear(); }
  EntityController& Spawner(std::string id, const char* tag) {
    return test.Spawn<Asked>(TestEntities::Config(std::move(id), EEntityGroup::SPAWNER, {EntityTag(tag)}));
  }
  std::string Ask(SpawningData data) {
    controller->SpawnEntity(std::move(data));
    return std::exchange(Asked::calls, "");
  }

  TestEntities test;
  Ptr<SpawningController> controller = New<SpawningController>(test.entities);
};

TEST_F(SpawningControllerTest, SpawnersTakeTurnsWhateverTheTagIs) {
  Spawner("A", "x");
  Spawner("B", "x");
  Spawner("C", "y");
  // It has the right tag but the wrong group, so it must not get a turn.
  test.Spawn<Asked>(TestEntities::Config("no spawner", EEntityGroup::ENEMY, {EntityTag("x")}));
  EXPECT_EQ(Ask(EntityTag("x")), "A1 ");
  EXPECT_EQ(Ask(EntityTag("y")), "C1 ");
  EXPECT_EQ(Ask(SpawningData().Tag("nobody").Amount(3)), "");
  EXPECT_TRUE(test.Logged("No spawners found for tag nobody"));
  // The index is shared by the tags: A left it at 0, C at 0 again, and the request for "nobody"
  // returned before changing it. The next of two is therefore B.
  EXPECT_EQ(Ask(EntityTag("x")), "B1 ");
  EXPECT_EQ(Ask(SpawningData().Tag("x").Amount(5).CustomConfigId("-")), "A-1 B-1 A-1 B-1 A-1 ");
  // The five before ended with A at index 0, so B follows; -2 counts as one.
  EXPECT_EQ(Ask(SpawningData().Tag("x").Amount(-2)), "B1 ");
}

TEST(SpawningDataTest, KnowsWhatItHasToTellTheNewEntity) {
  TestEntities test;
  SpawningData data = SpawningData().Tag("x").EntityId("Burr").Amount(2);
  EXPECT_FALSE(data.HasInitialData());
  // A list that was set counts even when it is empty.
  EXPECT_TRUE(SpawningData(data).CustomParameters({}).HasInitialData());
  EXPECT_TRUE(SpawningData(data).AdditionalEntityTags({}).HasInitialData());

  data.Parameter({"SPEED", 1}).CustomParameters({{"DAMAGE", 2}}).Parameter({"RANGE", 3});
  // CustomParameters replaces SPEED, and RANGE is then appended behind DAMAGE.
  ASSERT_EQ(data.customParameters->size(), 2u);
  EXPECT_EQ(data.customParameters->front().Parameter, "DAMAGE");
}

}  // namespace
}  // namespace vantor
