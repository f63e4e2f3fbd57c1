/*
 * Tests effects on live entities, from the sums that modifiers make of a parameter to the visuals,
 * traits and listeners around them. The fixture spawns a monster that mostly receives effects and
 * a caster that gives them. A test adds effects directly, or through a trait whose targets it
 * names in a static list, then runs updates or whole frames and reads the parameters. Several
 * tests let a listener end the monster in the middle of an update, to pin down what must still
 * hold then. A log entry that a test leaves behind fails it.
 */
#include "entities/model/EffectsContainer.h"

#include <gtest/gtest.h>

#include "engine/base/Allocations.h"
#include "engine/picture/Material.h"
#include "engine/types/Describe.h"
#include "entities/model/CustomTraitsApplier.h"
#include "entities/model/EntityEvents.h"
#include "entities/model/PoolableEntity.h"
#include "entities/model/TargetingEvent.h"
#include "entities/model/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;
using Modifier = ParameterModifierDefinition;
using Type = EValueCalculationType;
constexpr auto kBase = EEntityParameterMode::Base, kModified = EEntityParameterMode::Modified;

// Acts on whomever the test names.
struct ListedTargets : ATraitTargets {
  std::span<EntityController* const> Find() override { return *list; }
  std::vector<EntityController*>* list;
};
struct ListedTrait : ATraitDefinition {
  static void Describe(TypeBuilder& type) { type.Class<ListedTrait>("Test.ListedTrait").Base<ATraitDefinition>(); }
  Ptr<ATraitTargets> MakeTargets(EntityController&) const override {
    // Kept for the test, which raises the target event by hand; with several traits it is the
    // latest one's.
    last = New<ListedTargets>();
    last->list = &list;
    return last;
  }
  static inline std::vector<EntityController*> list;
  static inline Ptr<ListedTargets> last;
};

class EffectsTest : public testing::Test {
 protected:
  // So 10 scaled by the caster's attack becomes 15, as does 10 percent of that attack.
  EffectsTest() { caster.SetParameter(P::ATTACK, 150); }
  ~EffectsTest() override {
    // Both are static and would carry over into the next test, with pointers to entities of this
    // one.
    ListedTrait::list.clear();
    ListedTrait::last = nullptr;
    // The text is read on failure alone, so an empty log is never indexed.
    EXPECT_EQ(test.log.size(), 0u) << test.log[0].text;
  }
  // An effect of its own kind.
  Ptr<Effect> Add(EntityController& entity, const EffectDefinition& definition) {
    return entity.Model().Effects().AddEffect(New<Effect>(definition, caster));
  }
  static EffectDefinition Make(const std::vector<Modifier>& modifiers = {}) {
    // A new id per call, so two results of Make stand side by side on an entity, while adding one
    // result twice meets the effect already there.
    EffectDefinition definition = EffectDefinition::Create(EffectId::CreateCustom(), "effect");
    definition.modifiers = modifiers;
    return definition;
  }
  Ptr<ListedTrait> Trait(const std::string& effect) {
    // The type must be known before the asset that names it is loaded. Text for the effect is
    // spliced in behind its modifiers, so it begins with a comma.
    TypeRegistry::Current().Add<ListedTrait>();
    test.Put("Trait.asset.json", R"({"type": "Test.ListedTrait", "_effects": [{"type": "vantor.EffectDefinitionSO",
      "_modifiers": [{"target": {"_name": "DAMAGE"}, "targetMode": "Modified", "calculationType": "AddConstant",
      "constant": 5}])" + effect + "}]}");
    test.Mount();
    return Content::Current().Load<ListedTrait>("Trait");
  }
  static bool Has(EntityController& entity) { return !entity.Model().Effects().IsEmpty(); }

  TestEntities test;
  Ptr<EntityConfigSO> config = TestEntities::Config("Monster");
  EntityController &monster = test.Spawn<>(config), &caster = test.Spawn<>(config);
};

