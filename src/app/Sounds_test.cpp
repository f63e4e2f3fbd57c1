/*
 * Listens to every sound that starts and compares the names with what should be heard for wagons,
 * burrs, abilities, low health and a tap. The listener gathers names in a set, and Heard() lets
 * time pass, hands the set over and begins a new one. So each step first empties the set, then
 * causes one thing, then asks. Comparing whole sets finds sounds that are too many as well as
 * those that are missing.
 */
#include <set>

#include "app/ArenaTesting.h"
#include "app/StationTesting.h"
#include "engine/sound/AudioDevice.h"
#include "engine/sound/AudioSource.h"
#include "world/gameplay/GameplayService.h"
#include "world/spawning/SpawningData.h"

namespace vantor {
namespace {

using namespace engine;
using Names = std::set<std::string>;

class SoundsTest : public MeasuredArenaTest {
 protected:
  SoundsTest() {
    // So much health that no burr ends the run or brings the train near the heartbeat. The maximum
    // goes first, so the health fits below it.
    Train().SetParameter(P::MAX_HEALTH, 1e5f);
    Train().SetParameter(P::CURRENT_HEALTH, 1e5f);
    AudioDevice::Current().Started.Add([this](const AudioSource& source) {
      // The size of the literal counts its closing zero, so 7 characters go, the slash among them:
      // "sounds/train/Tick" becomes "train/Tick".
      const std::string name = source.Clip()->Id().substr(std::size("sounds"));
      if (name != "pickups/Clink") _heard.insert(name);  // whether a Burr drops something is luck
    });
  }
  // In these seconds, and before them since the last call.
  Names Heard(float seconds) {
    test.Seconds(seconds);
    return std::exchange(_heard, {});
  }

 private:
  Names _heard;
};

// Each thing has its sounds, and no others.
TEST_F(SoundsTest, TellWhatHappens) {
  const std::pair<const char*, Names> guns[] = {
      {"bluebell", {"train/Snip", "train/Tick"}},
      {"parcelVan", {"train/Thoomp", "train/Crump"}},
      {"teaCar", {"train/Hiss"}},
      {"dynamoCar", {"train/Crackle", "train/Tick"}},
      {"sorbetCar", {"train/Plop", "train/Ting"}},
      {"lampCar", {"train/Chime", "train/Tick"}},
      {"toolVan", {}},
  };
  for (const auto& [wagon, sounds] : guns) {
    Clear();
    test.Seconds(1);
    // Throws away what was still sounding from the wagon before.
    Heard(0);
    Use(wagon);
    const Names arrival =
        wagon == std::string("toolVan") ? Names{"train/Couple", "train/TapTap"} : Names{"train/Couple"};
    // The name is made a string to compare its letters and not two pointers. The bluebell arrives
    // without a sound.
    EXPECT_EQ(Heard(1), wagon == std::string("bluebell") ? Names() : arrival) << wagon;
    Target(Place(8, 0));
    EXPECT_EQ(Heard(5), sounds) << wagon;
  }
  Clear();

  const std::pair<const char*, Names> burrs[] = {
      {"Nib", {"burrs/Nibble", "train/Knock"}},
      {"Quill", {"burrs/Puff", "train/Knock"}},
      {"Springle", {"burrs/Boing", "train/Knock"}},
      {"Fizzbud", {"burrs/Fizz", "burrs/Bang", "train/Knock"}},
      {"Driftle", {"burrs/Puff", "train/Knock"}},
      {"Clod", {"burrs/Thud", "train/Knock"}},
      {"OldTangle",
       {"Boss", "Whoosh", "Away", "burrs/Arrival", "burrs/Creak", "burrs/Thud", "burrs/Nibble", "train/Knock"}},
  };
  for (const auto& [burr, sounds] : burrs) {
    Heard(1);
    // Held, as it is needed again six seconds later.
    const Ptr sent(&Send(std::string("burrs/") + burr, Place(6, 0)));
    EXPECT_EQ(Heard(6), sounds) << burr;
    if (burr != std::string("Fizzbud")) {
      sent->SetParameter(P::CURRENT_HEALTH, 0);
      // Other sounds may fall into this half second, so the pop just has to be among them.
      EXPECT_TRUE(Heard(0.5f).contains("burrs/Pop")) << burr;
    }
    Clear();
  }
  EXPECT_EQ(Heard(1), Names{"Journey"}) << "the boss is gone";

  const std::pair<const char*, const char*> abilities[] = {
      {"FullWhistle", "Whistle"}, {"FireworkBox", "Bang"}, {"TeaBreak", "Tea"}, {"FullSteam", "Chuff"}};
  for (const auto& [ability, sound] : abilities) {
    Target(Place(6, 0));
    // After the target is placed, so its arrival isn't taken for a sound of the ability.
    Heard(0);
    Get<GameplayService>()->SpawnEntity(
        SpawningData().Tag("spawner_player").EntityId(std::string("abilities/") + ability));
    EXPECT_EQ(Heard(3), Names{std::string("abilities/") + sound}) << ability;
  }
}

TEST_F(SoundsTest, TheHeartBeatsWhileLittleIsLeft) {
  Use("toolVan");
  Clear();
  Heard(1);
  // The order matters: the knock comes when health falls, from 100000 to 40000 and on to 20000.
  // The rise to 60000 is silent and ends the heartbeat.
  const std::pair<float, Names> cases[] = {{0.4f, {"train/Knock"}}, {0.2f, {"train/Knock", "train/Heart"}}, {0.6f, {}}};
  for (const auto& [fraction, sounds] : cases) {
    Train().SetParameter(P::CURRENT_HEALTH, 1e5f * fraction);
    EXPECT_EQ(Heard(1), sounds) << fraction;
  }
  // The set tells what has started, not what goes on, so a beat that was never stopped is found
  // here.
  EXPECT_EQ(AudioDevice::Current().CountPlaying({Content::Current().Load<AudioClip>("sounds/train/Heart")}).all, 0);
}

TEST_F(StationTest, ATouchIsHeardInItsFrame) {
  Names heard;
  AudioDevice::Current().Started.Add([&](const AudioSource& source) { heard.insert(source.Clip()->Id()); });
  Tap("Pause");
  // No time passes after the tap. Names are whole here, as this listener doesn't shorten them.
  EXPECT_TRUE(heard.contains("sounds/Click"));
}

}  // namespace
}  // namespace vantor
