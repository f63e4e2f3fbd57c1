/*
 * Swaps the device's output for one in memory and, at the end of each frame, renders as much sound
 * as time has passed and appends it to the file.
 */
#include "engine/sound/SoundRecorder.h"

#include <sndfile.h>

#include <cmath>

#include "engine/base/App.h"
#include "engine/sound/AudioDevice.h"
#include "engine/sound/AudioOutput.h"

namespace engine {

SoundRecorder::SoundRecorder(const std::filesystem::path& file) : _begin(Time().unscaledTime) {
  SF_INFO info{0, AudioOutput::kRate, 2, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0, 0};
  _file = sf_open(file.c_str(), SFM_WRITE, &info);
  if (_file == nullptr) throw FileError("The sound can't be written to " + file.string() + ".");
  sf_command(_file, SFC_SET_CLIPPING, nullptr, SF_TRUE);
  // Comes after the file is open, so a failure there leaves the application's output as it was.
  AudioDevice::Current().SetOutput(AudioOutput::OpenMemory());
  App::Current().On(Stage::FrameEnd, [this] { AddFrame(); });
}

SoundRecorder::~SoundRecorder() { sf_close(_file); }

void SoundRecorder::AddFrame() {
  // Counted from the beginning rather than from the last frame, so rounding errors don't add up.
  const auto end = std::llround((Time().unscaledTime - _begin) * AudioOutput::kRate);
  const std::vector<float> samples = AudioDevice::Current().Output()->Render(static_cast<int>(end - _written));
  _written = end;
  const auto count = static_cast<sf_count_t>(samples.size());
  if (sf_write_float(_file, samples.data(), count) != count) throw FileError("The sound can't be written any further.");
}

}  // namespace engine
