/*
 * Tests of health, its ranges and healing in a small fight that TestFight provides. The fixture
 * listens on the bus and writes targeting events into one string, and keeps the latest overlay
 * visibility. The tests make entities from JSON, change their parameters and compare health and
 * events. Where the result comes from OnUpdate, as death and draining do, they let frames pass
 * first.
 */
#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "engine/types/Describe.h"
#include "entities/damage/Testing.h"
#include "entities/model/TargetingEvent.h"
#include "entities/simulation/RunEvents.h"
#include "progress/missions/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

// Sets no MAX_HEALTH, so _health becomes the maximum and a new entity starts with 100 of 100.
constexpr char kHealth[] = R"({"type": "vantor.EntityHealth", "_health": 100})";

class EntityHealthTest : public testing::Test {
 protected:
  EntityHealthTest() {
    test.bus->AddListener<TargetingEvent>(
        EventDispatcher::Listener<TargetingEvent>([this](const TargetingEvent& event) {
          // Making an entity raises this too, and it would stand in front of the events that a
          // test expects.
          if (event.Type == ETargetingEventType::Global_Created) return;
          events += (events.empty() ? "" : " ") + std::string(EnumText(event.Type)) + ":" + event.target.Id();
        }));
    test.bus->AddListener<LowHealthOverlayVisiblityChanged>(EventDispatcher::Listener<LowHealthOverlayVisiblityChanged>(
        [this](const LowHealthOverlayVisiblityChanged& event) { overlay = event.visibility; }));
  }
  // The text is read only if the expectation fails, and then the log has at least one entry.
  ~EntityHealthTest() override { EXPECT_EQ(test.log.size(), 0u) << test.log[0].text; }
  TestFight test;
  std::string events;
  // No range in these tests has this visibility, so -1 means that no event has come.
  float overlay = -1;
};

// Each row moves health from one value to another and names what is left and which events are
// raised. A loss of 40 becomes 20 with a multiplier of 0.5, leaving 80, and 80 with a multiplier
// of 2, leaving 20. With a multiplier of 0 nothing is lost, so there is no attack to tell of.
TEST_F(EntityHealthTest, Changes) {
  constexpr auto kHit = EAttackType::Melee, kEditor = EAttackType::Editor;
  const struct {
    const char* name;
    float multiplier, indestructible, from, to;
    EAttackType type;
    float health;
    const char* events;
  } cases[] = {
      {"a hit", 1, 0, 100, 60, kHit, 60, "Global_Attacked:Rat"},
      {"armour", 0.5f, 0, 100, 60, kHit, 80, "Global_Attacked:Rat"},
      {"full armour", 0, 0, 100, 60, kHit, 100, ""},
      {"weakness", 2, 0, 100, 60, kHit, 20, "Global_Attacked:Rat"},
      {"indestructible", 1, 1, 100, 60, kHit, 100, ""},
      {"the editor", 0.5f, 1, 100, 60, kEditor, 60, "Global_Attacked:Rat"},
      {"the editor and a hit", 1, 1, 100, 60, kEditor | kHit, 100, ""},
      {"a drain", 1, 0, 100, 60, EAttackType::Unknown, 60, ""},
      {"too much", 1, 0, 100, -50, kHit, 0, "Global_Attacked:Rat"},
      {"a cure", 0.5f, 0, 40, 60, EAttackType::Unknown, 60, ""},
      {"too much of a cure", 1, 0, 40, 260, EAttackType::Unknown, 100, ""},
  };
  for (const auto& [name, multiplier, indestructible, from, to, type, health, expected] : cases) {
    SCOPED_TRACE(name);
    EntityController& rat = test.Make("Rat", "ENEMY", {}, kHealth);
    // Has to come before the multiplier and INDESTRUCTIBLE, which would change this step as well:
    // with 0.5, going from 100 to 40 would stop at 70.
    rat.SetParameter(P::CURRENT_HEALTH, from);
    rat.SetParameter(P::DAMAGE_MULTIPLIER, multiplier);
    rat.SetParameter(P::INDESTRUCTIBLE, indestructible);
    events.clear();
    rat.SetParameter(P::CURRENT_HEALTH, to, ParameterChangeInfo().AttackType(type));
    EXPECT_FLOAT_EQ(TestFight::HealthOf(rat), health);
    EXPECT_EQ(events, expected);
  }
}

