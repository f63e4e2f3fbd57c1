/*
 * Measures one frame of a thousand monsters twice: as entities with components, traits and
 * effects, and as plain structs in a loop. Both walk towards a far target, turn, shoot and check
 * their health under the same slowing, rage and poison. The difference between the two times shows
 * what the entity system costs on top of the bare arithmetic. A change to the work on one side
 * needs the same change on the other, or the comparison loses its meaning.
 */
#include <benchmark/benchmark.h>

#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "entities/model/EntityUpdater.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;

constexpr int kMonsters = 1000;
// kSlow, kRage and kPoison serve the version by hand. The JSON in UpdateEntities repeats them as
// 2, 20 and 1, and both places must agree.
constexpr float kSpeed = 5, kSlow = 2, kDamage = 10, kRage = 20, kPoison = 1, kReload = 0.5f, kRange = 1e6f;
constexpr Vector3 kTrain{1e5f, 0, 2e5f};  // so far away that nobody arrives

// A step on the way to a rotation, as what aims at something turns.
Quaternion Turned(Quaternion from, Vector3 way, float delta) { return Slerp(from, Quaternion::Look(way), delta); }

// --- as entities ---

struct Walk : EntityComponent {
  static void Describe(TypeBuilder& type) { type.Class<Walk>("Bench.EntityMovement").Base<EntityComponent>(); }
  void OnUpdate() override {
    // Moves by speed times time along the way to the target. At speed 3 and a step of 0.02 seconds
    // that is 0.06 units.
    place = place + (kTrain - place).Normalized() *
                        (Controller().GetParameterValue(EntityParameters::MAX_SPEED) * Time().delta);
  }
  Vector3 place;
};
struct Turn : EntityComponent {
  static void Describe(TypeBuilder& type) { type.Class<Turn>("Bench.EntityRotationToTarget").Base<EntityComponent>(); }
  // Looked up once when the life begins, so the updates have no search to pay for.
  void OnInitialize() override { walk = Controller().GetEntityComponent<Walk>(); }
  void OnUpdate() override { rotation = Turned(rotation, kTrain - walk->place, Time().delta); }
  Ref<Walk> walk;
  Quaternion rotation;
};
struct Shoot : EntityComponent {
  static void Describe(TypeBuilder& type) { type.Class<Shoot>("Bench.EntityWeapon").Base<EntityComponent>(); }
  void OnInitialize() override {
    walk = Controller().GetEntityComponent<Walk>();
    // These are the base values on which the traits work, the speed of 5 being slowed and the
    // damage of 10 being raised.
    Controller().SetParameter(EntityParameters::MAX_SPEED, kSpeed);
    Controller().SetParameter(EntityParameters::DAMAGE, kDamage);
  }
  void OnUpdate() override {
    const float left = Controller().GetParameterValue(EntityParameters::RELOAD_TIME) - Time().delta;
    // The target is about 223,607 units away and the range is a million, so the distance is worked
    // out but does not hold back a shot. The reload time alone decides.
    const bool fires = left <= 0 && Distance(walk->place, kTrain) < kRange;
    if (fires) dealt += Controller().GetParameterValue(EntityParameters::DAMAGE);
    // Written at each update, whether it fires or not, so every monster causes one parameter
    // change per frame.
    Controller().SetParameter(EntityParameters::RELOAD_TIME, fires ? kReload : left);
  }
  Ref<Walk> walk;
  float dealt = 0;
};
struct Live : EntityComponent {
  static void Describe(TypeBuilder& type) { type.Class<Live>("Bench.EntityHealth").Base<EntityComponent>(); }
  // So much health that the poison of 1 per second does not bring it to zero during a run. The
  // test in OnUpdate is paid for, the counting is not.
  void OnInitialize() override { Controller().SetParameter(EntityParameters::CURRENT_HEALTH, 1e6f); }
  void OnUpdate() override {
    const float health = Controller().GetParameterValue(EntityParameters::CURRENT_HEALTH, EEntityParameterMode::Base);
    if (health <= 0) ++deaths;
  }
  int deaths = 0;
};

struct Self : ATraitTargets {
  // The span points at the member itself and thus holds as long as this object does, with nothing
  // allocated per call.
  std::span<EntityController* const> Find() override { return {&owner, 1}; }
  EntityController* owner;
};
struct SelfTrait : ATraitDefinition {
  static void Describe(TypeBuilder& type) { type.Class<SelfTrait>("Bench.SelfTrait").Base<ATraitDefinition>(); }
  Ptr<ATraitTargets> MakeTargets(EntityController& owner) const override {
    auto targets = New<Self>();
    // Must be set before the targets are handed out, as the pointer has no initial value.
    targets->owner = &owner;
    return targets;
  }
};

