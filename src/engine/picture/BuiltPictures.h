#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/picture/Sprite.h"

namespace engine {

// What the build made of the pictures in content/: pages with many pictures each, and where each picture lies on them.
class BuiltPictures {
 public:
  static BuiltPictures& Current();
  BuiltPictures();

  // What the build made of another folder than the program's own content/, for tests.
  void SetFolder(std::filesystem::path folder, std::filesystem::path content);

  // The picture of a file. A PNG that the build doesn't know is read as it is; an SVG throws FileError.
  Ptr<Sprite> Load(const std::filesystem::path& file);
  // The same for one that keeps a texture of its own, which repeats.
  Ptr<Texture> LoadTile(const std::filesystem::path& file);

 private:
  struct Entry {
    size_t page;
    Rect area;
    Vector4 border;
  };
  void ReadIndex();
  std::string IdOf(const std::filesystem::path& file) const;

  std::filesystem::path _folder, _content;
  bool _read = false;
  std::vector<Ptr<Texture>> _pages;
  std::map<std::string, Entry> _entries;  // by id
};

}  // namespace engine