// DAMAGE is 100 and RANGE 10; frames take a quarter of a second.
TEST_F(EffectsTest, ModifiersChangeParameters) {
  const Modifier damage = Modifier::Modify(P::DAMAGE), base = Modifier().Target(P::DAMAGE);
  const auto part = [&](Type type, float percent) {
    return damage.CalculationType(type).Source(P::RANGE).Constant(percent);
  };
  struct Case {
    const char* name;
    std::vector<Modifier> modifiers;
    float baseValue, modifiedValue;  // of DAMAGE
    int frames = 1;
  };
  // Modifiers work in list order on a running value: 100 + 10 = 110, and half of that added gives
  // 165, while half of the base value gives 160. Changes to the base value stay and add up, and
  // the modified value shows them one frame behind: three frames of 10 make 130 and 120. Per
  // second, 8 becomes 2 in a frame of 0.25 s. With an interval of 1 s nothing has happened after
  // four frames, and the second change comes in the tenth: 108 after nine, 116 after ten.
  const Case cases[] = {
      {"empty", {damage}, 100, 0},
      {"set", {damage.Set(10)}, 100, 10},
      {"add", {damage.Add(10)}, 100, 110},
      {"remove", {damage.CalculationType(Type::RemoveConstant).Constant(10)}, 100, 90},
      {"set a part", {part(Type::SetValuePercentage, 50)}, 100, 5},
      {"add a part", {part(Type::AddValuePercentage, 50)}, 100, 105},
      {"remove a part", {part(Type::RemoveValuePercentage, 50)}, 100, 95},
      {"lasts as long as the effect, and isn't counted twice", {damage.Add(10)}, 100, 110, 5},
      {"set, then add", {damage.Set(10), damage.Add(5)}, 100, 15},
      {"add, then set", {damage.Add(5), damage.Set(10)}, 100, 10},
      {"a part of what is modified already",
       {damage.Add(10),
        damage.CalculationType(Type::AddValuePercentage).Source(P::DAMAGE).SourceMode(kModified).Constant(50)},
       100,
       165},
      {"a part of the base value",
       {damage.Add(10), damage.CalculationType(Type::AddValuePercentage).Source(P::DAMAGE).Constant(50)},
       100,
       160},
      {"a base value, which shows a frame later", {base.Add(10)}, 110, 100},
      {"a base value again and again", {base.Add(10)}, 130, 120, 3},
      {"per second", {base.Add(8).Frequency(EValueUpdateFrequency::PerSecond)}, 104, 102, 2},
      {"not yet due", {base.Add(8).Frequency(EValueUpdateFrequency::EachInterval).Time(1)}, 100, 100, 4},
      {"due", {base.Add(8).Frequency(EValueUpdateFrequency::EachInterval).Time(1)}, 108, 108, 9},
      {"due again", {base.Add(8).Frequency(EValueUpdateFrequency::EachInterval).Time(1)}, 116, 108, 10},
      {"by the caster's attack", {damage.Add(10).UseSourceAttack()}, 100, 115},
      {"from the caster",
       {damage.CalculationType(Type::AddValuePercentage)
            .Source(P::ATTACK)
            .SourceEntity(EAffectedEntity::TraitCaster)
            .Constant(10)},
       100,
       115},
      {"no parameter", {Modifier().Add(10)}, 100, 100},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    // Base values outlast the effect that changed them, so each case starts by setting them again.
    monster.SetParameter(P::DAMAGE, 100);
    monster.SetParameter(P::RANGE, 10);
    const EffectDefinition definition = Make(one.modifiers);
    Add(monster, definition);
    for (int i = 0; i < one.frames; ++i) monster.Model().UpdateEffects(0.25f);
    EXPECT_FLOAT_EQ(monster.GetParameterValue(P::DAMAGE, kBase), one.baseValue);
    EXPECT_FLOAT_EQ(monster.GetParameterValue(P::DAMAGE), one.modifiedValue);
    monster.Model().Effects().RemoveEffect(definition.id);
    // One more count without the effect brings the modified value back to the base value, which
    // keeps what the effect did to it.
    monster.Model().UpdateEffects(0.25f);
    EXPECT_FLOAT_EQ(monster.GetParameterValue(P::DAMAGE), one.baseValue);
  }
  Add(monster, Make({Modifier().Target(P::AMOUNT).TargetEntity(EAffectedEntity::TraitCaster).Add(2)}));
  monster.Model().UpdateEffects(0.25f);
  monster.Model().UpdateEffects(0.25f);
  EXPECT_EQ(caster.GetParameterValue(P::AMOUNT, kBase), 4);
}

