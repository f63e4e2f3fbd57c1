#pragma once

#include "engine/scene/Component.h"
#include "ui/sound/AudioService.h"

// Components that play sounds without code. They need the audio service when they wake: one that wakes before the
// service has started stays silent.
namespace vantor {

class AAudioPlayerBehaviour : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);

  void Play();
  virtual void Stop() = 0;

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual bool HasSound() const = 0;
  virtual void DoPlay() = 0;
  engine::Ref<AudioService> audioService;

 private:
  bool playOnEnable = true, stopOnDisable = false;
};

// What plays sound effects.
class ASfxPlayerBehaviour : public AAudioPlayerBehaviour {
 public:
  static void Describe(engine::TypeBuilder& type);

  // Of the sound that plays now; the next one begins at its own volume.
  float Volume() const noexcept { return localVolume; }
  void SetVolume(float volume);
  void UpdatePlayingClipVolume(float volume) { SetVolume(volume); }
  void Stop() override;

 protected:
  virtual int PlaySfx(const SfxOptions& options) = 0;

 private:
  void DoPlay() override;

  bool PlayAtThisPosition = false, PlayFollowingThis = false;
  int playingClip = -1;
  float localVolume = 1;
};

class AudioSfxPlayerBehaviour : public ASfxPlayerBehaviour {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  bool HasSound() const override { return clipId.IsValid(); }
  int PlaySfx(const SfxOptions& options) override { return audioService->PlaySfx(clipId, options); }
  ClipId clipId;
};

class AudioGroupSfxPlayerBehaviour : public ASfxPlayerBehaviour {
 public:
  static void Describe(engine::TypeBuilder& type);

 private:
  bool HasSound() const override { return !groupId.empty(); }
  int PlaySfx(const SfxOptions& options) override { return audioService->PlayGroupSfx(groupId, options); }
  std::string groupId;
};

// Switches its object off when other music takes over, or its own ends.
class AudioMusicPlayerBehaviour : public AAudioPlayerBehaviour {
 public:
  static void Describe(engine::TypeBuilder& type);

  bool Playing() const noexcept { return _playing; }
  void Stop() override;
  void OnFrame() override;

 private:
  bool HasSound() const override { return clipId.IsValid(); }
  void DoPlay() override;
  std::string CurrentMusic() const;

  ClipId clipId, nextClipId;  // the next one follows when the music has ended
  float changeMusicCrossfadeSeconds = 0, fadeOutSeconds = 0, fadeInSeconds = 0;
  bool _playing = false;
  float _delay = 0;  // seconds until its music has to be the current one
};

}  // namespace vantor
