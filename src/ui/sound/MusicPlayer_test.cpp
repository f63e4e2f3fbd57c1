/*
 * Plays music through AudioService and checks what the player's one audio source does with it. The
 * settings go in first, then the service is started, and each clip stays unloaded until the gate
 * releases or fails it, so a test decides whether a fade or a new request comes before or after
 * the load. Time moves on only as the tests ask for it. Results are read from the source, the list
 * of started clips, the log and the use counts of the assets.
 */
#include "ui/sound/MusicPlayer.h"

#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "ui/sound/AudioPlayerBehaviours.h"
#include "ui/sound/Testing.h"

namespace vantor {
namespace {

using namespace engine;
using Names = std::vector<std::string>;

class MusicPlayerTest : public testing::Test {
 protected:
  // The settings have to be written before Serve, which mounts the folder that they lie in. A and
  // B have a volume of 0.5, so a finished fade stands at 0.5 and half a fade at 0.25.
  MusicPlayerTest() {
    test.PutSettings(R"([{"Id": "music", "Clips": [
        {"ClipId": "A", "ReferencedClip": "a", "Volume": 0.5, "Loop": true},
        {"ClipId": "B", "ReferencedClip": "b", "Volume": 0.5, "Loop": true},
        {"ClipId": "Jingle", "ReferencedClip": "c"}]}])");
    service = test.Serve();
  }
  MusicPlayer& Music() { return *service->Music(); }
  const AudioSource& Source() { return *SceneWorld::Current().FindByName("MusicPlayer")->Get<AudioSource>(); }
  // Fades move on frame by frame, so a moment within one is met only roughly. Finished fades are
  // compared exactly instead.
  void ExpectVolume(float volume) { EXPECT_NEAR(Source().Volume(), volume, 0.011f); }

  TestSounds test;
  Ref<AudioService> service;
};

TEST_F(MusicPlayerTest, FadesWithTheGamesTime) {
  service->PlayMusic({"A"}, 1);
  EXPECT_EQ(Music().PlayingClipId(), "A");
  test.Seconds(2);  // the fade waits for the clip
  test.gate->Release("a");
  test.Frames();
  ExpectVolume(0);
  // Half of a fade of one second towards 0.5 gives 0.25.
  test.Seconds(0.5);
  ExpectVolume(0.25f);
  test.app.Time().timeScale = 0;
  test.Seconds(1);
  ExpectVolume(0.25f);
  test.app.Time().timeScale = 1;
  // Half a second of the fade was left when time stood still, so one second surely ends it.
  test.Seconds(1);
  EXPECT_EQ(Source().Volume(), 0.5f);

  service->PlayMusic({"A"}, 0.01f);  // fades in again, but isn't begun again, and ends at its full volume
  // No frame has passed since the call: the new fade puts the volume to 0 at once.
  EXPECT_EQ(Source().Volume(), 0);
  test.Frames(2);
  EXPECT_EQ(Source().Volume(), 0.5f);
  EXPECT_EQ(test.started, Names({"a"}));

  service->StopMusic(1);
  test.Seconds(0.5);
  ExpectVolume(0.25f);
  // Together 1.1 seconds, just past the fade of one second. Only then does the music stop and give
  // up its clip.
  test.Seconds(0.6);
  EXPECT_FALSE(Music().IsPlaying());
  EXPECT_EQ(Music().PlayingClipId(), "");
  EXPECT_EQ(test.UseCount("a"), 0);
}

TEST_F(MusicPlayerTest, CrossFadesAndKeepsTheNewMusic) {
  service->PlayMusic({"A"}, 0);
  test.gate->Release("a");
  test.Frames();
  EXPECT_EQ(Source().Volume(), 0.5f);
  // Two seconds make one for fading A out and one for fading B in. After 0.5 seconds A is at half
  // its volume and still counts as the current music.
  service->CrossFadeMusic({"B"}, 2);
  test.Seconds(0.5);
  ExpectVolume(0.25f);
  EXPECT_EQ(Music().PlayingClipId(), "A");
  // At 1.04 seconds the first half is over, and B is the current music although its clip hasn't
  // loaded.
  test.Seconds(0.54);
  EXPECT_EQ(Music().PlayingClipId(), "B");
  test.gate->Release("b");
  test.Seconds(0.5);
  EXPECT_EQ(Source().Clip()->Id(), "b");
  // B began when its clip was released, so the source's position and the fade both stand at half a
  // second.
  EXPECT_NEAR(Source().Time(), 0.5f, 0.021f);
  ExpectVolume(0.25f);
  test.Seconds(2);
  EXPECT_EQ(Source().Volume(), 0.5f);
  // The old clip must be let go and the new one kept, or music would pile up in memory with each
  // change.
  EXPECT_EQ(test.UseCount("a"), 0);
  EXPECT_EQ(test.UseCount("b"), 1);
}

