#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "engine/base/App.h"
#include "engine/base/Math.h"

namespace engine {

// What a person would look for on the screen, for replays that touch and expect things by name. The interface fills it
// in; until then nothing is found.
struct ScreenReader {
  static ScreenReader& Current() { return App::Current().Static<ScreenReader>(); }

  // The point where a finger meets the element of that name; none while it isn't shown or something covers it.
  std::function<std::optional<Vector2>(std::string_view name)> findElement = [](auto) { return std::nullopt; };
  // Whether the text is readable somewhere, also as a part of a longer one.
  std::function<bool(std::string_view text)> showsText = [](auto) { return false; };
};

}  // namespace engine
