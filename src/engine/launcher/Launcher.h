#pragma once

#include <filesystem>
#include <functional>
#include <string>

namespace engine {

// What the launcher starts.
struct Program {
  std::filesystem::path content;        // the folder of its authored data
  std::string icon;                     // the id of a picture in it, for the desktop
  std::function<void()> registerTypes;  // lists the types of its own rooms, before any data is read
  std::function<void()> start;          // loads the first scene; called once, before the first frame
  std::function<void()> prepareScene;   // may be there: called instead, before a scene that is opened alone
};

// Lists what the rooms of the engine layer add to types and to content/. The build makes it.
void RegisterEngineTypes();

// Runs the program as the command line asks; the README lists the options. Answers the exit code: 0 after a normal end,
// 1 when something went wrong on the way, 2 when it could not start.
int Launch(int argc, char** argv, const Program& program);

}  // namespace engine
