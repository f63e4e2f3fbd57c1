/*
 * Measures how long the stages of a frame take in a large fight. The setup builds ground and
 * navigation first, then the pooled shots, the weapons and the monsters, and lets the fight run
 * for a while before timing. A callback at the end of each stage adds up its time, and the sums
 * are divided by the number of iterations for the counters.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/base/Random.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationSurface.h"
#include "entities/weapons/Testing.h"

namespace vantor {
namespace {

using namespace engine;

// Stops inside an open list of target steps: the steps go in between this and kClaws, which closes
// the list and opens another for the claws. The great health, against weapons with a DAMAGE of 1,
// keeps the crowd from thinning out during the run.
constexpr char kMonster[] = R"(
  {"type": "vantor.EntityHealth", "_health": 1000000}, {"type": "engine.SphereCollider"},
  {"type": "vantor.EntityThrowable"}, {"type": "vantor.EntityRotationToTarget"},
  {"type": "vantor.EntityAttackToDamageInjector"},
  {"type": "vantor.EntityMovement", "_movementBehaviour": {"type": "vantor.MovementBehaviourSO"},
   "_updateTargetOnlyIfIsInvalid": true,
   "_currentTargetValidation": {"_targetBehaviours": [{"type": "vantor.ExcludeSelfTargetBehaviourSO"}]},
   "targetBehaviour": {"_targetBehaviours": [)";
constexpr char kClaws[] = R"(]}},
  {"type": "vantor.EntityMeleeWeapon", "_weaponBody": "#body", "_range": 2, "_rotationSpeed": 720, "_damageDelay": 0.3,
   "targetBehaviours": {"_targetBehaviours": [)";

// 500 monsters come from all sides and strike the weapons of a train, 40 of them, whose shots explode: about a thousand
// entities. The counters tell microseconds of a frame.
void Fight(benchmark::State& state) {
  TestWeapons test;
  test.app.Time().fixedStep = 1.f / 60;
  const Ref<SceneObject> ground = SceneObject::Create("ground");
  // A box of height 1 centred at -0.5 has its top at 0, where the monsters are placed. It reaches
  // 100 to each side, beyond their greatest distance of 70.
  ground->Transform().SetPosition({0, -0.5f, 0});
  ground->Add<BoxCollider>().SetSize({200, 1, 200});
  NavigationSurface& surface = SceneObject::Create("surface")->Add<NavigationSurface>();
  surface.SetGeometry(NavigationGeometry::Colliders);
  // The surface has to be finished before the monsters are warped onto it.
  test.Await(surface.Build(4));

  test.PutShot("Shot", R"(, "_speed": 25, "_maxDistance": 60, "_deathDelay": 0.2, "projectileBehaviourSo":
      {"type": "vantor.ProjectileBehaviourSO"})" +
                           TestWeapons::Impacts(R"({"type": "vantor.ImpactAOEBehaviour", "_targetGroups": ["ENEMY"],
      "_radius": 2, "_damageFallOffMultiplier": 0.5}, {"type": "vantor.ImpactDamageBehaviourSO"})"));
  test.UsePools({"Shot"});
  for (int i = 0; i < 40; ++i) {
    EntityController& weapon =
        test.Weapon(R"(, "_fireRate": 5, "_spreadAngle": 20, "_targetDelay": 0.5, "_minVerticalAngle": 0)",
                    "EntityWeapon", R"(, {"type": "vantor.EntityAttackToDamageInjector"})");
    weapon.SetParameter(EntityParameters::DAMAGE, 1);
    // One weapon per unit of length, from z = -20 to z = 19.
    weapon.Transforms().root->SetPosition({0, 1, static_cast<float>(i) - 20});
  }
  const std::string targets = TestWeapons::StepsFrom("Group _groups=PLAYER, SortedDistance, TakeFirst");
  for (int i = 0; i < 500; ++i) {
    EntityController& monster = test.Make("Monster", "ENEMY", {}, kMonster + targets + kClaws + targets + "]}}",
                                          R"(, "children": [{"name": "Body", "id": "body"}])");
    const Vector2 way = Vector2(SharedRandom().Range(-1.f, 1.f), SharedRandom().Range(-1.f, 1.f)).Normalized();
    monster.View()->Get<NavigationAgent>()->Warp(Vector3(way.x, 0, way.y) * SharedRandom().Range(25.f, 70.f));
  }
  // Time for monsters and weapons to find their targets, so that the measured frames show a fight
  // under way. StageEnded is set later, so this stretch does not count.
  test.Seconds(3);
  // Anything in the log means that the scene is not the intended one, and its times would mislead.
  if (!test.log.empty()) return state.SkipWithError(test.log[0].text.c_str());

  using Watch = std::chrono::steady_clock;
  std::array<double, static_cast<size_t>(Stage::Count)> times{};
  Watch::time_point last;
  test.app.StageEnded = [&](Stage stage) {
    const auto now = Watch::now();
    // A stage is charged with the time since the previous one ended: ends at 300 and 1100
    // microseconds give 300 to the first and 800 to the second.
    times[static_cast<size_t>(stage)] += std::chrono::duration<double, std::micro>(now - last).count();
    last = now;
  };
  for (auto _ : state) {
    // Starts the clock anew, so that the library's work between iterations is not charged to the
    // first stage.
    last = Watch::now();
    test.Frames();
  }
  const auto tell = [&](Stage stage) {
    return times[static_cast<size_t>(stage)] / static_cast<double>(state.iterations());
  };
  state.counters = {{"entities", static_cast<double>(test.entities->GetControllers().Count())},
                    {"collisions", tell(Stage::FixedSteps)},
                    {"fight", tell(Stage::Updates)},
                    {"shots_end", tell(Stage::Waits)},
                    {"navigation", tell(Stage::Motion)}};
}
// A fixed count makes each run cover an equally long stretch of the fight, which changes as it
// goes on.
BENCHMARK(Fight)->Unit(benchmark::kMicrosecond)->Iterations(600);

}  // namespace
}  // namespace vantor
