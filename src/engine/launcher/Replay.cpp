/*
 * Turns a script into steps and plays them by the game's own time. The constructor reads the whole
 * text, so a malformed line shows before the run, and a step becomes a function that tries it and
 * tells whether it succeeded. Update, meant to be called once a frame, carries on a touch, then
 * does the steps that are due, then the habits. Log entries can come from other threads through
 * Accept, so the log and the expected exceptions are guarded by a mutex. Failure sums up after the
 * run.
 */
#include "engine/launcher/Replay.h"

#include <fmt/format.h>

#include <charconv>

#include "engine/base/App.h"
#include "engine/input/Input.h"
#include "engine/input/ScreenReader.h"

namespace engine {

// The words of a line, read one after another.
class Replay::Words {
 public:
  explicit Words(std::string_view line) : _rest(line) { Advance(); }

  bool AtEnd() const { return !_exists; }
  // Quoted words are no keywords or numbers, so "within" or "42" in quotes can be a text or an
  // element.
  bool Is(std::string_view word) const { return _exists && !_quoted && _word == word; }
  std::string Take(std::string_view what) {
    if (!_exists) throw FormatError(fmt::format("{} is missing", what));
    std::string word = std::move(_word);
    Advance();
    return word;
  }
  bool TakeIf(std::string_view word) {
    if (!Is(word)) return false;
    Advance();
    return true;
  }
  // The number behind a mark at the beginning of the word.
  std::optional<double> TakeMarked(char mark, std::string_view what) {
    // An unquoted word has at least one character, so front() is valid. "+1" leaves "1"; a "+"
    // alone leaves an empty word, which TakeNumber refuses.
    if (!_exists || _quoted || _word.front() != mark) return std::nullopt;
    _word.erase(0, 1);
    return TakeNumber(what);
  }
  bool IsNumber() const { return _exists && !_quoted && ToNumber(_word); }
  double TakeNumber(std::string_view what) {
    const std::string word = Take(what);
    if (const auto number = ToNumber(word)) return *number;
    throw FormatError(fmt::format("{} should be a number, not {}", what, word));
  }

 private:
  static std::optional<double> ToNumber(std::string_view word) {
    double number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number, std::chars_format::fixed);
    // The whole word has to be a number: "3x" and, in the fixed format, "1e3" stop early. The
    // negated comparison also refuses NaN.
    if (error != std::errc() || end != word.data() + word.size() || !(number >= 0)) return std::nullopt;
    return number;
  }

  void Advance() {
    _word.clear();
    _rest.remove_prefix(std::min(_rest.find_first_not_of(" \t\r"), _rest.size()));
    // A # begins a comment just at the start of a word; a#b is one word, and "#1 a" in quotes is a
    // text.
    _exists = !_rest.empty() && _rest.front() != '#';
    _quoted = _exists && _rest.front() == '"';
    if (!_exists) return;
    if (!_quoted) {
      _word = _rest.substr(0, _rest.find_first_of(" \t\r"));
      _rest.remove_prefix(_word.size());
      return;
    }
    size_t i = 1;
    for (; i < _rest.size() && _rest[i] != '"'; ++i) {
      if (_rest[i] == '\\' && i + 1 < _rest.size()) ++i;
      _word += _rest[i];
    }
    if (i >= _rest.size()) throw FormatError("the closing quote is missing");
    _rest.remove_prefix(i + 1);
  }

  std::string_view _rest;
  std::string _word;
  bool _exists = false, _quoted = false;
};

Replay::Replay(std::string name, std::string_view text) : _name(std::move(name)) {
  for (int line = 1; !text.empty(); ++line) {
    const size_t end = std::min(text.find('\n'), text.size());
    try {
      ReadLine(line, text.substr(0, end));
    } catch (const FormatError& error) {
      throw FormatError(Place(line) + error.Message() + ".");
    }
    text.remove_prefix(std::min(end + 1, text.size()));
  }
}

