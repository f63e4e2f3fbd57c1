/*
 * Wraps the id of a clip in a type of its own that can be described, compared with plain text and
 * used as a key in hashed containers.
 */
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {
class TypeBuilder;
}

namespace vantor {

// Names a clip of the sound settings.
struct ClipId {
  static void Describe(engine::TypeBuilder& type);

  std::string Id;

  bool IsValid() const noexcept { return !Id.empty(); }
  friend bool operator==(const ClipId&, const ClipId&) = default;
  friend bool operator==(const ClipId& clip, std::string_view id) noexcept { return clip.Id == id; }
};

}  // namespace vantor

template <>
struct std::hash<vantor::ClipId> {
  // Hashes what operator== compares, so equal ids get equal hashes.
  size_t operator()(const vantor::ClipId& clip) const noexcept { return std::hash<std::string>()(clip.Id); }
};
