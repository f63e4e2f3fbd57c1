/*
 * Turns sound clips of the engine into 16-bit WAV files. For each file it mounts the folder around
 * it, loads the clip by name, runs app frames until the samples are ready and writes them with
 * libsndfile.
 */
#include <fmt/format.h>
#include <sndfile.h>

#include "engine/base/App.h"
#include "engine/base/Testing.h"
#include "engine/content/Content.h"
#include "engine/sound/AudioClip.h"

using namespace engine;

// SoundToWav FOLDER FILE...: writes the sound of each clip into the folder.
int main(int argc, char** argv) {
  if (argc < 3) {
    fmt::print(stderr, "tools/sound FILE.sound.json...\n");
    return 2;
  }
  int failures = 0;
  for (int i = 2; i < argc; ++i) {
    const std::filesystem::path file = std::filesystem::absolute(argv[i]);
    App app;
    RegisterTypesOfRooms();
    Content::Current().Mount(file.parent_path());
    // Ends at the first dot, so Bell.sound.json is loaded as Bell.
    const std::string name = file.filename().string().substr(0, file.filename().string().find('.'));
    const auto clip = Content::Current().Load<AudioClip>(name);
    if (!clip) {
      fmt::print(stderr, "{} is no sound.\n", argv[i]);
      ++failures;
      continue;
    }
    // The samples are read only once this task is completed.
    const Task<> ready = clip->Prepare();
    while (!ready.IsCompleted()) app.RunFrame();
    const SoundSamples& samples = *clip->Samples();
    const std::filesystem::path to = std::filesystem::path(argv[1]) / (name + ".wav");
    SF_INFO info{0, samples.rate, samples.channels, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0, 0};
    SNDFILE* output = sf_open(to.c_str(), SFM_WRITE, &info);
    // Counts single values over all channels, as sf_write_short expects, not frames.
    const auto count = static_cast<sf_count_t>(samples.data.size());
    // Closing counts as part of writing, since it can fail too.
    if (output == nullptr || sf_write_short(output, samples.data.data(), count) != count || sf_close(output) != 0) {
      fmt::print(stderr, "{} can't be written.\n", to.string());
      return 1;
    }
    fmt::print("{}  {:.2f} s\n", to.string(), clip->Length());
  }
  return failures > 0 ? 1 : 0;
}