TEST_F(EntityHealthTest, AnotherMaximumKeepsThePart) {
  // The multiplier of 3 shows that a smaller maximum isn't taken for damage.
  for (const float multiplier : {1.f, 3.f}) {
    EntityController& rat = test.Make("Rat", "ENEMY", {}, kHealth);
    rat.SetParameter(P::DAMAGE_MULTIPLIER, multiplier);
    rat.SetParameter(P::MAX_HEALTH, 50);
    EXPECT_FLOAT_EQ(TestFight::HealthOf(rat), 50);
    // As the editor's change this ignores the multiplier; as a hit with 3 it would lose 90 of 50
    // and end at 0.
    rat.SetParameter(P::CURRENT_HEALTH, 20, ParameterChangeInfo().AttackType(EAttackType::Editor));
    // 20 of 50 is the same part as 30 of 75.
    rat.SetParameter(P::MAX_HEALTH, 75);
    EXPECT_FLOAT_EQ(TestFight::HealthOf(rat), 30);
    rat.SetParameter(P::MAX_HEALTH, 0);
    EXPECT_EQ(TestFight::HealthOf(rat), 0);
    // From a maximum of zero no part is known, so the rat comes back with full health.
    rat.SetParameter(P::MAX_HEALTH, 10);
    EXPECT_EQ(TestFight::HealthOf(rat), 10);
  }
}

// As of a train that has more health through one of its wagons, and is mended by another.
TEST_F(EntityHealthTest, EffectsOnItAndOnItsMaximumGoTogether) {
  using Modifier = ParameterModifierDefinition;
  EntityController& rat = test.Make("Rat", "ENEMY", {}, kHealth);
  EffectsContainer& effects = rat.Model().Effects();
  const auto add = [&](const Modifier& modifier) {
    return effects.AddEffect(
        New<Effect>(EffectDefinition::Create(EffectId::CreateCustom(), "effect").Modifier(modifier), rat));
  };
  // The maximum goes from 100 to 200 and health with it. The cure can add nothing on top, because
  // Validate stops it at 200.
  const Ptr<Effect> more = add(Modifier::Modify(P::MAX_HEALTH).Add(100));
  const Ptr<Effect> cure = add(Modifier().Target(P::CURRENT_HEALTH).Add(1));
  rat.Model().UpdateEffects(0);
  EXPECT_FLOAT_EQ(TestFight::HealthOf(rat), 200);
  // The cure makes it 60 of 200, and losing the effect on the maximum halves that to 30. The other
  // way round it would be 29.5 + 1 = 30.5.
  rat.SetParameter(P::CURRENT_HEALTH, 59);
  effects.RemoveEffect(more);
  rat.Model().UpdateEffects(0);
  EXPECT_FLOAT_EQ(TestFight::HealthOf(rat), 30);

  effects.RemoveEffect(cure);
  // Up to 60 of 200 and back to 30 of 100. The fall by 30 must not look like an attack, so events
  // are cleared just before it.
  const Ptr<Effect> last = add(Modifier::Modify(P::MAX_HEALTH).Add(100));
  rat.Model().UpdateEffects(0);
  effects.RemoveEffect(last);
  events.clear();
  rat.Model().UpdateEffects(0);
  EXPECT_FLOAT_EQ(TestFight::HealthOf(rat), 30);
  EXPECT_EQ(events, "");  // nobody attacks it
}

TEST_F(EntityHealthTest, WhoHasNoHealthLeftDies) {
  // Bones takes over DAMAGE from the one that spawns it, which the last line of the test checks.
  test.Put("Bones.template.json", TestFight::Authored("Bones", "DEFAULT", R"({"type": "vantor.PoolableEntity"})", "",
                                                      R"(, "InheritedParameters": [{"_name": "DAMAGE"}])"));
  test.UsePools({"Bones"});
  EntityController& rat =
      test.Make("Rat", "ENEMY", {3, 0, 4},
                R"({"type": "vantor.EntityHealth", "_health": 100, "_deathVFX": {"_prefab": "Bones"}})");
  // Remembers this one life of the rat, so that its end can be told afterwards.
  const VersionedEntityController life = rat;
  rat.SetParameter(P::DAMAGE, 7);
  rat.SetParameter(P::INDESTRUCTIBLE, 1);
  // The editor can take the health of an indestructible entity, so the rat now has 0 and must
  // still live through the next two frames.
  rat.SetParameter(P::CURRENT_HEALTH, 0, ParameterChangeInfo().AttackType(EAttackType::Editor));
  events.clear();
  test.Frames(2);
  EXPECT_TRUE(rat.Enabled());
  rat.SetParameter(P::INDESTRUCTIBLE, 0);
  test.Frames(2);
  EXPECT_TRUE(life.IsOutdated());
  EXPECT_EQ(events, "Global_Killed:Rat");
  EntityController* bones = test.entities->GetController(EntityControllerRequest().ConfigId("Bones"));
  // Stops the test here, since the next lines use the pointer.
  ASSERT_NE(bones, nullptr);
  EXPECT_EQ(bones->TargetPosition(), Vector3(3, 0, 4));
  EXPECT_EQ(bones->GetParameterValue(P::DAMAGE), 7);
}

