#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <utility>
#include <vector>

namespace engine {

// What the command line asks for.
struct LaunchOptions {
  struct Picture {
    int frame;
    std::filesystem::path file;
  };

  bool help = false;
  bool headless = false;
  int frames = 0;                    // quits after this many; 0 means never
  double seconds = 0;                // quits after this much unscaled time; 0 means never
  double step = 0;                   // fixed time of a frame; 0 follows the clock
  uint64_t seed = 0;                 // 0 draws one
  std::pair<int, int> screen{0, 0};  // width and height in pixels; 0 leaves the usual one
  std::pair<int, int> insets{0, 0};  // what notches and bars take of it above and below
  std::vector<Picture> pictures;
  std::filesystem::path replay;
  std::filesystem::path sound;  // where to record it
  std::string scene;            // opened instead of the program's start
  std::filesystem::path data;
  bool times = false;  // prints what the stages of a frame took

  // The arguments without the program's name. Throws an ArgumentError that says what is wrong.
  static LaunchOptions Parse(std::span<const char* const> arguments);
  static std::string Help();
};

}  // namespace engine
