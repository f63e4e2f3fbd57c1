#pragma once

#include <functional>
#include <string>
#include <vector>

namespace vantor {

struct EndGamePageConfig;

// What stands where players would see the screens of a run. Nothing of it is drawn, and it answers at once.
struct ScreenAnswers {
  std::function<void(const std::vector<std::string>& boxIds)> onLevelUp;
  // The simulation stands still until the page is hidden.
  std::function<void(const EndGamePageConfig& page)> onRunEnded;
};

// Comes after the content of the game was mounted.
void AnswerScreens(ScreenAnswers answers);

}  // namespace vantor
