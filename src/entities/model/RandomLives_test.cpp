/*
 * Performs 100000 random deeds on a small crowd of entities, to find states that break when calls
 * nest. The deed is a global function that the main loop calls once per frame, and that the Imps
 * call from their hooks, updates and listeners, so one deed can set off others in the middle of a
 * birth, an end or a change of parameters. After each frame the service may list only living
 * entities, and at the end the log must be empty.
 */
#include <gtest/gtest.h>

#include "assets/pools/ObjectPoolingManager.h"
#include "assets/pools/PoolableAssetReference.h"
#include "core/services/GetService.h"
#include "engine/base/Random.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

std::function<void()> act;  // one random deed

// Does something at every occasion.
class Imp : public EntityComponent {
 public:
  static void Describe(TypeBuilder& type) { type.Class<Imp>("Test.EntityHealth").Base<EntityComponent>(); }
  // Registers first and acts last, since the deed may already end this entity and so call OnReset.
  void OnInitialize() override {
    Controller().AddListener(this, &Imp::OnTouched);
    Model().Parameters().Subscribe(P::CURRENT_HEALTH, {this, &Imp::OnChanged});
    act();
  }
  // Acts while the listeners are still registered, so that events can reach an entity that is just
  // ending.
  void OnReset(bool) override {
    act();
    Controller().RemoveListener(this, &Imp::OnTouched);
    Model().Parameters().Unsubscribe(P::CURRENT_HEALTH, {this, &Imp::OnChanged});
  }
  void OnUpdate() override { act(); }
  void OnTouched(const DoInteractEntityEvent&) { act(); }
  void OnChanged(const EntityParameterDTO&) { act(); }
};
// A second type, so that the root of the template carries two Imps, and one can act while the
// other is not yet initialized or already reset.
struct Imp2 : Imp {
  static void Describe(TypeBuilder& type) { type.Class<Imp2>("Test.EntityWeapon").Base<Imp>(); }
};

// Names every entity that the service lists, the owner included. The span points into found and
// holds until the next call of Find, which refills it.
struct AllTargets : ATraitTargets {
  std::span<EntityController* const> Find() override {
    found.clear();
    for (EntityController& controller : service->GetControllers()) found.push_back(&controller);
    return found;
  }
  Ref<EntityService> service;
  std::vector<EntityController*> found;
};
struct AllTrait : ATraitDefinition {
  static void Describe(TypeBuilder& type) { type.Class<AllTrait>("Test.AllTrait").Base<ATraitDefinition>(); }
  Ptr<ATraitTargets> MakeTargets(EntityController&) const override {
    // Keeps just the targets of the latest trait, for the deed that raises OnTargetsChanged. They
    // may belong to a trait that has ended.
    last = New<AllTargets>();
    last->service = GetService<EntityService>();
    return last;
  }
  static inline Ptr<AllTargets> last;
};