TEST_F(EffectsTest, ListenersMaySetParametersAndEndLives) {
  std::vector<float> heard;
  const auto health = [&](const EntityParameterDTO& change) {
    heard.push_back(change.modifiedValue);
    EXPECT_EQ(change.sourceInfo.attackType, EAttackType::Effect);
    monster.SetParameter(P::AMOUNT, 3);
    monster.SetParameter(P::DAMAGE, 7);  // modified later in the same count
    // A count for another entity, nested in this one, mustn't disturb it.
    test.Spawn<>(config).Model().UpdateEffects(0);
  };
  monster.Model().Parameters().Subscribe(P::CURRENT_HEALTH, health);
  Add(monster, Make({Modifier::Modify(P::CURRENT_HEALTH).Add(1), Modifier::Modify(P::DAMAGE).Add(2)}));
  monster.Model().UpdateEffects(0.25f);
  EXPECT_EQ(heard, (std::vector<float>{1}));
  EXPECT_EQ(monster.GetParameterValue(P::AMOUNT), 3);
  EXPECT_EQ(monster.GetParameterValue(P::DAMAGE, kBase), 7);

  // Ends the monster with the change of MAX_SPEED still to come in the same count.
  monster.Model().Parameters().Subscribe(
      P::RANGE, [&](const EntityParameterDTO&) { monster.EventDispatcher()->Raise<DoResetEntityEvent>(); });
  Add(monster, Make({Modifier::Modify(P::RANGE).Add(1), Modifier::Modify(P::MAX_SPEED).Add(2)}));
  monster.Model().UpdateEffects(0.25f);
  EXPECT_FALSE(monster.Enabled());
}

TEST_F(EffectsTest, ValidatorsHaveTheLastWord) {
  EntityParametersContainer& parameters = monster.Model().Parameters();
  int changes = 0;
  parameters.Subscribe(P::CURRENT_HEALTH, [&](const EntityParameterDTO&) { ++changes; });
  const EntityParametersContainer::Validator atMost100 = [](EEntityParameterMode, const ParameterChangeInfo&, float,
                                                            float& value) { value = std::min(value, 100.0f); };
  parameters.AddValidator(P::CURRENT_HEALTH, atMost100);
  monster.SetParameter(P::CURRENT_HEALTH, 150);
  EXPECT_EQ(monster.GetParameterValue(P::CURRENT_HEALTH), 100);
  // Cut to 100 both times, which is the value already there, so listeners aren't called: one
  // change in all, from the 150.
  monster.SetParameter(P::CURRENT_HEALTH, 120);
  monster.SetParameter(P::CURRENT_HEALTH, 100.00001f);
  EXPECT_EQ(changes, 1);
  parameters.RemoveValidator(P::CURRENT_HEALTH, atMost100);
  monster.SetParameter(P::CURRENT_HEALTH, 120);
  EXPECT_EQ(monster.GetParameterValue(P::CURRENT_HEALTH), 120);
  // A parameter made by default is invalid: the fallback 5 comes back and an error is logged,
  // which has to be cleared for the fixture's check.
  EXPECT_EQ(monster.GetParameterValue(EntityParameter(), kBase, 5), 5);
  EXPECT_TRUE(test.Logged("Invalid parameter", LogKind::Error));
  test.log.clear();
}

TEST_F(EffectsTest, EffectsComeAndGo) {
  EffectsContainer& effects = monster.Model().Effects();
  const auto fire = New<ElementaryDamageType>();
  int ignited = 0;
  test.bus->AddListener<TargetingEvent>([&](const TargetingEvent& event) {
    ignited += event.Type == ETargetingEventType::Global_ElementaryTypeApplied && &event.target == &monster;
  });
  const EffectDefinition burning = Make().Detachable().Duration(1).ParameterChangeType(fire);
  const Ptr<Effect> first = Add(monster, burning);
  effects.Update(0.75f);
  EXPECT_EQ(Add(monster, burning), first);  // begins anew
  Add(monster, Make().ParameterChangeType(fire));
  first->MarkAsDestroyed();  // its time alone counts
  // 0.75 s since the new beginning; counted from the first one it would be 1.5 s, past the
  // duration of 1 s.
  effects.Update(0.75f);
  EXPECT_TRUE(first->IsListed());
  const auto stronger = New<Effect>(burning, caster);
  stronger->Level = 2;
  EXPECT_EQ(effects.AddEffect(stronger), stronger);
  EXPECT_FALSE(first->IsListed());
  // A lifetime equal to the duration is over, as 1 < 1 fails; the endless effect stays alone.
  effects.Update(1);
  EXPECT_EQ(effects.Effects().size(), 1u);
  EXPECT_TRUE(effects.HasElementaryType(fire));
  // The second effect and the stronger one each found fire already on the monster, so it was
  // announced once.
  EXPECT_EQ(ignited, 1);
  effects.Effects()[0]->MarkAsDestroyed();
  effects.Update(0);
  EXPECT_FALSE(effects.HasElementaryType(fire));
  EXPECT_FALSE(Add(monster, Make().Chance(0)));
  EXPECT_TRUE(effects.IsEmpty());
}