TEST_F(MusicPlayerTest, OnlyTheLastWishIsHeard) {
  service->PlayMusic({"A"}, 1);
  service->PlayMusic({"B"}, 0);
  // A's clip arrives after B was asked for, so it must not start anything.
  test.gate->Release("a");
  EXPECT_FALSE(Music().IsPlaying());
  test.gate->Release("b");
  EXPECT_EQ(test.started, Names({"b"}));
  // An unknown clip is an error in the log, and it also silences the music that was playing.
  service->PlayMusic({"Nobody"}, 0);
  EXPECT_TRUE(test.Logged("Clip not found: Nobody", LogKind::Error));
  EXPECT_FALSE(Music().IsPlaying());
  service->ResetService();
  test.Frames();
  EXPECT_EQ(test.UseCount("a") + test.UseCount("b"), 0);
  EXPECT_FALSE(SceneWorld::Current().FindFirst<AudioSource>(true));
}

// Music that ended by itself, or was never heard, doesn't hold up the next one.
TEST_F(MusicPlayerTest, FollowsSilence) {
  for (const bool fails : {false, true}) {
    service->PlayMusic({"Jingle"}, 0);
    // Jingle doesn't loop, so in the first round it ends after its one second. In the second round
    // its load fails and nothing is heard.
    fails ? test.gate->Fail("c") : test.gate->Release("c");
    test.Seconds(1.5);
    EXPECT_FALSE(Music().IsPlaying());
    service->CrossFadeMusic({"B"}, 1);
    test.gate->Release("b");
    // B plays as soon as it is loaded, without a frame in between: with nothing to fade out, the
    // first half of the cross-fade is skipped.
    EXPECT_TRUE(Music().IsPlaying());
    service->StopMusic(0);
    test.Frames();
  }
}

TEST_F(MusicPlayerTest, ComponentsGoWhenOtherMusicTakesOver) {
  test.Put("Song.template.json", R"({"name": "Song", "components": [{"type": "Zelkor.Audio.AudioMusicPlayerBehaviour",
      "clipId": {"Id": "A"}, "fadeInSeconds": 0.5, "fadeOutSeconds": 0.5, "changeMusicCrossfadeSeconds": 0.5}]})");
  Content::Current().Mount(test.folder);
  const auto song = Content::Current().Load<Template>("Song");
  const Ref<SceneObject> first = song->Instantiate();
  test.gate->Release("a");
  test.Seconds(1);
  EXPECT_TRUE(first->Get<AudioMusicPlayerBehaviour>()->Playing());
  // Music from elsewhere switches off the object whose component had started the former music.
  service->PlayMusic({"B"}, 0);
  test.gate->Release("b");
  test.Frames();
  EXPECT_FALSE(first->IsActive());

  const Ref<SceneObject> second = song->Instantiate();  // fades over from b
  // The cross-fade of 0.5 seconds spends 0.25 on fading b out, so 0.3 gets past that before the
  // clip is released.
  test.Seconds(0.3);
  test.gate->Release("a");
  test.Seconds(0.5);
  EXPECT_TRUE(second->IsActive());
  EXPECT_EQ(Music().PlayingClipId(), "A");
  second->Get<AudioMusicPlayerBehaviour>()->Stop();
  test.Seconds(0.6);
  EXPECT_FALSE(Music().IsPlaying());
  // Stopped by its own component, the object stays on, unlike the first one, which lost its place
  // to other music.
  EXPECT_TRUE(second->IsActive());
}

TEST_F(MusicPlayerTest, ComponentsFollowAJingleWithMusicThatGoesOn) {
  test.Put("Fanfare.template.json", R"({"name": "Fanfare", "components": [
      {"type": "Zelkor.Audio.AudioMusicPlayerBehaviour", "clipId": {"Id": "Jingle"}, "nextClipId": {"Id": "A"}}]})");
  Content::Current().Mount(test.folder);
  Content::Current().Load<Template>("Fanfare")->Instantiate();
  test.Seconds(2);  // it waits for its clip
  EXPECT_EQ(Music().PlayingClipId(), "Jingle");
  test.gate->Release("c");
  // The jingle lasts one second from its release: at 0.8 it is still the current music, at 1.2 its
  // follower has been asked for.
  test.Seconds(0.8);
  EXPECT_EQ(Music().PlayingClipId(), "Jingle");
  test.Seconds(0.4);
  test.gate->Release("a");
  test.Seconds(1);
  EXPECT_EQ(Music().PlayingClipId(), "A");
  service->CrossFadeMusic({"A"}, 1);  // as the next screen asks for it
  test.Seconds(1.5);
  // A second "a" in the list would mean that the cross-fade began the same music anew.
  EXPECT_EQ(test.started, Names({"c", "a"}));
}

}  // namespace
}  // namespace vantor
