/*
 * Runs the audio service against settings and clips that the tests put in place, and checks
 * volumes, categories, groups and what reaches the log. Settings and preferences have to be
 * written before Serve, because the start reads them. Clips load through a gate that holds them
 * back until a test releases or fails them, so a test can look at a category that is half loaded.
 * Use counts then show whether a clip is held.
 */
#include "ui/sound/AudioService.h"

#include <gtest/gtest.h>

#include "core/log/Testing.h"
#include "engine/sound/AudioMixer.h"
#include "engine/system/Preferences.h"
#include "ui/sound/AudioClipsCategoryLoader.h"
#include "ui/sound/AudioServiceSettings.h"
#include "ui/sound/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using Names = std::vector<std::string>;

// Ids in capitals name the clips, small letters the assets behind them. Category "none" has no
// clips, so nothing has to be waited for when it loads.
constexpr const char* kCategories = R"([
    {"Id": "one", "Clips": [{"ClipId": "A", "ReferencedClip": "a"}, {"ClipId": "B", "ReferencedClip": "b"}]},
    {"Id": "two", "Clips": [{"ClipId": "C", "ReferencedClip": "c"}]},
    {"Id": "none"}])";

ServiceStatus StatusOfAudio() { return ServicesManager::Instance().GetServiceStatus<AudioService>(); }

// --- start and volumes ---

TEST(AudioServiceTest, KeepsVolumesWithinTheirBounds) {
  // An empty stored value stands for a player without that preference. Music and effects share one
  // column because both have 0.0001 as their lowest volume, while the master has 0.001.
  struct Case {
    std::optional<float> stored;
    float master, others, masterDecibels, otherDecibels;
  };
  // Decibels are 20 * log10(volume): a stored 0 is raised to 0.001 for the master, which gives
  // -60, and to 0.0001 for the others, which gives -80. A stored 1.5 is cut to 1, which gives 0.
  for (const Case& c : {Case{{}, 1, 1, 0, 0}, Case{0, 0.001f, 0.0001f, -60, -80}, Case{1.5f, 1, 1, 0, 0},
                        Case{0.1f, 0.1f, 0.1f, -20, -20}}) {
    TestSounds test;
    test.PutSettings(kCategories);
    Preferences& preferences = Preferences::Current();
    for (const char* key : {"MASTER_VOLUME", "MUSIC_VOLUME", "SFX_VOLUME"}) {
      if (c.stored) preferences.SetFloat(key, *c.stored);
    }
    const auto service = test.Serve();
    const auto mixer = Content::Current().Load<AudioMixer>("Mixer");
    EXPECT_FLOAT_EQ(service->Volume(), c.master);
    EXPECT_FLOAT_EQ(service->MusicVolume(), c.others);
    EXPECT_FLOAT_EQ(service->SfxVolume(), c.others);
    EXPECT_NEAR(*mixer->GetFloat("masterVolume"), c.masterDecibels, 1e-3);
    EXPECT_NEAR(*mixer->GetFloat("musicVolume"), c.otherDecibels, 1e-3);
    EXPECT_NEAR(*mixer->GetFloat("sfxVolume"), c.otherDecibels, 1e-3);
    // The start also writes the bounded value back, so a stored 1.5 reads as 1 afterwards.
    EXPECT_FLOAT_EQ(preferences.GetFloat("MASTER_VOLUME"), c.master);
    EXPECT_FLOAT_EQ(preferences.GetFloat("SFX_VOLUME"), c.others);

    AudioServiceSettings::Instance()->SetMusicVolume(0.5f);
    EXPECT_EQ(service->MusicVolume(), 0.5f);
    // After the reset the settings no longer reach the service, so the 0.25 below changes nothing
    // and 0.5 stays stored.
    service->ResetService();
    AudioServiceSettings::Instance()->SetMusicVolume(0.25f);
    EXPECT_EQ(preferences.GetFloat("MUSIC_VOLUME"), 0.5f);
  }
}