TEST_F(EffectsTest, TraitsGiveAndTakeTheirEffects) {
  const auto definition = Trait("");
  const Ptr<vantor::Trait> trait = caster.Model().Traits().CreateTrait(*definition, "rage");
  EntityController& other = test.Spawn<>(config);
  const auto run = [&](std::vector<EntityController*> targets) {
    ListedTrait::list = std::move(targets);
    test.Frames();
    return std::pair(Has(monster), Has(other));
  };
  EXPECT_EQ(run({&monster}), std::pair(true, false));
  EXPECT_EQ(monster.GetParameterValue(P::DAMAGE), 5);
  EXPECT_EQ(run({&other, &monster}), std::pair(true, true));
  EXPECT_EQ(run({&monster, &other}), std::pair(true, true));
  trait->SetLevel(3);
  // The level reaches the effect that is already out there, without a frame in between.
  EXPECT_EQ(monster.Model().Effects().Effects()[0]->Level, 3);
  EXPECT_EQ(run({&other}), std::pair(false, true));
  EXPECT_EQ(monster.GetParameterValue(P::DAMAGE), 0);
  other.Model().Effects().Clear();
  EXPECT_EQ(run({&other}), std::pair(false, true));  // somebody took it away
  ListedTrait::list = {&monster};
  // The event alone makes the trait give its effect, before another frame runs.
  ListedTrait::last->OnTargetsChanged.Raise();
  EXPECT_TRUE(Has(monster));
  caster.Model().Traits().RemoveTrait("rage");
  EXPECT_EQ(run({&monster}), std::pair(false, false));
}

