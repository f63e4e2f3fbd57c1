#pragma once

#include <optional>

#include "engine/scene/Transform.h"

namespace vantor {

// How a sound is played: at a share of its volume, at a place, or along with something that moves. The last two matter
// for clips that are heard from a place.
struct SfxOptions {
  SfxOptions() = default;
  SfxOptions(float volumeModifier) : volumeModifier(volumeModifier) {}
  SfxOptions(engine::Vector3 at) : at(at) {}
  SfxOptions(engine::Ref<engine::Transform> toFollow) : toFollow(std::move(toFollow)) {}

  float volumeModifier = 1;
  std::optional<engine::Vector3> at;
  engine::Ref<engine::Transform> toFollow;
};

}  // namespace vantor
