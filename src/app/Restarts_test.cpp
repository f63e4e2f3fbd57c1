// The game begins anew in the middle of whatever it does, as when another player signs in. For a longer search:
//   RESTARTS_SEED=2 RESTARTS=500 app_tests --gtest_filter='RestartsTest.*'
#include "app/StationTesting.h"
#include "engine/base/Random.h"
#include "engine/base/Waits.h"
#include "engine/content/AssetLoader.h"
#include "engine/content/Testing.h"
#include "framework/scenes/ScenesCommands.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "inventory/resources/ResourceKeys.h"
#include "ui/loading/ALoadingScreenView.h"

namespace vantor {
namespace {

using namespace engine;

// As from a busy disk.
class SlowLoads : public LoadGate {
 public:
  explicit SlowLoads(uint64_t seed) : _dice(seed) {}
  // The upper bound is drawn first, so short waits are more frequent than long ones. A load waits
  // between 0 and 18 frames, as the end of a range isn't part of it.
  Task<> Pass(std::string) override { return Wait(_dice.Range(0, _dice.Range(1, 20))); }

 private:
  static Task<> Wait(int frames) { co_await Frames(frames); }
  Random _dice;
};

struct RestartsTest : StationTest {
  static bool IsOpen() {
    // The services are asked first, because the context can only be read once they are there.
    return ServicesManager::Instance().IsInitialized() && !SceneWorld::Current().FindFirst<ALoadingScreenView>(true) &&
           Get<GameContextService>()->GetContext() != EGameContext::NONE;
  }
  // Answers what he did.
  std::string TouchSomething() {
    std::vector<std::string> there;
    for (const char* name :
         {"Play", "Shop", "Workshop", "Road", "Settings", "Missions", "Pause", "Quit", "Left", "Home"}) {
      if (HasElement(name)) there.emplace_back(name);
    }
    if (there.empty()) return "nothing";
    // Chosen only among what is on the screen now, so Tap() doesn't wait for something that isn't
    // there.
    const std::string& name = there[static_cast<size_t>(dice.Range(0, static_cast<int>(there.size())))];
    Tap(name);
    return name;
  }

  // Declared before the dice, which are initialized from it. The same seed repeats the same
  // choices.
  const uint64_t seed = static_cast<uint64_t>(Asked("RESTARTS_SEED", 1));
  Random dice{seed};
};

TEST_F(RestartsTest, InterruptAnything) {
  GiveUp();
  AssetLoader::Current().SetGate(New<SlowLoads>(seed));
  for (int restarts = Asked("RESTARTS", 40); restarts > 0; --restarts) {
    std::string deeds;
    for (int i = dice.Range(1, 4); i > 0; --i) {
      // Half of the waits are shorter than 10 frames, so restarts often fall into a page that is
      // still opening; the others last up to 119.
      const int frames = dice.Range(0, dice.Range(0, 2) == 0 ? 10 : 120);
      deeds += TouchSomething() + " for " + std::to_string(frames) + " frames, ";
      test.Frames(frames);
    }
    ScenesCommands::RestartGame();
    Await(IsOpen, deeds);
    test.Frames(dice.Range(0, 60));
    // Takes the log and leaves an empty one, so each round answers only for its own messages.
    for (const LogEntry& entry : std::exchange(test.log, {})) {
      const bool isFine = entry.kind == LogKind::Log || entry.text.ends_with("Preload it.");
      EXPECT_TRUE(isFine) << deeds << "\n" << entry.text << "\n" << entry.stackTrace;
    }
  }
}

// As a new day does on a slow disk.
TEST_F(RestartsTest, EndAPageThatLoads) {
  Get<PlayerInventoryService>()->SetQuantity(ResourceKeys::trainRoadProgress, 1000);  // the workshop is open
  GiveUp();
  const Ptr<HeldLoads> gate = New<HeldLoads>();
  AssetLoader::Current().SetGate(gate);
  Tap("Workshop");
  test.Frames(3);
  // The first load that is held belongs to the page; at() fails if the tap has loaded nothing.
  const std::string page = gate->Waiting().at(0);
  ScenesCommands::RestartGame();
  const auto isOpen = [&] {
    // Goes over a copy, as releasing a load may change the list.
    for (const std::string& address : std::vector(gate->Waiting())) {
      if (address != page) gate->Release(address);
    }
    return IsOpen();
  };
  Await(isOpen, "the station");
  // The old page gets its load only when the new station is open, and must not disturb it any
  // more.
  gate->Release(page);
  test.Frames(3);
}

}  // namespace
}  // namespace vantor
