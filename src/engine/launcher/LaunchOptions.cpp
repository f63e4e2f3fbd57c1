/*
 * Turns the command line into LaunchOptions by way of one table, which also makes the help text.
 * Parse looks up each name, takes a value if the table says there is one, and lets the entry's
 * function check and store it. Whatever is wrong ends in an ArgumentError that names the option,
 * so a result is returned only if all arguments were understood.
 */
#include "engine/launcher/LaunchOptions.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <string_view>

#include "engine/base/Error.h"

namespace engine {

namespace {

struct Option {
  std::string_view name;
  std::string_view value;  // what the help calls it; empty for an option without one
  std::string_view help;
  void (*read)(LaunchOptions&, std::string_view value);
};

// Knows only the value; Parse puts the option's name in front, as in: --frames: "abc" is not a
// number of frames.
[[noreturn]] void Refuse(std::string_view value, std::string_view expected) {
  throw ArgumentError(fmt::format("\"{}\" is not {}.", value, expected));
}

template <class T>
T ReadNumber(std::string_view text, T least, std::string_view expected) {
  T number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text has to be the number, so "12x" is refused. The comparison is written with a
  // negation because NaN fails every comparison and is refused this way too.
  if (error != std::errc() || end != text.data() + text.size() || !(number >= least)) Refuse(text, expected);
  if constexpr (std::is_floating_point_v<T>) {
    // std::from_chars also reads "inf", which is above any least value.
    if (!std::isfinite(number)) Refuse(text, expected);
  }
  return number;
}

double ReadSeconds(std::string_view text) {
  const double seconds = ReadNumber<double>(text, 0, "a time in seconds");
  // ReadNumber lets 0 pass, as its bound is included; a limit or a step of no time is refused
  // here.
  if (seconds == 0) Refuse(text, "a time in seconds above 0");
  return seconds;
}

std::pair<int, int> ReadPair(std::string_view text, char separator, int least, std::string_view expected) {
  // Splits at the first separator. In "1x2x3" the second part would be "2x3", which ReadNumber
  // refuses because of what follows the 2.
  const size_t middle = text.find(separator);
  if (middle == std::string_view::npos) Refuse(text, expected);
  return {ReadNumber(text.substr(0, middle), least, expected), ReadNumber(text.substr(middle + 1), least, expected)};
}

// A new option needs just an entry here. Its second text decides whether Parse takes a value for
// it, so it has to be empty for a plain switch. In builds without DEVELOPMENT, --scene is unknown
// to Parse and missing from the help.
constexpr Option kOptions[] = {
    {"--headless", "", "run without a display and without a sound card",
     [](LaunchOptions& options, std::string_view) { options.headless = true; }},
    {"--frames", "N", "quit after N frames",
     [](LaunchOptions& options, std::string_view value) {
       options.frames = ReadNumber<int>(value, 1, "a number of frames");
     }},
    {"--seconds", "S", "quit after S seconds of unscaled time",
     [](LaunchOptions& options, std::string_view value) { options.seconds = ReadSeconds(value); }},
    {"--step", "SECONDS", "give every frame this time, and run as fast as the machine goes",
     [](LaunchOptions& options, std::string_view value) { options.step = ReadSeconds(value); }},
    {"--screen", "WIDTHxHEIGHT", "be a phone with so many pixels",
     [](LaunchOptions& options, std::string_view value) {
       options.screen = ReadPair(value, 'x', 1, "a size such as 1080x2400");
     }},
    {"--insets", "TOP,BOTTOM", "leave so many pixels to a notch above and a bar below",
     [](LaunchOptions& options, std::string_view value) {
       options.insets = ReadPair(value, ',', 0, "a pair of numbers such as 90,48");
     }},
    {"--picture", "FRAME=FILE.png", "save that frame's picture; may be repeated",
     [](LaunchOptions& options, std::string_view value) {
       const size_t equals = value.find('=');
       // Needs an equals sign and something behind it; a missing frame number is refused by
       // ReadNumber. Only the first sign splits, so "30=a=b.png" saves frame 30 as "a=b.png".
       if (equals == std::string_view::npos || equals + 1 == value.size()) Refuse(value, "of the form FRAME=FILE.png");
       options.pictures.push_back(
           {ReadNumber<int>(value.substr(0, equals), 1, "the number of a frame"), value.substr(equals + 1)});
     }},
    {"--sound", "FILE.wav", "record what would be heard, instead of playing it",
     [](LaunchOptions& options, std::string_view value) { options.sound = value; }},
#ifdef DEVELOPMENT
    {"--scene", "NAME", "open this scene alone",
     [](LaunchOptions& options, std::string_view value) { options.scene = value; }},
#endif
    {"--replay", "FILE", "play the taps, keys and expectations of a file, then quit",
     [](LaunchOptions& options, std::string_view value) { options.replay = value; }},
    {"--data", "DIR", "keep the player's data in this folder",
     [](LaunchOptions& options, std::string_view value) { options.data = value; }},
    {"--seed", "N", "seed of the random numbers",
     [](LaunchOptions& options, std::string_view value) {
       options.seed = ReadNumber<uint64_t>(value, 1, "a whole number above 0");
     }},
    {"--times", "", "print at the end what the stages of a frame took",
     [](LaunchOptions& options, std::string_view) { options.times = true; }},
    {"--help", "", "show this list", [](LaunchOptions& options, std::string_view) { options.help = true; }},
};

}  // namespace

// Expects the arguments without the program's name, which would be refused as an unknown option.
// When an option is repeated the last value counts, except that pictures add up.
LaunchOptions LaunchOptions::Parse(std::span<const char* const> arguments) {
  LaunchOptions result;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string_view name = arguments[i];
    const Option* option = nullptr;
    for (const Option& candidate : kOptions) {
      if (candidate.name == name) option = &candidate;
    }
    if (option == nullptr) throw ArgumentError(fmt::format("There is no option \"{}\". See --help.", name));
    std::string_view value;
    if (!option->value.empty()) {
      // Steps on to the value, so that the loop doesn't take it for the next option. An empty
      // argument counts as a missing one.
      if (++i == arguments.size() || *arguments[i] == '\0') {
        throw ArgumentError(fmt::format("{} needs {}.", name, option->value));
      }
      value = arguments[i];
    }
    try {
      option->read(result, value);
    } catch (const ArgumentError& error) {
      throw ArgumentError(fmt::format("{}: {}", name, error.Message()));
    }
  }
  return result;
}

std::string LaunchOptions::Help() {
  std::string text;
  for (const Option& option : kOptions) {
    // Name and value are joined first and then padded together, so the descriptions line up:
    // "--screen WIDTHxHEIGHT" has 21 characters and gets 5 spaces more.
    text += fmt::format("  {:<26} {}\n", fmt::format("{} {}", option.name, option.value), option.help);
  }
  return text;
}

}  // namespace engine