void Replay::ReadLine(int line, std::string_view text) {
  Words words(text);
  if (words.AtEnd()) return;
  Step step{.line = line, .text = std::string(text)};
  if (words.IsNumber()) {
    step.time = words.TakeNumber("the time");
  } else if (const auto pause = words.TakeMarked('+', "the time after +")) {
    step.pause = *pause;
  } else if (const auto frame = words.TakeMarked('@', "the frame after @")) {
    step.frame = static_cast<int>(*frame);
  }
  // Has to be asked before ReadStep takes the word away. Steps that only look don't set _settling,
  // so others can follow them in the same frame; after an acting one, the next waits for the
  // following frame.
  step.acts = !words.Is("expect");
  step.attempt = ReadStep(words, line);
  if (words.TakeIf("within")) step.within = words.TakeNumber("the time after within");
  if (!words.AtEnd()) throw FormatError("there is too much on the line: " + words.Take(""));
  // expect-exception gives no function: it is noted while reading and holds from the start,
  // wherever its line stands.
  if (step.attempt) _steps.push_back(std::move(step));
}

// Takes the arguments while reading and leaves the doing to the returned function. Several of
// these hold this, so the Replay must stay where it was made.
std::function<bool()> Replay::ReadStep(Words& words, int line) {
  const std::string action = words.Take("the step");
  if (action == "tap") {
    return [this, at = ReadPoint(words)] { return Touch(at, at, 0); };
  }
  if (action == "always") {
    if (!words.TakeIf("tap")) throw FormatError("only taps can be done always");
    return [this, element = words.Take("the element")] {
      _habits.push_back({.at = {.element = element}});
      return true;
    };
  }
  if (action == "hold") {
    const Point at = ReadPoint(words);
    return [this, at, seconds = words.TakeNumber("the time to hold")] { return Touch(at, at, seconds); };
  }
  if (action == "swipe") {
    const Point from = ReadPoint(words);
    const Point to = ReadPoint(words);
    return [this, from, to, seconds = words.TakeNumber("the time of the swipe")] { return Touch(from, to, seconds); };
  }
  if (action == "key") {
    const std::string name = words.Take("the name of the key");
    const auto* entry = EnumOf<Key>().Find(name, true);
    if (entry == nullptr) throw FormatError("there is no key " + name);
    return [key = static_cast<Key>(entry->value)] {
      Input::Current().PressKey(key);
      Input::Current().ReleaseKey(key);
      return true;
    };
  }
  if (action == "type") {
    return [text = words.Take("the text")] {
      Input::Current().TypeText(text);
      return true;
    };
  }
  if (action == "focus") {
    const bool gained = words.TakeIf("gained");
    if (!gained && !words.TakeIf("lost")) throw FormatError("focus is lost or gained");
    return [gained] {
      App::Current().SetFocus(gained);
      return true;
    };
  }
  if (action == "picture") {
    _takesPictures = true;
    return [this, file = words.Take("the file")] {
      savePicture(file);
      return true;
    };
  }
  if (action == "expect") return ReadExpectation(words);
  if (action == "expect-exception") {
    _exceptions.push_back({line, words.Take("the exception's text")});
    return nullptr;
  }
  throw FormatError("there is no step " + action);
}

std::function<bool()> Replay::ReadExpectation(Words& words) {
  // With "no", a step is done at the first look that finds nothing: "within 3" gives a text time
  // to go away, and doesn't check that it stays away.
  const bool expected = !words.TakeIf("no");
  const std::string kind = words.Take("what is expected");
  const std::string what = words.Take("its text or element");
  if (kind == "log") {
    return [this, what, expected] { return FindLog(what) == expected; };
  }
  if (kind == "text") {
    return [what, expected] { return ScreenReader::Current().showsText(what) == expected; };
  }
  if (kind == "element") {
    return [what, expected] { return ScreenReader::Current().findElement(what).has_value() == expected; };
  }
  throw FormatError("a log, text or element can be expected, not " + kind);
}

Replay::Point Replay::ReadPoint(Words& words) {
  if (!words.IsNumber()) return {.element = words.Take("the position or element")};
  const double x = words.TakeNumber("the x position");
  return {.position = {static_cast<float>(x), static_cast<float>(words.TakeNumber("the y position"))}};
}

void Replay::Update() {
  _settling = false;
  if (_touch.active) ContinueTouch();
  DoSteps();
  // Habits come last, and just when a step still waits and the frame is unused, so they neither
  // displace a due step nor prolong the run.
  if (!_failure && _next < _steps.size() && !_touch.active && !_settling) DoHabits();
}

