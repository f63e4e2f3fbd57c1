#pragma once

#include <functional>

namespace engine {

// What the launcher starts.
struct Program {
  // Registers types and loads the first scene. Called once in the running application, before its first frame.
  std::function<void()> start;
};

// Runs the program as the command line asks; the README lists the options. Answers the exit code: 0 after a normal end,
// 1 when something went wrong on the way, 2 when it could not start.
int Launch(int argc, char** argv, const Program& program);

}  // namespace engine
