/*
 * Plays a first run and checks that the elements on its screen agree with the simulation behind
 * them. The tests push from both ends: they tap buttons and listen for the events that follow, or
 * they set parameters of the train, the energy and the enemies and read fills, stars, colours and
 * texts back from the views. Views follow a change only after some frames, so a few are stepped
 * between a change and its check. Pauses are held as tokens, and the simulation goes on when they
 * are given back.
 */
#include "app/Testing.h"
#include "configuration/game/GameConfigService.h"
#include "engine/interface/CanvasGroup.h"
#include "engine/interface/Image.h"
#include "engine/motion/FeedbackPlayer.h"
#include "engine/types/Records.h"
#include "entities/simulation/RunEvents.h"
#include "loadout/upgrades/UpgradeService.h"
#include "run/train/EntityEnergy.h"
#include "screens/hud/ActivePerksHolderView.h"
#include "screens/hud/CastAbilityButton.h"
#include "screens/hud/CurrentLoadoutView.h"
#include "screens/hud/EnergyCounterView.h"
#include "screens/hud/KillCounter.h"
#include "screens/hud/ScreenOverlays.h"
#include "screens/hud/TrainHealthView.h"

namespace vantor {
namespace {

using namespace engine;
using P = EntityParameters;

// The first run of a new player, which has just begun, and what he does with his fingers.
class HudTest : public PlayedGame {
 protected:
  // The services are fetched only after the ability button is there, when the run is set up. The
  // train is made indestructible so that long waits can't end the run; a test about health has to
  // take that back.
  HudTest() {
    Start();
    AwaitElement("AbilityButton");
    simulation = Get<SimulationService>();
    energy = EntityEnergy::Cached().Get();
    bus = Get<EventDispatcherService>();
    Train()->SetParameter(P::INDESTRUCTIBLE, 1);
  }
  // Remaining seconds of the first ability found. 0 means ready, while -1 means that there is no
  // ability at all, so the two can't be mixed up.
  float Cooldown() {
    for (EntityController& entity : Get<EntityService>()->GetControllers(EEntityGroup::ABILITY)) {
      if (entity.HasEntityComponent<EntityAbility>()) return entity.GetParameterValue(P::COOLDOWN);
    }
    return -1;
  }

