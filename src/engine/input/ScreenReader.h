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

  // The point where a finger meets an element; none while it isn't shown or something covers it. It is looked for by
  // its name, by a path of names such as "Shop/Row[2]/Buy", which may begin anywhere, and by all of its text.
  std::function<std::optional<Vector2>(std::string_view element)> findElement = [](auto) { return std::nullopt; };
  // Whether the text is readable somewhere, also as a part of a longer one.
  std::function<bool(std::string_view text)> showsText = [](auto) { return false; };
};

}  // namespace engine