TEST_F(EntityHealthTest, WhoIsMendedDiesAllTheSame) {
  EntityController& rat = test.Make("Rat", "ENEMY", {}, kHealth);
  const VersionedEntityController life = rat;
  rat.Model().Effects().AddEffect(
      New<Effect>(EffectDefinition::Create(EffectId::CreateCustom(), "cure")
                      .Modifier(ParameterModifierDefinition().Target(P::CURRENT_HEALTH).Add(1)),
                  rat));
  rat.SetParameter(P::CURRENT_HEALTH, 50);
  test.Frames(2);
  // Shows that the cure does work, or the death below would prove little.
  EXPECT_GT(TestFight::HealthOf(rat), 50);
  // The effect is still there and would add health before the next update, but from zero Validate
  // refuses it.
  rat.SetParameter(P::CURRENT_HEALTH, 0, ParameterChangeInfo().AttackType(EAttackType::Projectile));
  test.Frames(2);
  EXPECT_TRUE(life.IsOutdated());
}

TEST_F(EntityHealthTest, MissionsHearOfCuresAndDefeats) {
  const Ref<TestMissions> missions = Serve<TestMissions>(test);
  EntityController& rat = test.Make("Rat", "ENEMY", {}, kHealth);
  // A loss, so the missions hear nothing of it. The next step adds 2.5, which is rounded to the
  // even 2.
  rat.SetParameter(P::CURRENT_HEALTH, 10.4f);
  rat.SetParameter(P::CURRENT_HEALTH, 12.9f);
  rat.SetParameter(P::CURRENT_HEALTH, 0);
  test.Frames(2);
  // Health is filled up again when the rat is reset, and that must not appear here as another
  // cure.
  EXPECT_EQ(missions->told, "HealEntity 2 Rat;DefeatEntities 1 Rat;");
}

TEST_F(EntityHealthTest, SomeLoseHealthByThemselves) {
  EntityController& rat = test.Make(
      "Rat", "ENEMY", {}, R"({"type": "vantor.EntityHealth", "_health": 200, "_drainRate": 0.1, "_drainDelay": 2})");
  // Still within the delay of 2 seconds.
  test.Seconds(1.9);
  EXPECT_EQ(TestFight::HealthOf(rat), 200);
  test.Seconds(2.1);
  // Four seconds have passed, two of them after the delay, at 200 * 0.1 = 20 a second. The
  // tolerance is for the length of the frames.
  EXPECT_NEAR(TestFight::HealthOf(rat), 160, 1);
  EXPECT_EQ(events, "");
}

TEST_F(EntityHealthTest, RangesOfHealthShow) {
  const std::string ranges = std::string(kHealth) + R"(, {"type": "vantor.EntityHealthConditions", "_healthRanges": [
    {"healthRange": [0, 0.3], "lowHealthOverlayVisibility": 0.5, "particleSystemReference": {"_prefab": "Smoke"}},
    {"healthRange": [0, 0.1], "lowHealthOverlayVisibility": 1}]})";
  test.Put("Smoke.template.json", R"({"name": "Smoke"})");
  EntityController &train = test.Make("Train", "PLAYER", {}, ranges), &rat = test.Make("Rat", "ENEMY", {}, ranges);
  rat.SetParameter(P::CURRENT_HEALTH, 5);
  // The rat is in both ranges, but only the PLAYER group changes the overlay.
  EXPECT_EQ(overlay, -1);
  // Ends the rat first, because its own Smoke would be found by name as well.
  rat.EventDispatcher()->Raise<DoResetEntityEvent>();
  test.Frames(2);
  const auto hasSmoke = [&] { return static_cast<bool>(SceneWorld::Current().FindByName("Smoke")); };
  // Both ends of a range belong to it, so 30 of 100 still shows smoke and 31 doesn't. At 5 both
  // ranges are active and the larger visibility counts.
  const struct {
    float health, overlay;
    bool smoke;
  } cases[] = {{25, 0.5f, true}, {5, 1, true}, {50, 0, false}, {30, 0.5f, true}, {31, 0, false}};
  for (const auto& [health, visibility, smoke] : cases) {
    train.SetParameter(P::CURRENT_HEALTH, health);
    test.Frames(2);
    EXPECT_EQ(overlay, visibility) << health;
    EXPECT_EQ(hasSmoke(), smoke) << health;
  }
}

TEST_F(EntityHealthTest, WhoEndsCanHealAnother) {
  EntityController& train = test.Make("Train", "PLAYER", {}, kHealth);
  train.SetParameter(P::CURRENT_HEALTH, 50);
  EntityController& heart = test.Make("Heart", "DEFAULT", {},
                                      R"({"type": "vantor.EntityHealing", "_target": {"_targetBehaviours": [)" +
                                          TestFight::StepsFrom("Group _groups=PLAYER") + "]}}");
  heart.SetParameter(P::HEALING, 7.9f);
  // The healing happens during the reset itself, so no frame has to pass.
  heart.EventDispatcher()->Raise<DoResetEntityEvent>();
  // 50 and the whole part of 7.9.
  EXPECT_EQ(TestFight::HealthOf(train), 57);
}

}  // namespace
}  // namespace vantor