TEST_F(EffectsTest, EachTraitWrittenInPlaceCounts) {
  Trait("");  // the type's name is known now
  const char* trait = R"({"type": "Test.ListedTrait", "_effects": []})";
  test.Put("Brave.template.json",
           std::string(R"({"components": [{"type": "vantor.EntityView", "_entityConfig": {"Id": "brave"}},
    {"type": "vantor.CustomTraitsApplier", "_traitDefinitions": [)") +
               trait + ", " + trait + R"(, "Trait", "Trait"]}]})");
  test.Mount();
  const Ref<SceneObject> object = Content::Current().Load<Template>("Brave")->Instantiate();
  const TraitsContainer& traits = object->Get<EntityView>()->Model().Traits();
  // Two written in place count as two although their text is the same; the asset named twice
  // counts once.
  EXPECT_EQ(traits.Traits().size(), 3u);
}

TEST_F(EffectsTest, WhatFollowsFromTheEndOfAnEffectMayEndTheRest) {
  const auto burning = [] {
    EffectDefinition definition = Make().Detachable().Duration(0.1f);
    // A material of its own for each, or the end of the top one would change nothing and call no
    // listener.
    definition.visualMaterial = New<Material>("Unlit");
    return definition;
  };
  Add(monster, burning());
  Add(monster, burning());
  Add(monster, burning());
  const auto end = [&](const Ptr<Material>&) { monster.EventDispatcher()->Raise<DoResetEntityEvent>(); };
  monster.Model().Effects().OnMaterialChanged().Add(end);
  // 0.2 s is enough to end all three. The newest is on top and goes first; the material changes,
  // the listener resets the monster, and the loop must cope with a list emptied under it.
  monster.Model().UpdateEffects(0.2f);
  EXPECT_FALSE(monster.Enabled());
  EXPECT_FALSE(Has(monster));
}

// What shows its death, or follows from it, reads the values that it had.
TEST_F(EffectsTest, TraitsOnTheirOwnerHoldToItsEnd) {
  monster.Model().Traits().CreateTrait(*Trait(""), "rage");
  ListedTrait::list = {&monster};
  test.Frames(3);
  // Changes the list just before the end, with no update in between; the 5 from the trait must
  // still be readable after the reset.
  Add(monster, Make());  // of the hit that ends it
  monster.EventDispatcher()->Raise<DoResetEntityEvent>();
  EXPECT_EQ(monster.GetParameterValue(P::DAMAGE), 5);
}

TEST_F(EffectsTest, CastersGetTheirShareOfALastHit) {
  monster.Model().Parameters().Subscribe(
      P::CURRENT_HEALTH, [&](const EntityParameterDTO&) { monster.EventDispatcher()->Raise<DoResetEntityEvent>(); });
  const auto each = [](Modifier modifier) {
    return modifier.Frequency(EValueUpdateFrequency::EachInterval).Time(0.1f);
  };
  // The hit comes first and its listener ends the monster, yet the caster's 2 from the same count
  // must arrive. It is 2 and not 4, as no second round follows.
  Add(monster, Make({each(Modifier().Target(P::CURRENT_HEALTH).Add(-5)),
                     each(Modifier().Target(P::AMOUNT).TargetEntity(EAffectedEntity::TraitCaster).Add(2))}));
  monster.Model().UpdateEffects(0.25f);
  monster.Model().UpdateEffects(0.25f);
  EXPECT_FALSE(monster.Enabled());
  EXPECT_EQ(caster.GetParameterValue(P::AMOUNT), 2);
}

TEST_F(EffectsTest, EffectsThatBeginAnewKnowTheirCastersNextLife) {
  const Ref<SceneObject> object = SceneObject::CreateAsleep("Pooled");
  object->Add<PoolableEntity>();
  object->Get<EntityView>()->SetEntityConfig(config);
  object->Transform().SetParent(nullptr);
  EntityController& pooled = object->Get<EntityView>()->Controller();
  const Modifier attack = Modifier().Target(P::AMOUNT).TargetEntity(EAffectedEntity::TraitCaster).Add(2);
  const auto burning = New<EffectDefinition>(Make({attack}).Detachable().Duration(1));
  const Ptr<Effect> effect = monster.Model().Effects().AddEffect(burning, pooled, 0);
  pooled.EventDispatcher()->Raise<DoResetEntityEvent>();
  // The same controller in a new life, while the effect still holds the caster of the old one.
  pooled.View()->InitializeEntity();
  // Adding again prolongs the effect and hands it the caster's present life; otherwise the 2 below
  // would be meant for the life that ended.
  EXPECT_EQ(monster.Model().Effects().AddEffect(burning, pooled, 0), effect);
  monster.Model().UpdateEffects(0.1f);
  EXPECT_EQ(pooled.GetParameterValue(P::AMOUNT), 2);
}

TEST_F(EffectsTest, OfTwoCastersOfATraitOneAlwaysHolds) {
  const auto definition = Trait("");
  EntityController& second = test.Spawn<>(config);
  caster.Model().Traits().CreateTrait(*definition, "rage");
  second.Model().Traits().CreateTrait(*definition, "rage");
  ListedTrait::list = {&monster};
  test.Frames(3);
  // Both traits give the same effect id, so each could push out the other's effect whenever it
  // gives its own. Whichever holds now is kept, and the test doesn't assume whose it is.
  const Ptr<Effect> effect = monster.Model().Effects().Effects()[0];
  test.Frames(3);
  EXPECT_TRUE(effect->IsListed());  // they don't take turns
  EXPECT_EQ(monster.Model().Effects().Effects().size(), 1u);
  effect->Caster()->Model().Traits().Clear();
  test.Frames(2);
  EXPECT_FALSE(effect->IsListed());
  EXPECT_TRUE(Has(monster));
}

TEST_F(EffectsTest, DetachableEffectsAreRefreshedAndLiveOn) {
  const auto definition = Trait(R"(, "_isDetachable": true, "_duration": 0.1)");
  caster.Model().Traits().CreateTrait(*definition, "aura");
  ListedTrait::list = {&monster};
  // Lets the effect and its lists settle, so that the count below sees refreshes alone: these
  // prolong the effect without making a new one.
  test.Frames(10);
  const Ptr<Effect> effect = monster.Model().Effects().Effects()[0];
  EXPECT_EQ(CountAllocations([&] { test.Frames(10); }), 0u);
  EXPECT_TRUE(effect->IsListed());
  ListedTrait::list = {};
  // With no target left it runs out its 0.1 s: still there after three frames, gone after six.
  test.Frames(3);
  EXPECT_TRUE(effect->IsListed());
  test.Frames(3);
  EXPECT_FALSE(effect->IsListed());
}

}  // namespace
}  // namespace vantor
