// Three fingers of somebody who doesn't look, on the whole game: whatever they do, nothing may fail or be stuck. For a
// longer search:
//   SCREENS_SEED=2 SCREENS_SECONDS=600 app_tests --gtest_filter='ScreensMonkey.*'
#include <algorithm>
#include <cstdlib>
#include <iostream>
#include <set>

#include "app/Testing.h"
#include "engine/base/Random.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/EventSystem.h"
#include "entities/simulation/SimulationService.h"
#include "framework/scenes/ScenesCommands.h"
#include "loadout/equipment/EquipmentRewardResource.h"
#include "loadout/equipment/EquipmentService.h"
#include "progress/chapters/StagesService.h"
#include "progress/daily/MissionsService.h"
#include "progress/missions/MissionInfo.h"
#include "progress/rewards/Reward.h"
#include "progress/rewards/RewardService.h"
#include "screens/tutorials/TutorialService.h"
#include "ui/components/ButtonView.h"
#include "ui/views/PopupController.h"
#include "ui/views/UIService.h"
#include "world/level/InfiniteLevelView.h"

namespace vantor {
namespace {

using namespace engine;

// One frame of play is MoveFingers(), then LetThingsHappen(), then the frame itself. Both draw
// from the same dice, so one more or one fewer draw anywhere changes what a given seed does from
// there on.
class ScreensMonkey : public PlayedGame {
 protected:
  ScreensMonkey() {
    std::swap(config->economy.tutorialRequirements, tutorials);
    auto& stages = config->level_design.stages;
    constexpr const char* kBiomes[] = {"forest", "desert", "swamp", "ice", "volcano"};
    // The biomes go round: stage 7 takes 7 % 5 = 2 and gets tiles/swamp/Landmark. The config is
    // altered before Start(), so the game begins with these short stages.
    for (size_t i = 0; i < stages.size(); ++i) {
      stages[i].stagePools = {"tiles/Start", "tiles/" + std::string(kBiomes[i % 5]) + "/Landmark", "tiles/Station"};
    }
    // After the loop, because it replaces the forest landmark that stage 0 got there.
    stages[0].stagePools[1] = "tiles/WagonSuitcase";
    config->combat.common.respawnCountdownSeconds = 3;
    Start();
    AwaitElement("Pause");
    IRewardedAds::Use(ads);
  }

  bool Chance(float chance) { return dice.Range(0.f, 1.f) < chance; }
  // The list must not be empty. The index relies on Range leaving out its upper end, as the pick
  // from kScreens does, too.
  auto Any(const auto& list) { return list[static_cast<size_t>(dice.Range(0, static_cast<int>(list.size())))]; }
  // The game's own clock, so the length of the search and the wait for a stuck screen don't depend
  // on how fast the machine is.
  double Now() { return test.app.Clock().RealTime(); }

