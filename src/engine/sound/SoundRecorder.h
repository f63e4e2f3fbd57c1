#pragma once

#include <filesystem>

struct sf_private_tag;

namespace engine {

// Writes what players would hear to a WAV file, in place of the sound card: exactly, however fast the frames go.
class SoundRecorder {
 public:
  // Of the running application, from now until it ends. Throws FileError when the file can't be written.
  explicit SoundRecorder(const std::filesystem::path& file);
  ~SoundRecorder();
  SoundRecorder(const SoundRecorder&) = delete;
  SoundRecorder& operator=(const SoundRecorder&) = delete;

 private:
  void AddFrame();

  sf_private_tag* _file;
  double _begin;
  int64_t _written = 0;
};

}  // namespace engine
