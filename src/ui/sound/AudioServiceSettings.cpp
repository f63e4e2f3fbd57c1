/*
 * Looks up, loads and releases the clips that the audio service plays. InitializedSettings builds
 * two maps from the authored lists, and GetClipById and GetClipByGroupId answer from them. A
 * category goes through _categoriesLoading to _categoriesLoaded: LoadClipsForCategory starts its
 * clips, the coroutine Load waits for them and raises the callbacks, and UnloadClipsForCategory
 * releases them. The volume setters pass their values to the linked service.
 */
#include "ui/sound/AudioServiceSettings.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "core/values/ListExtension.h"
#include "engine/base/App.h"
#include "engine/types/Describe.h"
#include "ui/sound/AudioService.h"

namespace vantor {

using namespace engine;

void ClipId::Describe(TypeBuilder& type) { type.Class<ClipId>("Zelkor.Audio.ClipId").Field("Id", &ClipId::Id); }

void AudioClipData::Describe(TypeBuilder& type) {
  type.Class<AudioClipData>("Zelkor.Audio.AudioClipData")
      .Field("ClipId", &AudioClipData::ClipId)
      .Field("ReferencedClip", &AudioClipData::ReferencedClip)
      .Field("Loop", &AudioClipData::Loop)
      .Field("Priority", &AudioClipData::Priority)
      .Field("Volume", &AudioClipData::Volume)
      .Field("Pitch", &AudioClipData::Pitch)
      .Field("SpatialBlend", &AudioClipData::SpatialBlend)
      .Field("DopplerLevel3D", &AudioClipData::DopplerLevel3D)
      .Field("Spread3D", &AudioClipData::Spread3D)
      .Field("MinDistance3D", &AudioClipData::MinDistance3D)
      .Field("MaxDistance3D", &AudioClipData::MaxDistance3D)
      .Field("ChanceToTrigger", &AudioClipData::ChanceToTrigger)
      .Field("DelayToTrigger", &AudioClipData::DelayToTrigger)
      .Field("VolumeCurve3D", &AudioClipData::VolumeCurve3D);
}

void AudioCategory::Describe(TypeBuilder& type) {
  type.Class<AudioCategory>("Zelkor.Audio.AudioCategory")
      .Field("Id", &AudioCategory::Id)
      .Field("Clips", &AudioCategory::Clips);
}

void AudioGroup::Describe(TypeBuilder& type) {
  type.Class<AudioGroup>("Zelkor.Audio.AudioGroup")
      .Field("Id", &AudioGroup::Id)
      .Field("RandomOrder", &AudioGroup::RandomOrder)
      .Field("Clips", &AudioGroup::Clips);
}

void AudioServiceSettings::Describe(TypeBuilder& type) {
  type.Class<AudioServiceSettings>("Zelkor.Audio.AudioServiceSettings")
      .Base<DataAsset>()
      .Field("OutputMixer", &AudioServiceSettings::OutputMixer)
      .Field("_categories", &AudioServiceSettings::_categories)
      .Field("_audioGroups", &AudioServiceSettings::_audioGroups);
}

// --- clips and groups ---

const AnimationCurve& AudioClipData::LogarithmicRollOffAnimationCurve() {
  // Built once, at the first call. The values fall roughly as 1 divided by the distance, 0.25 at 4
  // and 0.125 at 8, until the last key brings them to 0 at 500.
  static const AnimationCurve curve = [] {
    AnimationCurve keys({{1, 1},
                         {2, 0.5f},
                         {4, 0.25f},
                         {8, 0.125f},
                         {16, 0.067f},
                         {32, 0.0335f},
                         {64, 0.01675f},
                         {128, 0.008375f},
                         {256, 0.00419f},
                         {500, 0}});
    keys.SmoothTangents();
    return keys;
  }();
  return curve;
}

Ptr<AudioClip> AudioClipData::LoadedClip() const { return _load ? As<AudioClip>(_load->Asset()) : nullptr; }

Task<Ptr<DataAsset>> AudioClipData::Load() {
  // A failed load is dropped, so this call tries again. One that is under way or done is shared,
  // so asking twice doesn't load twice.
  if (_load && _load->Status() == AssetStatus::Failed) Release();
  if (!_load) _load = AssetLoader::Current().Load(ReferencedClip);
  return _load->Done();
}

void AudioClipData::Release() {
  // _load is emptied first, so a second Release has nothing to give back.
  if (const auto load = std::exchange(_load, {})) AssetLoader::Current().Release(load);
}

// Writes its choice into _clipId and returns a reference to it, so the next call changes what an
// earlier caller still refers to.
const ClipId& AudioGroup::GetNextClip() {
  // Also keeps the modulo below from dividing by zero.
  if (Clips.empty()) return _clipId;
  if (RandomOrder) {
    _clipId.Id = RandomElement(Clips);
  } else {
    // The index moves before it is used: with 3 clips, 1 becomes 2, and 2 becomes 0.
    _currentAudioClipIndex = (_currentAudioClipIndex + 1) % Clips.size();
    _clipId.Id = Clips[_currentAudioClipIndex];
  }
  return _clipId;
}

// --- the settings ---

Ptr<AudioServiceSettings> AudioServiceSettings::Instance() {
  return ConfigGetter::GetConfigOrCreateInEditor<AudioServiceSettings>("ZelkorServices/Audio", "Audio service");
}

const AudioCategory* AudioServiceSettings::GetCategoryById(std::string_view categoryId) const {
  const auto found = std::ranges::find(_categories, categoryId, &AudioCategory::Id);
  // Points into _categories, so it holds only while that list stays unchanged.
  return found != _categories.end() ? &*found : nullptr;
}

// Reads the authored lists and not the map, so it works before InitializedSettings. An id that
// occurs twice is listed twice.
std::vector<std::string> AudioServiceSettings::GetAllClips() const {
  std::vector<std::string> ids;
  for (const AudioCategory& category : _categories) {
    for (const AudioClipData& clip : category.Clips) ids.push_back(clip.ClipId);
  }
  return ids;
}

void AudioServiceSettings::InitializedSettings() {
  // Without this, a second start would meet its own ids as duplicates.
  _dictAudioGroupById.clear();
  _dictAudioClipDataById.clear();
  for (AudioGroup& group : _audioGroups) {
    // The maps point into the authored lists, which therefore mustn't grow or be reordered
    // afterwards. A group id given twice throws, while a repeated clip id below is only logged.
    if (!_dictAudioGroupById.emplace(group.Id, &group).second) throw DuplicateKeyError(group.Id);
  }
  for (AudioCategory& category : _categories) {
    for (AudioClipData& clip : category.Clips) {
      // The first clip with an id stays. A later one is left out of the lookup, even if it is in
      // the same category.
      if (_dictAudioClipDataById.emplace(clip.ClipId, &clip).second) continue;
      ZelLog::Error("You're trying to add the audioData " + clip.ClipId + " which already exist in another category");
    }
  }
}

Ref<AudioClipData> AudioServiceSettings::GetClipById(const ClipId& clipId) const {
  const auto found = _dictAudioClipDataById.find(clipId.Id);
  // An unknown id gives null without a log entry.
  return found != _dictAudioClipDataById.end() ? found->second : nullptr;
}

const ClipId& AudioServiceSettings::GetClipByGroupId(std::string_view groupId) {
  // Static, because a reference to it is returned.
  static const ClipId none;
  const auto found = _dictAudioGroupById.find(groupId);
  if (found != _dictAudioGroupById.end()) return found->second->GetNextClip();
  ZelLog::Error("Audio group not found: " + std::string(groupId));
  return none;
}

void AudioServiceSettings::LoadClipsForCategory(std::string_view categoryId, std::function<void()> onLoaded) {
  std::string id(categoryId);
  const auto category = std::ranges::find(_categories, categoryId, &AudioCategory::Id);
  const bool isLoaded = std::ranges::find(_categoriesLoaded, categoryId) != _categoriesLoaded.end();
  if (category == _categories.end() || isLoaded) {
    if (isLoaded) {
      ZEL_LOG(WARNING, "Trying to load an already loaded category: " + id);
    } else {
      ZelLog::Error("Tried to load a category that doesn't exist: " + id);
    }
    // Nothing has to be loaded in either case, so the callback runs at once and its owner isn't
    // left waiting.
    if (onLoaded) onLoaded();
    return;
  }
  // The entry marks the category as loading. A second caller finds it, adds its callback and
  // leaves, while the first goes on to start the clips.
  const auto [loading, isFirst] = _categoriesLoading.try_emplace(id);
  // Has to be added before Load runs, since Load takes the entry out when it is through, and an
  // empty category gives it nothing to wait for.
  if (onLoaded) loading->second.Add(std::move(onLoaded));
  if (!isFirst) return;
  std::vector<TaskBase> loads;
  for (AudioClipData& clip : category->Clips) loads.push_back(clip.Load());
  Load(std::move(id), std::move(loads)).Forget();
}

Task<> AudioServiceSettings::Load(std::string categoryId, std::vector<TaskBase> clips) {
  // The clips were all started before, so waiting for them in turn takes no longer than the
  // slowest. Their results aren't looked at: the category counts as loaded even if a clip failed.
  for (const TaskBase& clip : clips) co_await Settled(clip);
  // Taken out before the callbacks run, so that one of them can ask for this category and find it
  // loaded, or start others without touching the list being raised.
  const auto loading = _categoriesLoading.extract(categoryId);
  _categoriesLoaded.push_back(std::move(categoryId));
  loading.mapped().Raise();
}

void AudioServiceSettings::UnloadClipsForCategory(std::string_view categoryId) {
  const auto category = std::ranges::find(_categories, categoryId, &AudioCategory::Id);
  if (category == _categories.end()) {
    return ZEL_LOG(WARNING, "Tried to unload a category that doesn't exist: " + std::string(categoryId));
  }
  // A category that is still loading isn't in this list yet, so it gets the warning too and goes
  // on loading.
  if (std::erase(_categoriesLoaded, categoryId) == 0) {
    return ZEL_LOG(WARNING, "Trying to unload a non loaded category: " + std::string(categoryId));
  }
  // Being loaded is a yes or no and not a count: one unload releases the clips, however many
  // callers asked for them.
  for (AudioClipData& clip : category->Clips) clip.Release();
}

void AudioServiceSettings::Reset() {
  // Goes over a copy, because each unload erases its id from _categoriesLoaded.
  for (const std::string& id : std::vector(_categoriesLoaded)) UnloadClipsForCategory(id);
  _audioService = {};
}

void AudioServiceSettings::SetMasterVolume(float volume) {
  // While no service is linked, the value is dropped and not stored. The same holds for the two
  // setters below.
  if (_audioService) _audioService->SetVolume(volume);
}
void AudioServiceSettings::SetMusicVolume(float volume) {
  if (_audioService) _audioService->SetMusicVolume(volume);
}
void AudioServiceSettings::SetSfxVolume(float volume) {
  if (_audioService) _audioService->SetSfxVolume(volume);
}

}  // namespace vantor
