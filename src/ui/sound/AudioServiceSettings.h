#pragma once

#include <functional>
#include <map>

#include "engine/base/Event.h"
#include "engine/content/AssetLoader.h"
#include "engine/motion/AnimationCurve.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioMixer.h"
#include "ui/sound/ClipId.h"

namespace vantor {

class AudioService;

// How one clip is played. Distances and what follows them matter as far as the spatial blend is above 0.
class AudioClipData : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type);
  // Halves with each doubling of the distance, down to nothing at 500.
  static const engine::AnimationCurve& LogarithmicRollOffAnimationCurve();

  std::string ClipId;  // unique among all categories
  engine::TypedAssetReference<engine::AudioClip> ReferencedClip;
  bool Loop = false;
  int Priority = 128;
  float Volume = 1;
  float Pitch = 1;
  float SpatialBlend = 1;
  float DopplerLevel3D = 1;
  float Spread3D = 0;
  float MinDistance3D = 1;
  float MaxDistance3D = 500;
  float ChanceToTrigger = 100;  // percent of the requests that are heard
  float DelayToTrigger = 0;     // seconds
  engine::AnimationCurve VolumeCurve3D = LogarithmicRollOffAnimationCurve();

  // The clip, while its category has it loaded.
  engine::Ptr<engine::AudioClip> LoadedClip() const;

 private:
  friend class AudioServiceSettings;
  engine::Task<engine::Ptr<engine::DataAsset>> Load();
  void Release();
  engine::Ptr<engine::AssetLoad> _load;
};

// Clips that are loaded and released together.
struct AudioCategory {
  static void Describe(engine::TypeBuilder& type);
  std::string Id;
  std::vector<AudioClipData> Clips;
};

// Clips of which each play takes another one.
class AudioGroup {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::string Id;
  bool RandomOrder = true;  // otherwise one after another, the second one first
  std::vector<std::string> Clips;

  // The same object each time: read it before the next call. Invalid in a group without clips.
  const ClipId& GetNextClip();

 private:
  ClipId _clipId;
  size_t _currentAudioClipIndex = 0;
};

// Every sound of the game, by id.
class AudioServiceSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // The settings asset "ZelkorServices/Audio/Audio service"; none when there is no such asset.
  static engine::Ptr<AudioServiceSettings> Instance();

  // The service that plays them; none while there is none.
  const engine::Ref<vantor::AudioService>& AudioService() const noexcept { return _audioService; }
  void SetAudioService(engine::Ref<vantor::AudioService> service) { _audioService = std::move(service); }
  // Has groups named Master, Music and SFX, and exposes masterVolume, musicVolume and sfxVolume.
  engine::Ptr<engine::AudioMixer> OutputMixer;

  const std::vector<AudioCategory>& Categories() const noexcept { return _categories; }
  const std::vector<AudioGroup>& AudioGroups() const noexcept { return _audioGroups; }
  const AudioCategory* GetCategoryById(std::string_view categoryId) const;
  std::vector<std::string> GetAllClips() const;

  // These look into tables that InitializedSettings builds. It throws DuplicateKeyError for two groups of one id.
  void InitializedSettings();
  engine::Ref<AudioClipData> GetClipById(const ClipId& clipId) const;
  // As AudioGroup::GetNextClip; an unknown group, which is told to the log, has none.
  const ClipId& GetClipByGroupId(std::string_view groupId);

  // Calls back when all clips of the category are loaded or have failed, in any case and for everybody who asked. What
  // isn't loaded this way is loaded for each play.
  void LoadClipsForCategory(std::string_view categoryId, std::function<void()> onLoaded = {});
  // A category that is still loading isn't released.
  void UnloadClipsForCategory(std::string_view categoryId);
  // Releases every loaded category and forgets the service.
  void Reset();

  // Of the running service.
  void SetMasterVolume(float volume);
  void SetMusicVolume(float volume);
  void SetSfxVolume(float volume);

 private:
  engine::Task<> Load(std::string categoryId, std::vector<engine::TaskBase> clips);

  engine::Ref<vantor::AudioService> _audioService;
  std::vector<AudioCategory> _categories;
  std::vector<AudioGroup> _audioGroups;
  std::vector<std::string> _categoriesLoaded;
  std::map<std::string, engine::Event<void()>, std::less<>> _categoriesLoading;
  std::map<std::string, AudioGroup*, std::less<>> _dictAudioGroupById;
  std::map<std::string, engine::Ref<AudioClipData>, std::less<>> _dictAudioClipDataById;
};

}  // namespace vantor