TEST(AudioServiceTest, WithoutPlayersNothingIsHeardAndVolumesAreStored) {
  struct Case {
    const char* mixerGroups;
    ServiceStatus status;
  };
  // An empty list of mixer groups still lets the service start, but a list with Music alone
  // doesn't. With nullptr no settings are put at all, and that fails too.
  for (const Case& c : {Case{"[]", ServiceStatus::SUCCESS}, Case{R"([{"path": "Music"}])", ServiceStatus::FAILURE},
                        Case{nullptr, ServiceStatus::FAILURE}}) {
    TestSounds test;
    if (c.mixerGroups != nullptr) test.PutSettings(kCategories, "[]", c.mixerGroups);
    const auto service = test.Serve();
    EXPECT_EQ(StatusOfAudio(), c.status);
    // -1 is the answer when nothing plays, and StopPlayingSfx has to accept it below.
    EXPECT_EQ(service->PlaySfx({"A"}), -1);
    EXPECT_EQ(service->PlayGroupSfx("G"), -1);
    service->StopPlayingSfx(-1);
    service->PlayMusic({"A"}, 1);
    service->CrossFadeMusic({"A"}, 1);
    service->StopMusic(1);
    service->SetVolume(0.5f);
    service->SetMusicVolume(0);
    service->SetSfxVolume(0.25f);
    EXPECT_EQ(service->Volume(), 0.5f);
    // Silence is kept as the lowest possible volume, not as 0, whose logarithm isn't finite.
    EXPECT_EQ(service->MusicVolume(), 0.0001f);
    EXPECT_EQ(service->SfxVolume(), 0.25f);
    // Time passes before the check, so that a sound that starts late would be noticed as well.
    test.Seconds(0.5);
    EXPECT_EQ(test.started, Names());
    service->ResetService();
  }
}

// --- clips ---

class CategoriesTest : public testing::Test {
 protected:
  // Notes the id when the callback runs, so the list shows both the order of the callbacks and how
  // many came.
  void Load(const char* id) {
    service->LoadClipsForCategory(id, [this, id] { loaded.push_back(id); });
  }
  // Empties the log after looking, so that one message can't satisfy two checks and a later check
  // for an empty log makes sense.
  bool Logged(const char* text) {
    const bool logged = test.Logged(text);
    test.log.clear();
    return logged;
  }

  TestSounds test;
  Names loaded;
  // Declared after test, so this reference is given up before the test environment is destroyed.
  Ref<AudioService> service;
};

TEST_F(CategoriesTest, LoadOnceForAllWhoAskAndGoWhenReleased) {
  test.PutSettings(kCategories);
  service = test.Serve();
  LogEverything();
  Load("one");
  Load("one");  // joins the first
  Load("two");
  Load("none");
  // A category without clips calls back within the call, while the other two wait at the gate.
  EXPECT_EQ(loaded, Names({"none"}));
  EXPECT_EQ(test.gate->Waiting(), Names({"a", "b", "c"}));
  test.gate->Release("b");
  // With b loaded and a still waiting, the category counts as loading: the release is refused and
  // the load goes on.
  service->UnloadClipsForCategory("one");
  EXPECT_TRUE(Logged("Trying to unload a non loaded category: one"));
  test.gate->Fail("a");
  // The failed clip completes the category as well. "one" stands here twice because two callers
  // asked, yet b is in use once, as both shared one load.
  EXPECT_EQ(loaded, Names({"none", "one", "one"}));
  EXPECT_TRUE(Logged("Loading a failed"));
  EXPECT_EQ(test.UseCount("b"), 1);

  Load("one");
  EXPECT_TRUE(Logged("Trying to load an already loaded category: one"));
  Load("three");
  EXPECT_TRUE(Logged("Tried to load a category that doesn't exist: three"));
  // Callers hear back even when the category was loaded before or doesn't exist, so nobody waits
  // for a callback that won't come.
  EXPECT_EQ(loaded, Names({"none", "one", "one", "one", "three"}));
  EXPECT_EQ(test.UseCount("b"), 1);

  service->UnloadClipsForCategory("one");
  EXPECT_EQ(test.UseCount("b"), 0);
  EXPECT_TRUE(test.log.empty());
  service->UnloadClipsForCategory("three");
  EXPECT_TRUE(Logged("Tried to unload a category that doesn't exist: three"));

  // A new start forgets what is loaded; what is still loading goes on.
  Load("one");
  // Category "two" has been loading since the first part of the test, so c is still at the gate
  // when the service starts again. Its callback comes after that start, and the clip stays in use.
  test.gate->Release("a");
  test.gate->Release("b");
  service->ResetService();
  test.Await(service->AsyncInit());
  EXPECT_EQ(test.UseCount("a"), 0);
  test.gate->Release("c");
  EXPECT_EQ(loaded.back(), "two");
  EXPECT_EQ(test.UseCount("c"), 1);
}