TEST(RandomLivesTest, NothingDangles) {
  constexpr int kDeeds = 100000;
  constexpr size_t kCrowd = 16;
  TestEntities test;
  TypeRegistry::Current().Add<Imp, Imp2, AllTrait>();
  // Used for the root and for its child, so each Imp from the pool is two entities, one below the
  // other, which share MAX_SPEED and CURRENT_HEALTH.
  const std::string view = R"({"type": "vantor.EntityView", "_entityConfig": {"type": "vantor.EntityConfigSO",
    "Id": "Imp", "Group": "ENEMY", "InheritedParameters": [{"_name": "DAMAGE"}],
    "SyncParameters": [{"_name": "MAX_SPEED"}, {"_name": "CURRENT_HEALTH"}]}})";
  test.Put("Imp.template.json", R"({"components": [{"type": "Test.EntityHealth"}, {"type": "Test.EntityWeapon"},
    {"type": "vantor.PoolableEntity"}, )" +
                                    view + R"(], "children": [{"components": [{"type": "Test.EntityHealth"}, )" + view +
                                    "]}]}");
  // One effect that lasts as long as the trait names its target, and a detachable one that is
  // given repeatedly and runs out by itself.
  test.Put("All.asset.json", R"({"type": "Test.AllTrait", "_effects": [{"type": "vantor.EffectDefinitionSO",
    "_modifiers": [{"target": {"_name": "CURRENT_HEALTH"}, "targetMode": "Modified", "calculationType": "AddConstant",
      "constant": 5}]}, {"type": "vantor.EffectDefinitionSO", "_isDetachable": true, "_duration": 0.05, "_chance": 0.5}]})");
  test.Put("PoolServiceConfig.asset.json", R"({"type": "PoolingSystem.PoolServiceConfig", "PoolConfigs": [
    {"prefab": "Imp", "preLoadAddressable": true, "maxSize": 8}]})");
  test.Mount();
  Serve<ManagersLocatorService>(test);
  test.Await(SceneObject::Create("Pools")->Add<ObjectPoolingManager>().InitializePools());
  const auto trait = Content::Current().Load<AllTrait>("All");
  const auto config = TestEntities::Config("Plain");
  config->SyncParameters = {P::CURRENT_HEALTH};
  const PoolableAssetReference imps{AssetReference("Imp")};
  const EffectId ids[] = {EffectId::CreateCustom(), EffectId::CreateCustom(), EffectId::CreateCustom()};

  // A fixed seed, so that a failure comes again in the same way.
  Random random(7);
  int deeds = 0, depth = 0;
  std::vector<VersionedEntityController> known(kCrowd);  // many of them outdated
  std::vector<Ptr<Effect>> effects(kCrowd);
  // The upper bound of Range is exclusive for integers, so the place is 0 to 15 and fits both
  // lists.
  const auto pick = [&](auto& list) -> auto& {
    return list[static_cast<size_t>(random.Range(0, static_cast<int>(kCrowd)))];
  };
  // With 5 living entities, places 0 to 4 name one of them, and 5 to 15 fall back to a remembered
  // handle. That one can be empty or outdated, so the result may be null.
  const auto any = [&]() -> EntityController* {
    int place = random.Range(0, static_cast<int>(kCrowd));
    for (EntityController& living : test.entities->GetControllers()) {
      if (place-- == 0) return &living;
    }
    return pick(known).Get();
  };
  act = [&] {
    // Deeds nest at most six deep, at depths 0 to 5. Once the total is reached every call returns
    // at once, which also keeps the cleanup below free of new deeds.
    if (depth > 5 || deeds >= kDeeds) return;
    // Counts down in the destructor because the deed has many returns, and exceptions can pass
    // through it.
    struct Deeper {
      explicit Deeper(int& depth) : depth(depth) { ++depth; }
      ~Deeper() { --depth; }
      int& depth;
    } deeper(depth);
    ++deeds;
    EntityController *one = any(), *other = any();
    // Tries to spawn in one of three deeds while there is room. Half of these are built by code,
    // perhaps below another entity, and half come from the pool.
    if (random.Range(0, 3) == 0 && test.entities->GetControllers().Count() < kCrowd) {
      if (random.Range(0, 2) == 0) {
        const bool isBelow = one != nullptr && one->Enabled();
        try {
          pick(known) = test.Spawn<Imp>(config, isBelow ? &one->View()->Transform() : nullptr);
        } catch (const NullReferenceError&) {  // the tree above is still waking, and it will live afterwards
        }
      } else if (const auto spawned = imps.TryGet({}, {}); spawned.IsCompletedSuccessfully() && spawned.Result()) {
        // Only when the pool answered at once and the entity survived its birth, during which its
        // Imps have already acted.
        pick(known) = spawned.Result()->Get<EntityView>()->Controller();
      }
    }
    // Spawning may have run further deeds, so both are looked at again although they were picked
    // just before.
    if (one == nullptr || other == nullptr || one->Destroyed() || other->Destroyed()) return;
    // Draws 0 to 13. Two of the 14 numbers end an entity, to make up for the spawns, and 13 takes
    // the default.
    switch (random.Range(0, 14)) {
      case 0:
      case 1:
        return one->EventDispatcher()->Raise<DoResetEntityEvent>();
      case 2:
        return Destroy(Ref<SceneObject>(&one->View()->Owner()));
      case 3:
        // Destroys at once, even in the middle of a call from that entity's own hooks. It is drawn
        // in one of 56 cases: one of 14, then one of 4.
        if (random.Range(0, 4) == 0) DestroyNow(Ref<SceneObject>(&one->View()->Owner()));
        return;
      case 4:
        pick(effects) = one->Model().Effects().AddEffect(New<Effect>(
            EffectDefinition::Create(ids[random.Range(0, 3)], "random")
                .Modifier(ParameterModifierDefinition::Modify(P::CURRENT_HEALTH).Add(random.Range(-9.0f, 9.0f)))
                .Modifier(ParameterModifierDefinition()
                              .Target(P::CURRENT_HEALTH)
                              .TargetEntity(EAffectedEntity::TraitCaster)
                              .Add(1)),
            other));
        return;
      case 5:
        return one->Model().Effects().RemoveEffect(ids[random.Range(0, 3)]);
      case 6:
        // Drops only the hold of this test. The effect itself may still be listed on its entity.
        if (pick(effects)) pick(effects) = nullptr;
        return;
      case 7:
        return one->View()->SetParent(other);
      case 8:
        return one->AddParameter(P::CURRENT_HEALTH, random.Range(-9.0f, 9.0f));
      case 9:
        // Up to two traits share the id here. RemoveTrait then takes the older, as it searches
        // from the front.
        if (one->Model().Traits().Traits().size() < 2) one->Model().Traits().CreateTrait(*trait, "all");
        return;
      case 10:
        return one->Model().Traits().RemoveTrait("all");
      case 11:
        if (AllTrait::last) AllTrait::last->OnTargetsChanged.Raise();
        return;
      case 12:
        return one->Raise(DoInteractEntityEvent());
      default:
        // Initializes an entity that may be alive already or may have ended.
        return one->View()->InitializeEntity();
    }
  };
  // One deed from outside, then a frame, whose updates lead to many more.
  while (deeds < kDeeds) {
    act();
    test.Frames();
    for (EntityController& controller : test.entities->GetControllers()) {
      ASSERT_TRUE(controller.Enabled());
      ASSERT_FALSE(controller.View()->Owner().IsDying());
    }
  }
  // Lets go of all that the test holds before the last entities end.
  AllTrait::last = nullptr;
  known.clear();
  effects.clear();
  for (EntityController& controller : test.entities->GetControllers()) {
    controller.EventDispatcher()->Raise<DoResetEntityEvent>();
  }
  EXPECT_TRUE(test.entities->GetControllers().IsEmpty());
  test.Frames();
  // Only now, since the resets above still called it. It refers to locals of this test.
  act = nullptr;
  EXPECT_EQ(test.log.size(), 0u) << test.log[0].text << test.log[0].stackTrace;
}

}  // namespace
}  // namespace vantor
