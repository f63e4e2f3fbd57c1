/*
 * Makes the sound and haptic types known to the type registry and adds content checks for clip
 * ids. Both checks end in CheckSound, which compares an id with the clips of the audio settings
 * and tells of those it can't find.
 */
#include <algorithm>

#include "engine/content/ContentChecks.h"
#include "ui/sound/AudioClipsCategoryLoader.h"
#include "ui/sound/AudioPlayerBehaviours.h"
#include "ui/sound/AudioServiceSettings.h"
#include "ui/sound/HapticFeedbackService.h"

namespace vantor {

namespace {

using Tell = engine::ContentChecks::Tell;

// An empty id passes as no sound chosen. Without settings there is nothing to compare with, so no
// id is reported then.
void CheckSound(const std::string& id, const Tell& tell) {
  const auto settings = AudioServiceSettings::Instance();
  if (id.empty() || !settings) return;
  const auto known = settings->GetAllClips();
  if (std::find(known.begin(), known.end(), id) == known.end()) tell("There is no sound " + id + ".");
}

}  // namespace

void RegisterUiSoundTypes() {
  engine::TypeRegistry& types = engine::TypeRegistry::Current();
  types.Add<AudioService, AudioServiceSettings, AudioClipsCategoryLoader>();
  types.Add<AudioSfxPlayerBehaviour, AudioGroupSfxPlayerBehaviour, AudioMusicPlayerBehaviour>();
  types.Add<HapticFeedbackService, HapticFeedbackServiceConfig>();
  auto& checks = engine::ContentChecks::Current();
  checks.Add<ClipId>([](const ClipId& clip, const Tell& tell) { CheckSound(clip.Id, tell); });
  // Groups hold their clips as plain strings, which the check for ClipId doesn't see.
  checks.Add<AudioGroup>([](const AudioGroup& group, const Tell& tell) {
    for (const std::string& clip : group.Clips) CheckSound(clip, tell);
  });
}

}  // namespace vantor