  // The middle of the button in pixels, or nothing if no canvas is above it.
  static std::optional<Vector2> PlaceOf(const ButtonView& button) {
    const auto canvas = button.Owner().GetInParents<Canvas>();
    if (!canvas) return {};
    return canvas->ToScreen(button.Transform().TransformPoint(button.RectTransform()->Rect().Center()));
  }
  // Mostly on buttons.
  Vector2 Somewhere() {
    // Four of five touches aim at a button, whether or not it can be touched just then. One
    // without a canvas falls through to any point of the screen.
    const auto buttons = SceneWorld::Current().FindAll<ButtonView>();
    if (!buttons.empty() && Chance(0.8f)) {
      if (const auto place = PlaceOf(*Any(buttons))) return *place;
    }
    return {dice.Range(0.f, 1.f) * static_cast<float>(screen.width),
            dice.Range(0.f, 1.f) * static_cast<float>(screen.height)};
  }
  void MoveFingers() {
    Input& input = Input::Current();
    // A finger does one thing a frame at most. Held ones are lifted with 30 %, so they stay down
    // for about three frames; the 3 % for a move apply to the other 70 %, which makes about 2 %.
    for (int i = 0; i < 3; ++i) {
      std::optional<Vector2>& finger = fingers[i];
      if (!finger && Chance(0.03f)) {
        finger = Somewhere();
        input.PressPointer(i, *finger);
      } else if (finger && Chance(0.3f)) {
        // The exchange marks the finger as lifted and hands over its last place, where it is
        // released.
        input.ReleasePointer(i, *std::exchange(finger, {}));
      } else if (finger && Chance(0.03f)) {
        finger = *finger + Vector2{dice.Range(-80.f, 80.f), dice.Range(-80.f, 80.f)};
        input.MovePointer(i, *finger);
      }
    }
  }
  // Ads end, trains are lost, screens turn and shrink, frames take long, players look at something else, and the game
  // begins anew, as when another player signs in.
  void LetThingsHappen() {
    // Asked before the check below, so the game can also begin anew while it is still starting.
    // Forgetting the ad keeps the next lines from answering one of the former game.
    if (Chance(0.0004f)) {
      ScenesCommands::RestartGame();
      ads->ad.reset();
    }
    if (!ServicesManager::Instance().IsInitialized()) return;
    if (ads->ad && Chance(0.02f)) {
      // The ad is taken out before it gets its result, so one that is asked for in answer to it
      // isn't thrown away.
      std::exchange(ads->ad, {})->TrySetResult(Chance(0.3f) ? AD_STATUS::FAILED : AD_STATUS::SUCCEEDED);
    }
    EntityController* train = Train();
    if (train != nullptr && Chance(0.0008f)) train->SetParameter(EntityParameters::CURRENT_HEALTH, 0);
    if (train != nullptr && Chance(0.0008f)) train->SetParameter(EntityParameters::INDESTRUCTIBLE, 1);
    if (train != nullptr && Chance(0.0008f)) MoveOn(*train);
    if (Chance(0.0005f)) Get<RewardService>()->GetReward("chest_rare")->Show();
    if (Chance(0.001f)) ChangeGear();
    const auto missions = Get<MissionsService>();
    if (Chance(0.0004f)) missions->ForceComplete(Any(missions->GetActiveMissions())->Id());
    constexpr int kScreens[][2] = {{1080, 1920}, {1920, 1080}, {1536, 2048}, {0, 0}, {720, 1600}};
    if (Chance(0.0006f)) {
      const auto& shape = kScreens[dice.Range(0, 5)];
      screen.SetSize(shape[0], shape[1]);
    }
    // Without this a screen of no size would wait for the next change of shape, which is rare; so
    // it is back after 20 frames on average.
    if (screen.width == 0 && Chance(0.05f)) screen.SetSize(1080, 1920);
    if (seed % 2 == 1 && Chance(0.0003f)) {  // the others see all tutorials
      const auto lessons = Get<TutorialService>();
      Chance(0.5f) ? lessons->SkipTutorial() : lessons->ResetTutorialProgression();
    }
    auto& clock = static_cast<SteppedClock&>(test.app.Clock());
    if (Chance(0.0008f)) clock.Advance(2);
    // While he is away a leap of the date is fifty times as likely, and one in five is a whole
    // week.
    if (Chance(isAway ? 0.01f : 0.0002f)) clock.SetUtcNow(clock.UtcNow() + std::chrono::days(Chance(0.2f) ? 7 : 1));
    // Both lines may act in one frame, so he can leave and be back before the game has run on.
    if (!isAway && Chance(0.0005f)) SetAway(true);
    if (isAway && Chance(0.03f)) SetAway(false);
  }
  // With new locomotives, too, in the middle of whatever he does.
  void ChangeGear() {
    // The item that is put on is drawn from all he has, so it needn't be the one that just came.
    const auto gear = Get<EquipmentService>();
    const EquipmentItemConfigDTO item = Any(config->equipment.items);
    Reward().Add(New<EquipmentRewardResource>(gear->FindKind(item.id, Any(item.rarities).rarityId))).Claim();
    Any(gear->GetItems())->TryEquipInSuitableSlot(ItemEquippingPolicy::ToEmptyOrSingleSlot);
    if (Chance(0.3f)) Any(gear->GetSlots())->TryUnequip();
  }
  // To the last stage of all, or to where the station's endless track comes back to its beginning.
  void MoveOn(EntityController& train) {
    if (SceneWorld::Current().FindFirst<InfiniteLevelView>()) {
      // At most 2500 at once: from 1000 the train is moved by 2500, from 4000 by 990, and past
      // 4990 not at all.
      const float way = train.TargetPosition().z;
      return train.AddParameter(EntityParameters::CURRENT_POSITION, std::clamp(4990 - way, 0.f, 2500.f));
    }
    const auto stages = Get<StagesService>();
    stages->SetCurrentChapter(stages->ChaptersCount() - 1);
    stages->SetCurrentStage(2);
    stages->MarkActualStageAsShown();
  }
  // The flag makes leaps of the date likelier and excuses the game from being touchable in the
  // meantime.
  void SetAway(bool away) {
    isAway = away;
    test.app.SetFocus(!away);
    test.app.SetPaused(away);
  }