void Replay::DoSteps() {
  const FrameTime& time = Time();
  while (!_failure && _next < _steps.size() && !_touch.active && !_settling) {
    const Step& step = _steps[_next];
    if (time.frame < step.frame || time.unscaledTime < std::max(step.time, _lastDone + step.pause)) return;
    // The time for within runs from the first try, not from the last step: tried first at 2.5 s,
    // "within 5" fails at 7.5 s. Without within the first try decides.
    if (!_tryingSince) _tryingSince = time.unscaledTime;
    try {
      if (!step.attempt()) {
        if (time.unscaledTime - *_tryingSince >= step.within) _failure = Place(step.line) + "failed: " + step.text;
        return;
      }
    } catch (const std::exception& error) {
      _failure = Place(step.line) + error.what();
      return;
    }
    _tryingSince.reset();
    _lastDone = time.unscaledTime;
    _settling = step.acts;
    ++_next;
  }
}

void Replay::DoHabits() {
  const double now = Time().unscaledTime;
  if (now < _nextHabit) return;
  for (Habit& habit : _habits) {
    if (now < habit.next || !Touch(habit.at, habit.at, 0)) continue;
    habit.next = now + 1;
    _nextHabit = now + 0.3;  // no finger is faster
    // Touch has just overwritten _touch as a whole, so the mark has to be set after it.
    _touch.isHabit = true;
    return;
  }
}

bool Replay::Touch(const Point& from, const Point& to, double seconds) {
  const auto find = [](const Point& point) {
    return point.element.empty() ? std::optional(point.position) : ScreenReader::Current().findElement(point.element);
  };
  // Elements are looked up once, at the start, and the finger keeps to these positions. If either
  // is missing, nothing is pressed and the caller can try again.
  const std::optional<Vector2> begin = find(from), end = find(to);
  if (!begin || !end) return false;
  Input::Current().PressPointer(0, *begin);
  _touch = {.active = true, .from = *begin, .to = *end, .begin = Time().unscaledTime, .seconds = seconds};
  return true;
}

void Replay::ContinueTouch() {
  const double passed = Time().unscaledTime - _touch.begin;
  if (passed < _touch.seconds) {
    // A swipe from 0 to 400 in 0.4 s is at 100 after 0.1 s. A tap has 0 seconds and skips this, so
    // its release comes in the Update after the press.
    Input::Current().MovePointer(0, Lerp(_touch.from, _touch.to, static_cast<float>(passed / _touch.seconds)));
    return;
  }
  Input::Current().ReleasePointer(0, _touch.to);
  _touch.active = false;
  // The pause of the next step counts from the release of the finger; habits don't shift it.
  if (!_touch.isHabit) _lastDone = Time().unscaledTime;
  _settling = true;
}

bool Replay::Accept(const LogEntry& entry) {
  std::lock_guard lock(_mutex);
  _log.push_back(entry.text);
  if (entry.kind != LogKind::Exception) return true;
  for (ExpectedException& expected : _exceptions) {
    // One expectation can cover several exceptions. An exception marks just the first expectation
    // that fits it.
    if (entry.text.find(expected.text) != std::string::npos) return expected.came = true;
  }
  return false;
}

bool Replay::FindLog(const std::string& text) {
  std::lock_guard lock(_mutex);
  for (size_t i = _logRead; i < _log.size(); ++i) {
    if (_log[i].find(text) == std::string::npos) continue;
    // Entries passed over are gone for later steps, which therefore match in the order of the log.
    // A search that finds nothing leaves _logRead as it was.
    _logRead = i + 1;
    return true;
  }
  return false;
}

std::optional<std::string> Replay::Failure() {
  if (_failure) return _failure;
  if (!IsDone()) {
    // While the last step's touch is still down, _next is already past the end, so the index is
    // held to that step. _steps isn't empty here, because without steps IsDone is true.
    const Step& last = _steps[std::min(_next, _steps.size() - 1)];
    return Place(last.line) + "the run ended before this was done: " + last.text;
  }
  std::lock_guard lock(_mutex);
  for (const ExpectedException& expected : _exceptions) {
    if (!expected.came) return Place(expected.line) + "this exception didn't come: " + expected.text;
  }
  return std::nullopt;
}

}  // namespace engine
