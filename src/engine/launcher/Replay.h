#pragma once

#include <filesystem>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/LogConsole.h"
#include "engine/base/Math.h"

namespace engine {

// Plays a game from a text file, and looks whether what should happen does. A line is one step, done when those before
// it are:
//
//   # The player turns the music off.
//   2.5  tap 540 960                    at 2.5 s of unscaled time; positions in pixels from the lower left corner
//   +1   tap "Settings"                 1 s after the last step
//        expect text "Music" within 5   without a time: right after the last step; waits for up to 5 s
//   @400 key escape                     in frame 400
//
// The steps:
//
//   tap POINT                  a POINT is two numbers or an ELEMENT
//   hold POINT SECONDS
//   swipe POINT POINT SECONDS
//   always tap ELEMENT         from now on, about once a second while the next step waits and it can be tapped
//   key NAME                   such as escape, enter, a, backButton
//   type TEXT
//   focus lost                 and focus gained
//   picture FILE
//   expect log TEXT            an entry after the one that the last such step found has the text in it
//   expect text TEXT           it is readable on the screen, and nothing covers it
//   expect element ELEMENT     it could be tapped
//   expect no ...              the opposite of each
//   expect-exception TEXT      an exception with this text will come, now or later, or has come
//
// An ELEMENT is told by its name (Play), by a path of names that may begin anywhere (Shop/Row[2]/Buy is in the second
// of the shop's rows), or by all of its text ("Play now"). The first one counts that nothing covers.
//
// Steps that look for something can end with "within SECONDS". Texts with blanks stand in double quotes, with \" and
// \\. The first step that fails ends the replay.
class Replay {
 public:
  // Throws FormatError with the line.
  Replay(std::string name, std::string_view text);

  // For steps that save a picture of the current frame.
  std::function<void(const std::filesystem::path& file)> savePicture;
  bool TakesPictures() const noexcept { return _takesPictures; }

  // Does the steps whose time has come; at the beginning of the input stage.
  void Update();
  // Takes notice of an entry, from any thread. False for an exception that nothing in the file expects.
  bool Accept(const LogEntry& entry);
  bool IsDone() const noexcept { return _failure || (_next == _steps.size() && !_touch.active && !_settling); }
  // What went wrong, when the run has ended: a failed step, steps that weren't reached, or an exception that didn't
  // come.
  std::optional<std::string> Failure();

 private:
  class Words;
  struct Point {
    Vector2 position;
    std::string element;  // instead of a position
  };
  struct Step {
    int line = 0;
    std::string text;               // the line, for messages
    int frame = 0;                  // not before this frame,
    double time = 0;                // nor before this time
    double pause = 0;               // after the last step
    double within = 0;              // may be tried for so long
    bool acts = false;              // and is not only looking
    std::function<bool()> attempt;  // false when it isn't possible now
  };
  struct Habit {
    Point at;
    double next = 0;  // the time from which on it may be tapped
  };
  struct ExpectedException {
    int line;
    std::string text;
    bool came = false;
  };

  void ReadLine(int line, std::string_view text);
  std::function<bool()> ReadStep(Words& words, int line);
  std::function<bool()> ReadExpectation(Words& words);
  static Point ReadPoint(Words& words);

  void DoSteps();
  void DoHabits();
  bool Touch(const Point& from, const Point& to, double seconds);
  void ContinueTouch();
  bool FindLog(const std::string& text);
  std::string Place(int line) const { return _name + ":" + std::to_string(line) + ": "; }

  std::string _name;
  std::vector<Step> _steps;
  bool _takesPictures = false;
  size_t _next = 0;
  double _lastDone = 0;
  std::optional<double> _tryingSince;
  bool _settling = false;  // the last step has its effect in this frame

  std::vector<Habit> _habits;
  double _nextHabit = 0;
  struct {
    bool active = false;
    bool isHabit = false;
    Vector2 from, to;
    double begin = 0, seconds = 0;
  } _touch;

  std::optional<std::string> _failure;
  std::mutex _mutex;  // of the following
  std::vector<std::string> _log;
  size_t _logRead = 0;
  std::vector<ExpectedException> _exceptions;
};

}  // namespace engine