  static bool CanTouchSomething() {
    return std::ranges::any_of(SceneWorld::Current().FindAll<ButtonView>(), [](const Ref<ButtonView>& button) {
      const auto place = PlaceOf(*button);
      if (!place || !button->CanBeTouched()) return false;
      // That a button takes touches isn't enough: the first thing hit at its middle must belong to
      // it, so one that lies under something else doesn't count.
      const auto hits = EventSystem::Current().FindAt(*place);
      return !hits.empty() && hits[0].object->Transform().IsChildOf(button->Transform());
    });
  }
  std::string Situation() const {
    // Services can't be asked for before they are ready, and being stuck in the start is one of
    // the cases to tell about.
    if (!ServicesManager::Instance().IsInitialized()) return "the start has not ended";
    std::string scenes;
    for (const auto& scene : SceneWorld::Current().Scenes()) scenes += " " + scene->Name();
    return "paused " + std::to_string(Get<SimulationService>()->IsPaused()) + ", scenes" + scenes + "\n" +
           Get<UIService>()->Popups().GetStateDescription();
  }

  // Must stay above the dice, as members are initialized in the order of their declaration.
  const int seed = Asked("SCREENS_SEED", 1);
  Random dice{static_cast<uint64_t>(seed)};
  Screen& screen = Device::Current().screen;
  const Ptr<TestAds> ads = New<TestAds>();
  // The last place in pixels, or empty while the finger is up.
  std::optional<Vector2> fingers[3];
  bool isAway = false;
};

TEST_F(ScreensMonkey, BreaksNothing) {
  const double end = Now() + Asked("SCREENS_SECONDS", 60);
  // Beginnings of the messages that were told, so what fails in every frame is reported once.
  // Messages which differ after 160 characters count as the same.
  std::set<std::string> told;
  double lastTouchable = Now();
  int runs = 0;
  SceneWorld::Current().Loaded.Add([&](const Ptr<Scene>& scene) { runs += scene->Name() == "GameplayScene" ? 1 : 0; });
  while (Now() < end) {
    MoveFingers();
    LetThingsHappen();
    test.Frames();
    // Taking the log leaves an empty one behind, so no entry is read twice.
    for (const LogEntry& entry : std::exchange(test.log, {})) {
      if (entry.text.find("[UserCancelled]") != std::string::npos) continue;        // he closed the store
      if (entry.text.find("during services reset") != std::string::npos) continue;  // twice within a moment
      if (entry.text == "ItemUpgraded: slot is null") continue;                     // taken off behind its popup
      if (entry.kind != LogKind::Log && told.insert(entry.text.substr(0, 160)).second)
        ADD_FAILURE() << entry.text << "\n" << entry.stackTrace;
    }
    // Hit tests for all buttons are slow, so they are done in one of 25 frames.
    if (Time().frame % 25 != 0) continue;
    // Time that stands still counts as stuck even if a button is in reach, except while an ad can
    // be closed.
    const bool canGoOn = CanTouchSomething() && (Time().slowestHold > 0 || HasElement("CloseAd"));
    // These states put the clock back, so the 30 seconds begin when the last of them is over.
    if (screen.width == 0 || isAway || ads->ad || canGoOn) lastTouchable = Now();
    if (Now() - lastTouchable < 30) continue;
    TakePicture("screens_stuck_" + std::to_string(seed));
    FAIL() << "Nothing can be touched: " << Situation();
  }
  std::cout << runs << " runs\n";
}

}  // namespace
}  // namespace vantor