  Ref<SimulationService> simulation;
  Ref<EntityEnergy> energy;
  Ref<EventDispatcherService> bus;
};

TEST_F(HudTest, AbilitiesArePaidForAndCoolDown) {
  std::vector<AnalyticsAbilityUsedEvent> used;
  bus->AddListener<AnalyticsAbilityUsedEvent>(
      EventDispatcher::Listener<AnalyticsAbilityUsedEvent>([&](const auto& event) { used.push_back(event); }));
  const float before = energy->Amount();
  Tap("AbilityButton");
  ASSERT_EQ(used.size(), 1u);
  EXPECT_EQ(used[0].abilityId, "fullWhistle");
  EXPECT_EQ(used[0].energyCost, 3);
  // The event carries the energy after the payment, hence 3 less than before the tap.
  EXPECT_NEAR(used[0].currentEnergy, before - 3, 0.1f);
  EXPECT_NEAR(Cooldown(), 6, 0.1f);
  Tap("AbilityButton");
  EXPECT_EQ(used.size(), 1u) << "too early";

  test.Seconds(1);
  EXPECT_NEAR(Cooldown(), 5, 0.15f);
  // The cooldown must stand still with the simulation, so the two readings are compared exactly
  // and not within a tolerance.
  const auto pause = simulation->Pause();
  const float paused = Cooldown();
  test.Seconds(1);
  EXPECT_EQ(Cooldown(), paused);
  pause->Dispose();
  // About one of the 6 seconds had passed before the pause, so five more use up the rest, and the
  // value has to stop at exactly 0.
  test.Seconds(5);
  EXPECT_EQ(Cooldown(), 0);
  // The cooldown is over now, so only the missing energy can hold back the next tap.
  energy->SpendEnergy(10);
  Tap("AbilityButton");
  EXPECT_EQ(used.size(), 1u) << "no energy";

  // A new one gets a button of its own, and a higher level a star.
  Get<UpgradeService>()->AddEntityLevel("fullWhistle", 1, EUpgradeType::RoguelikeIngame);
  Get<UpgradeService>()->AddEntityLevel("teaBreak", 1, EUpgradeType::RoguelikeIngame);
  Get<LoadoutService>()->UpdateLoadout(ELoadoutMask::ABILITY);
  test.Frames(2);
  const auto buttons = SceneWorld::Current().FindAll<CastAbilityButton>();
  ASSERT_EQ(buttons.size(), 2u);
  // The whistle was there at level 1 and is now at 2, which lights the second star. The new
  // ability has only its first level. The indexes rely on the older button being found first.
  EXPECT_TRUE(buttons[0]->Transform().Find("Stars/Star2")->Owner().IsActive());
  EXPECT_FALSE(buttons[1]->Transform().Find("Stars/Star2")->Owner().IsActive());
  EXPECT_EQ(buttons[1]->GetCost(), 5);
}

TEST_F(HudTest, APauseEndsWithTheRunOrWithoutIt) {
  int quits = 0;
  // The check sits in the listener because it is about the moment of the event: the pause must
  // have been lifted before GameQuit is raised, not some frames later.
  bus->AddListener<GameQuit>(EventDispatcher::Listener<GameQuit>([&](const GameQuit&) {
    ++quits;
    EXPECT_FALSE(simulation->IsPaused()) << "the train has to fall";
  }));
  Tap("Pause");
  Await([] { return HasElement("Resume"); });
  EXPECT_TRUE(simulation->IsPaused());
  EXPECT_EQ(SceneWorld::Current().FindAll<CurrentLoadoutResourceViewPlugin>().size(),
            3u);  // what everybody begins with
  // Quit only asks. Right goes back to the pause, which must still hold, and Left further down
  // really ends the run.
  Tap("Quit");
  Tap("Right");
  Await([] { return HasElement("Resume"); });
  EXPECT_TRUE(simulation->IsPaused());
  Tap("Resume");
  // Comes while the popup is already closing, so it must neither ask nor quit. The second of
  // waiting gives a wrong question time to appear.
  Tap("Quit");  // too late
  Await([] { return HasElement("Pause"); });
  test.Seconds(1);
  EXPECT_FALSE(HasElement("Right"));
  EXPECT_FALSE(simulation->IsPaused());
  EXPECT_EQ(quits, 0);

  Tap("Pause");
  Tap("Quit");
  Tap("Left");
  Await([&] { return quits > 0; });
  EXPECT_FALSE(HasElement("Resume"));
}

TEST_F(HudTest, ShowsHowTheRunGoes) {
  // Health, and what hurts.
  Train()->SetParameter(P::INDESTRUCTIBLE, 0);
  // Sets the health to a part of the maximum, checks that the bar is filled by the same part, and
  // returns its colour. With a maximum of 1000, 0.45 sets 450 and expects a fill of 0.45.
  const auto health = [&](float fraction) {
    Train()->SetParameter(P::CURRENT_HEALTH, Train()->GetParameterValue(P::MAX_HEALTH) * fraction);
    test.Frames(2);
    const auto& bar = *Find<TrainHealthView>().Transform().Find("Fill")->Get<Image>();
    EXPECT_NEAR(bar.FillAmount(), fraction, 0.01f);
    return bar.Color();
  };
  const Color full = health(1), half = health(0.45f), last = health(0.2f);
  EXPECT_TRUE(full != half && half != last);
  // The overlay fades and doesn't jump, so it gets time in both directions. The last call left the
  // health at 0.2, which is low enough for it.
  test.Seconds(1);
  EXPECT_GT(Find<LowHealthOverlay>().Get<CanvasGroup>()->Alpha(), 0.9f);
  health(1);
  test.Seconds(1.5);
  EXPECT_LT(Find<LowHealthOverlay>().Get<CanvasGroup>()->Alpha(), 0.05f);

  // Perks.
  Get<UpgradeService>()->AddEntityLevel("oilCan", 2, EUpgradeType::RoguelikeIngame);
  Get<LoadoutService>()->UpdateLoadout(ELoadoutMask::PERK);
  test.Frames(5);
  const Transform& perk = Find<PerkView>().Transform();
  EXPECT_TRUE(perk.Find("Stars/Star2")->Owner().IsActive());
  EXPECT_FALSE(perk.Find("Stars/Star3")->Owner().IsActive());
  EXPECT_EQ(perk.Get<CanvasGroup>()->Alpha(), 1);

  // The fallen.
  int told = 0;
  bus->AddListener<KillCounterChanged>(
      EventDispatcher::Listener<KillCounterChanged>([&](const KillCounterChanged& event) { told = event.count; }));
  // Asks for the group anew at each call, so enemies that came or fell in the meantime are taken
  // into account.
  const auto burrs = [] { return Get<EntityService>()->GetControllers(EEntityGroup::ENEMY); };
  Await([&] { return burrs().Count() > 0; });
  // Counted before they are struck down. The counter may show more than this, as others can have
  // fallen earlier or fall during the second of waiting, hence the comparison with at least.
  const int fallen = static_cast<int>(burrs().Count());
  for (EntityController& burr : burrs()) burr.SetParameter(P::CURRENT_HEALTH, 0);
  test.Seconds(1);
  EXPECT_GE(told, fallen);
  EXPECT_TRUE(Shows(std::to_string(told)));
}

TEST_F(HudTest, EnergyFillsItsBarInSeveralWays) {
  auto& counter = Find<EnergyCounterView>();
  // Without this the energy would refill between setting an amount and reading the bar.
  energy->Controller().SetParameter(P::AMOUNT_PER_SECOND, 0);
  // FractionOfOne shows the part after the point, 3.25 giving 0.25. A maximum divides: 4 of 8 is
  // 0.5. A step starts again when it is full: 7 with a step of 5 leaves 2, and 2 / 5 is 0.4. A
  // maximum or step of 0 must give an empty bar and not a division by zero.
  const struct {
    const char* fields;
    float amount, fill;
  } cases[] = {
      {R"({"_mode": "FractionOfOne"})", 3.25f, 0.25f},
      {R"({"_mode": "FractionOfMax"})", 4, 0.4f},
      {R"({"_mode": "FractionOfArtificialMax", "_artificialMax": 8})", 4, 0.5f},
      {R"({"_mode": "FractionOfArtificialMax", "_artificialMax": 0})", 4, 0},
      {R"({"_mode": "FractionOfArtificialStep", "_artificialStepLimit": 5})", 7, 0.4f},
      {R"({"_mode": "FractionOfArtificialStep", "_artificialStepLimit": 0})", 7, 0},
  };
  for (const auto& [fields, amount, fill] : cases) {
    RecordFromJson(TypeInfoOf<EnergyCounterView>(), &counter, fields);
    energy->Controller().SetParameter(P::AMOUNT, amount);
    test.Frames(2);
    EXPECT_NEAR(counter.Transform().Find("Pressure")->Get<Image>()->FillAmount(), fill, 0.001f) << fields;
    // The text shows whole points cut off, not rounded: 3.25 reads 3.
    EXPECT_TRUE(Shows(std::to_string(static_cast<int>(amount))));
  }

  // Or the bar only shows that time goes on in the run.
  RecordFromJson(TypeInfoOf<EnergyCounterView>(), &counter,
                 R"({"_mode": "ConstantProgress", "_constantProgress": 100})");
  const auto fill = [&] { return counter.Transform().Find("Pressure")->Get<Image>()->FillAmount(); };
  test.Frames();
  const float before = fill();
  test.Seconds(1);
  // A progress of 100 means a hundred seconds for a full bar, so one second adds 0.01.
  EXPECT_NEAR(fill(), before + 0.01f, 0.0005f);
  const TokenHold pause(simulation->Pause());
  test.Frames();
  const float paused = fill();
  test.Seconds(1);
  EXPECT_EQ(fill(), paused);
}

// Each whole point is felt, and a gift more than that.
TEST_F(HudTest, EnergyPulsesByThePointAndJumpsWhenItIsGiven) {
  const Transform& counter = Find<EnergyCounterView>().Transform();
  // Names the feedbacks that are playing and stops them, so each call tells only what has started
  // since the last one.
  const auto felt = [&] {
    std::string played;
    for (const char* name : {"Pulse", "Added"}) {
      const auto player = counter.Find(name)->Get<FeedbackPlayer>();
      if (player->IsPlaying()) played += name;
      player->Stop();
    }
    return played;
  };
  energy->Controller().SetParameter(P::AMOUNT_PER_SECOND, 0);
  energy->Controller().SetParameter(P::AMOUNT, 2.5f, ParameterChangeInfo::Service());
  test.Frames(2);
  // Throws away what setting the start amount or the run itself has set off.
  felt();
  // 2.5 + 0.4 is 2.9, still below the next whole point. The 0.2 after it makes 3.1 and passes 3,
  // which is worth one pulse.
  energy->AddEnergy(0.4f);
  test.Frames(2);
  EXPECT_EQ(felt(), "");
  energy->AddEnergy(0.2f);
  test.Frames(2);
  EXPECT_EQ(felt(), "Pulse");
  test.Frames(2);
  EXPECT_EQ(felt(), "") << "once";
  // From 3.1 to 8 several whole points are passed at once, yet only the feedback for a gift may
  // play, without a pulse beside it.
  energy->Controller().SetParameter(P::AMOUNT, 8);
  test.Frames(2);
  EXPECT_EQ(felt(), "Added");
}

// Below 2 points the offer comes, above 4 it goes, and it comes late.
TEST_F(HudTest, OffersEnergyForAnAdOnce) {
  const CommonConfigDTO& config = Get<GameConfigService>()->GameConfig().combat.common;
  energy->Controller().SetParameter(P::AMOUNT_PER_SECOND, 0.001f);
  const auto offers = [&](float amount) {
    energy->Controller().SetParameter(P::AMOUNT, amount);
    test.Frames(3);
    return HasElement("MoreSteam");
  };
  EXPECT_FALSE(offers(1)) << "too early";
  {
    // The simulation stands still meanwhile, but the delay runs out all the same, and the offer is
    // there directly afterwards.
    const TokenHold pause(simulation->Pause());  // the wait is in game time
    test.Seconds(config.addEnergyRewardedButtonDelay);
  }
  EXPECT_TRUE(offers(1));
  // 3 lies between the two limits, so the answer depends on the way there: after 1 the offer
  // stays, after 5 it stays away. This keeps the button from flickering around a single limit.
  EXPECT_TRUE(offers(3));
  EXPECT_FALSE(offers(5));
  EXPECT_FALSE(offers(3));
  EXPECT_TRUE(offers(1.5f));
  Tap("MoreSteam");
  EXPECT_TRUE(simulation->IsPaused());
  SeeAd();
  Await([&] { return !simulation->IsPaused(); });
  // The 1.5 from before plus a gift of 5.
  EXPECT_NEAR(energy->Amount(), 6.5f, 0.1f);
  EXPECT_FALSE(offers(1)) << "had it";
}

TEST_F(HudTest, AnAdThatFailsGivesNoEnergyAndLetsTheRunGoOn) {
  const auto ads = New<TestAds>();
  // Must be in place before the button is tapped, so that the ad asked for is one whose result the
  // test decides.
  IRewardedAds::Use(ads);
  energy->Controller().SetParameter(P::AMOUNT_PER_SECOND, 0.001f);
  {
    const TokenHold pause(simulation->Pause());
    test.Seconds(Get<GameConfigService>()->GameConfig().combat.common.addEnergyRewardedButtonDelay);
  }
  energy->Controller().SetParameter(P::AMOUNT, 1);
  Tap("MoreSteam");
  EXPECT_TRUE(simulation->IsPaused());
  ads->ad->SetResult(AD_STATUS::FAILED);
  test.Frames(2);
  EXPECT_FALSE(simulation->IsPaused());
  EXPECT_NEAR(energy->Amount(), 1, 0.1f);
  // The amount is still below 2, but the failed ad has used up the offer.
  EXPECT_FALSE(HasElement("MoreSteam"));
}

}  // namespace
}  // namespace vantor
