#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {
class TypeBuilder;
}

namespace Zelkor::Audio {

// Names a clip of the sound settings.
struct ClipId {
  static void Describe(engine::TypeBuilder& type);

  std::string Id;

  bool IsValid() const noexcept { return !Id.empty(); }
  friend bool operator==(const ClipId&, const ClipId&) = default;
  friend bool operator==(const ClipId& clip, std::string_view id) noexcept { return clip.Id == id; }
};

}  // namespace Zelkor::Audio

template <>
struct std::hash<Zelkor::Audio::ClipId> {
  size_t operator()(const Zelkor::Audio::ClipId& clip) const noexcept { return std::hash<std::string>()(clip.Id); }
};
