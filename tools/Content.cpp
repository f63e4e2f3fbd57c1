/*
 * Mounts the project folder, validates what is in it and prints a line for each problem, with exit
 * code 1 if there is one, so that a script can stop there.
 */
#include "engine/content/Content.h"

#include <fmt/format.h>

#include "engine/base/Testing.h"

// Tells all mistakes of the authored data.
int main() {
  engine::TestApp app;
  engine::Content& content = engine::Content::Current();
  content.Mount(engine::Content::ProjectFolder());
  const std::vector<engine::ContentProblem> problems = content.Validate();
  for (const engine::ContentProblem& problem : problems) fmt::print("content/{}\n", problem.Text());
  if (problems.empty()) fmt::print("No mistakes.\n");
  return problems.empty() ? 0 : 1;
}
