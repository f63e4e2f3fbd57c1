/*
 * Plays sound effects through AudioService and looks at the handlers that serve them. Clips of the
 * category "loaded" are in memory before each test, so they start at once, while B and C wait for
 * the gate and show what happens when a load comes late or fails. Ids returned by the service lead
 * to the handler and its source. The tests cover reuse and growth of the pool, volumes and places,
 * requests that can't be played, and components set up by templates alone.
 */
#include "ui/sound/SfxPlayer.h"

#include <gtest/gtest.h>

#include "core/log/Testing.h"
#include "engine/base/Allocations.h"
#include "engine/scene/Scene.h"
#include "ui/sound/AudioClipHandler.h"
#include "ui/sound/AudioPlayerBehaviours.h"
#include "ui/sound/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using Names = std::vector<std::string>;

class SfxPlayerTest : public testing::Test {
 protected:
  SfxPlayerTest() {
    test.PutSettings(R"([
        {"Id": "loaded", "Clips": [
          {"ClipId": "A", "ReferencedClip": "a", "Volume": 0.5},
          {"ClipId": "Late", "ReferencedClip": "a", "DelayToTrigger": 0.5},
          {"ClipId": "Endless", "ReferencedClip": "a", "Loop": true},
          {"ClipId": "Rare", "ReferencedClip": "a", "ChanceToTrigger": -1}]},
        {"Id": "other", "Clips": [{"ClipId": "B", "ReferencedClip": "b"}, {"ClipId": "C", "ReferencedClip": "c"}]}])",
                     R"([{"Id": "G", "Clips": ["A"]}, {"Id": "Empty"}])");
    service = test.Serve();
    service->LoadClipsForCategory("loaded");
    // One release for each of the four clips of the category, which all refer to "a". The list of
    // started clips is then cleared, so that a test sees only its own sounds.
    for (int i = 0; i < 4; ++i) test.gate->Release("a");
    test.started.clear();
  }
  AudioClipHandler& Handler(int id) { return *service->Sfx()->GetAudioClipHandlerById(id); }
  AudioSource& Source(int id) { return Handler(id).GetAudioSource(); }
  // Seconds until the handler is free.
  double TimeToEnd(int id) {
    // Real time, because one test stops the game's time. The wait gives up after five seconds, so
    // a handler that never gets free fails the check instead of hanging the test.
    const double start = test.app.Clock().RealTime();
    while (Handler(id).IsBusy() && test.app.Clock().RealTime() < start + 5) test.Frames();
    return test.app.Clock().RealTime() - start;
  }

  TestSounds test;
  Ref<AudioService> service;
};

TEST_F(SfxPlayerTest, OverlappingSoundsGetHandlersOfTheirOwn) {
  // Eleven sounds at once: ids 0 to 9 come from the handlers made at the start, and 10 from one
  // added for the last sound.
  for (int i = 0; i <= 10; ++i) EXPECT_EQ(service->PlaySfx({"A"}), i);
  EXPECT_EQ(test.started, Names(11, "a"));
  EXPECT_EQ(Source(10).Output()->Path(), "Master/SFX");
  // Longer than the clips of one second, so all handlers are free and the next sound gets id 0
  // again. The count stays at eleven.
  test.Seconds(1.2);
  EXPECT_EQ(service->PlayGroupSfx("G"), 0);
  EXPECT_EQ(SceneWorld::Current().FindAll<AudioClipHandler>(true).size(), 11u);
  service->StopPlayingAllSfx();
  EXPECT_FALSE(Handler(0).IsBusy());
  service->ResetService();
  test.Frames();
  EXPECT_TRUE(SceneWorld::Current().FindAll<AudioSource>(true).empty());
}

TEST_F(SfxPlayerTest, HandlersAreFreeWhenTheirSoundIsOver) {
  // The handler stays busy a little longer than its clip of one second.
  EXPECT_NEAR(TimeToEnd(service->PlaySfx({"A"})), 1.1, 0.021);
  EXPECT_NEAR(TimeToEnd(service->PlaySfx({"Late"})), 1.1, 0.021);
  test.app.Time().timeScale = 0;  // sounds go on while the game stands still
  EXPECT_NEAR(TimeToEnd(service->PlaySfx({"A"})), 1.1, 0.021);
  const int endless = service->PlaySfx({"Endless"});
  // Three times the clip's length: a looping sound keeps its handler until it is stopped.
  test.Seconds(3);
  EXPECT_TRUE(Source(endless).IsPlaying());
  service->StopPlayingSfx(endless);
  EXPECT_FALSE(Handler(endless).IsBusy());
}

TEST_F(SfxPlayerTest, LoadedSoundsComeAndGoWithoutAllocating) {
  const ClipId clip{"A"};
  // Room for the four plays below, so that the test's own list doesn't allocate while allocations
  // are counted.
  test.started.reserve(10);
  const auto play = [&] { service->StopPlayingSfx(service->PlaySfx(clip)); };
  // The first rounds may still allocate; only a later one is counted.
  for (int i = 0; i < 3; ++i) play();
  EXPECT_EQ(CountAllocations(play), 0u);
}