void UpdateEntities(benchmark::State& state) {
  TestEntities test;
  // The types must be known before the assets are loaded, as the JSON names Bench.SelfTrait as its
  // type.
  TypeRegistry::Current().Add<Walk, Turn, Shoot, Live, SelfTrait>();
  // The slowing takes 2 from the speed, so 5 becomes 3.
  test.Put("Traits.asset.json", R"({"type": "Bench.SelfTrait", "_effects": [
    {"type": "vantor.EffectDefinitionSO", "_modifiers": [{"target": {"_name": "MAX_SPEED"}, "targetMode": "Modified",
      "calculationType": "RemoveConstant", "constant": 2}]}]})");
  // The rage adds 20 percent of the damage, so 10 becomes 12, and the poison takes 1 health per
  // second.
  test.Put("Traits2.asset.json", R"({"type": "Bench.SelfTrait", "_effects": [
    {"type": "vantor.EffectDefinitionSO", "_modifiers": [{"target": {"_name": "DAMAGE"}, "targetMode": "Modified",
      "calculationType": "AddValuePercentage", "source": {"_name": "DAMAGE"}, "constant": 20}]},
    {"type": "vantor.EffectDefinitionSO", "_modifiers": [{"target": {"_name": "CURRENT_HEALTH"},
      "calculationType": "RemoveConstant", "constant": 1, "frequency": "PerSecond"}]}]})");
  test.Mount();
  const auto first = Content::Current().Load<SelfTrait>("Traits"),
             second = Content::Current().Load<SelfTrait>("Traits2");
  const auto config = TestEntities::Config("Monster", EEntityGroup::ENEMY);
  for (int i = 0; i < kMonsters; ++i) {
    EntityController& monster = test.Spawn<Walk, Turn, Shoot, Live>(config);
    monster.Model().Traits().CreateTrait(*first, "slow");
    monster.Model().Traits().CreateTrait(*second, "rage");
  }
  // Two frames run before the timing starts, which keeps the first work after spawning out of the
  // result.
  test.Frames(2);
  const Ref<EntityUpdater> updater = SceneWorld::Current().FindFirst<EntityUpdater>();
  // Calls the updater directly, so the rest of the engine's frame and the fixed and late steps are
  // not measured.
  for (auto _ : state) updater->OnFrame();
}
BENCHMARK(UpdateEntities)->Unit(benchmark::kMicrosecond);

// --- the same by hand ---

struct Monster {
  struct Effect {
    Monster* target;
    float lifetime = 0;
  };
  Vector3 place;
  Quaternion rotation;
  // With a reload time of 0 the monster shoots in the first round.
  float reload = 0, dealt = 0;
  float baseSpeed = kSpeed, speed = kSpeed, baseDamage = kDamage, damage = kDamage, health = 1e6f;
  int deaths = 0;
  // As many as the two assets give an entity: one from the slowing trait and two from the other.
  Effect effects[3];
};

void UpdateByHand(benchmark::State& state) {
  std::vector<Monster> monsters(kMonsters);
  const float delta = 0.02f;
  for (auto _ : state) {
    for (Monster& monster : monsters) {
      for (Monster::Effect& effect : monster.effects) {
        // The vector's elements start with null targets, so the first round ties each effect to
        // its monster. Later rounds pay for the comparison alone.
        if (effect.target != &monster) effect = {&monster};
        effect.lifetime += delta;
      }
      monster.speed = monster.baseSpeed - kSlow;
      // 10 + 20 / 100 * 10 gives 12. It starts from the base value each time, so the bonus does
      // not pile up from round to round.
      monster.damage = monster.baseDamage + kRage / 100 * monster.baseDamage;
      monster.health -= kPoison * delta;
    }
    // A loop of its own, because the updater too finishes the effects of all before the components
    // of the first.
    for (Monster& monster : monsters) {
      monster.reload -= delta;
      if (monster.reload <= 0 && Distance(monster.place, kTrain) < kRange) {
        monster.dealt += monster.damage;
        monster.reload = kReload;
      }
      if (monster.health <= 0) ++monster.deaths;
      monster.place = monster.place + (kTrain - monster.place).Normalized() * (monster.speed * delta);
      monster.rotation = Turned(monster.rotation, kTrain - monster.place, delta);
    }
    // Makes the compiler treat the monsters as read from outside. Without these two calls it could
    // drop work whose results nobody uses.
    benchmark::DoNotOptimize(monsters.data());
    benchmark::ClobberMemory();
  }
}
BENCHMARK(UpdateByHand)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantor
