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
    log.push_back(Controller().Id() + "." + Type().FullName().substr(5) + what);
    if (then) then(log.back());
  }
  static inline std::vector<std::string> log;
  static inline std::function<void(const std::string&)> then;
};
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
  EntityViewTest() { Recorder::log.clear(); }
  ~EntityViewTest() override {
    Recorder::then = nullptr;
    EXPECT_EQ(test.log.size(), 0u) << test.log[0].text;
  }
  static Names Take() { return std::exchange(Recorder::log, {}); }

  TestEntities test;
  Ptr<EntityConfigSO> monster = TestEntities::Config("Monster", EEntityGroup::ENEMY, {EntityTags::horde});
};

TEST_F(EntityViewTest, LivesFromItsObjectsWakingToItsReset) {
  EntityController& controller = test.Spawn<Health, Weapon, Initializer>(monster);
  EXPECT_EQ(Take(), (Names{"Monster.EntityParameterInitializer begins", "Monster.EntityWeapon begins",
                           "Monster.EntityHealth begins"}));
  const VersionedEntityController reference = controller;
  test.Frames();
  EXPECT_EQ(Take(), (Names{"Monster.EntityParameterInitializer updates", "Monster.EntityWeapon updates",
                           "Monster.EntityHealth updates"}));
  EXPECT_EQ(test.entities->GetController(EEntityGroup::ENEMY), &controller);
  controller.EventDispatcher()->Raise<DoResetEntityEvent>();
  EXPECT_EQ(Take(), (Names{"Monster.EntityParameterInitializer ends for good", "Monster.EntityWeapon ends for good",
                           "Monster.EntityHealth ends for good"}));
  EXPECT_FALSE(reference.IsOutdated());
  EXPECT_FALSE(controller.Enabled());
  EXPECT_TRUE(test.entities->GetControllers().IsEmpty());
  test.Frames();
  EXPECT_TRUE(reference.IsOutdated());
  EXPECT_EQ(Take(), Names{});
}

}  // namespace
}  // namespace vantor