TEST_F(CategoriesTest, BelongToAnObjectThatIsSwitchedOn) {
  test.PutSettings(kCategories);
  test.Put("Sounds.template.json", R"({"name": "Sounds", "components": [
      {"type": "Zelkor.Audio.AudioClipsCategoryLoader", "categoriesToLoad": ["one", "two"]}]})");
  test.Mount();  // no service runs
  const Ref<SceneObject> sounds = Content::Current().Load<Template>("Sounds")->Instantiate();
  for (const char* clip : {"a", "b", "c"}) test.gate->Release(clip);
  sounds->Get<AudioClipsCategoryLoader>()->Load();
  // One use for each of the three clips, which the loader gets through the settings without a
  // service. Switching the object off gives them back.
  EXPECT_EQ(test.UseCount("a") + test.UseCount("b") + test.UseCount("c"), 3);
  sounds->SetActive(false);
  EXPECT_EQ(test.UseCount("a") + test.UseCount("b") + test.UseCount("c"), 0);
  EXPECT_TRUE(test.log.empty());
}

TEST_F(CategoriesTest, KeepTheFirstOfTwoClipsOfOneId) {
  test.PutSettings(R"([{"Id": "one", "Clips": [{"ClipId": "A", "ReferencedClip": "a"}]},
                       {"Id": "two", "Clips": [{"ClipId": "A", "ReferencedClip": "b"}]}])");
  service = test.Serve();
  EXPECT_TRUE(Logged("You're trying to add the audioData A which already exist in another category"));
  const auto settings = AudioServiceSettings::Instance();
  EXPECT_EQ(settings->GetClipById({"A"})->ReferencedClip.AssetGuid(), "a");
  // The list of clips still names both, while the lookup by id knows the first one.
  EXPECT_EQ(settings->GetAllClips(), Names({"A", "A"}));
}

TEST_F(CategoriesTest, TwoGroupsOfOneIdFailTheStart) {
  // InitializedSettings throws for the second "G", and the service manager reports that as a
  // failed start.
  test.PutSettings(kCategories, R"([{"Id": "G"}, {"Id": "G"}])");
  service = test.Serve();
  EXPECT_EQ(StatusOfAudio(), ServiceStatus::FAILURE);
}

TEST(AudioGroupTest, PicksInOrderFromTheSecondOnOrByChance) {
  TestApp test;
  AudioGroup group;
  EXPECT_FALSE(group.GetNextClip().IsValid());
  group.Clips = {"a", "b", "c"};
  std::string picked;
  for (int i = 0; i < 60; ++i) picked += group.GetNextClip().Id;
  // With 60 picks from three clips about 20 of each are expected, so asking for more than 8 leaves
  // ample room for chance.
  for (const char clip : {'a', 'b', 'c'}) EXPECT_GT(std::ranges::count(picked, clip), 8) << picked;
  group.RandomOrder = false;
  picked.clear();
  for (int i = 0; i < 4; ++i) picked += group.GetNextClip().Id;
  // The index moves on before the clip is taken: from 0 it goes 1, 2, 0, 1, which gives b, c, a,
  // b. The random picks before have left it at 0.
  EXPECT_EQ(picked, "bcab");
}

}  // namespace
}  // namespace vantor