TEST_F(SfxPlayerTest, LateLoadsReachOnlyTheSoundThatWantedThem) {
  const int id = service->PlaySfx({"B"});
  service->StopPlayingSfx(id);
  // The same handler now waits for C while the load of B is still open. When b arrives, the
  // handler must not take it for its own sound.
  EXPECT_EQ(service->PlaySfx({"C"}), id);
  test.gate->Release("b");
  EXPECT_EQ(test.started, Names());
  test.gate->Release("c");
  EXPECT_EQ(test.started, Names({"c"}));
  EXPECT_EQ(Source(id).Clip()->Id(), "c");
  test.Seconds(1.2);
  // Neither clip belongs to a loaded category, so nothing may hold them once the sound is over or
  // was stopped.
  EXPECT_EQ(test.UseCount("b") + test.UseCount("c"), 0);

  EXPECT_EQ(service->PlaySfx({"B"}), id);
  test.gate->Fail("b");
  // A failed load frees the handler at once, without a frame in between.
  EXPECT_FALSE(Handler(id).IsBusy());
  EXPECT_EQ(test.started, Names({"c"}));
}

TEST_F(SfxPlayerTest, SoundsHaveVolumesAndPlaces) {
  const int quiet = service->PlaySfx({"A"}, 0.5f);
  // The clip's volume of 0.5 times the modifier of 0.5.
  EXPECT_EQ(Source(quiet).Volume(), 0.25f);
  service->UpdatePlayingClipVolume(quiet, 0);
  EXPECT_FLOAT_EQ(Source(quiet).Volume(), 0.00005f);
  const int there = service->PlaySfx({"A"}, Vector3{1, 2, 3});
  EXPECT_EQ(Handler(there).Transform().Position(), (Vector3{1, 2, 3}));

  const Ref<SceneObject> bird = SceneObject::Create("Bird");
  const int chirp = service->PlayGroupSfx("G", Ref(&bird->Transform()));
  // The handler follows in the next frame, not at the moment of the move.
  bird->Transform().SetPosition({4, 5, 6});
  test.Frames();
  EXPECT_EQ(Handler(chirp).Transform().Position(), (Vector3{4, 5, 6}));
  DestroyNow(bird);
  test.Frames();
  // The sound goes on even when what it followed is gone.
  EXPECT_TRUE(Handler(chirp).IsBusy());
}

TEST_F(SfxPlayerTest, WhatCantBePlayedIsLeftAlone) {
  EXPECT_EQ(service->PlaySfx({"Nobody"}), -1);
  EXPECT_TRUE(test.Logged("Clip not found : Nobody", LogKind::Error));
  EXPECT_EQ(service->PlayGroupSfx("Nobody"), -1);
  EXPECT_EQ(service->PlayGroupSfx("Empty"), -1);
  // With a negative chance the clip isn't played, yet an id comes back, that of a handler that
  // stays free.
  const int rare = service->PlaySfx({"Rare"});
  EXPECT_FALSE(Handler(rare).IsBusy());
  // No handler at all, an idle one, and an id past the end of the pool: none of them may start a
  // sound or crash.
  for (const int id : {-1, rare, 99}) {
    service->UpdatePlayingClipVolume(id, 1);
    service->StopPlayingSfx(id);
  }
  EXPECT_EQ(test.started, Names());
}

TEST_F(SfxPlayerTest, ComponentsPlayWithoutCode) {
  test.Put("Bell.template.json", R"({"name": "Bell", "transform": {"position": [1, 0, 0]}, "components": [
      {"type": "Zelkor.Audio.AudioSfxPlayerBehaviour", "clipId": {"Id": "Endless"}, "PlayAtThisPosition": true},
      {"type": "Zelkor.Audio.AudioGroupSfxPlayerBehaviour", "groupId": "G", "PlayFollowingThis": true,
       "stopOnDisable": true},
      {"type": "Zelkor.Audio.AudioSfxPlayerBehaviour"}]})");
  Content::Current().Mount(test.folder);
  // Needed before the template comes to life, as its third component, which has no clip, warns
  // during that.
  LogEverything();
  const Ref<SceneObject> bell = Content::Current().Load<Template>("Bell")->Instantiate();
  EXPECT_TRUE(test.Logged("Tried to play a sound clip not set", LogKind::Warning));
  // The bell stands at 1, 0, 0, which is kRight, and the first component plays at that place.
  EXPECT_EQ(Handler(0).Transform().Position(), kRight);
  EXPECT_TRUE(Handler(1).IsBusy());
  const auto endless = bell->Get<AudioSfxPlayerBehaviour>();
  endless->SetVolume(0.5f);
  EXPECT_EQ(Source(0).Volume(), 0.5f);
  // Only the group component has stopOnDisable, so handler 1 falls silent while handler 0 plays on
  // until its component is told to stop.
  bell->SetActive(false);
  EXPECT_TRUE(Handler(0).IsBusy());
  EXPECT_FALSE(Handler(1).IsBusy());
  endless->Stop();
  EXPECT_FALSE(Handler(0).IsBusy());
}

}  // namespace
}  // namespace vantor
