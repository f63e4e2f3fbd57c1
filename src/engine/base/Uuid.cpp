#include "engine/base/Uuid.h"

#include <fmt/format.h>

#include <random>

namespace engine {

// Drawn from the system and not from the application's generator, whose seed can be the same on two devices.
std::string NewUuid(bool hyphens) {
  std::random_device system;
  const uint32_t a = system(), b = (system() & 0xFFFF0FFF) | 0x4000, c = (system() & 0x3FFFFFFF) | 0x80000000,
                 d = system();
  return fmt::format(
      fmt::runtime(hyphens ? "{:08x}-{:04x}-{:04x}-{:04x}-{:04x}{:08x}" : "{:08x}{:04x}{:04x}{:04x}{:04x}{:08x}"), a,
      b >> 16, b & 0xFFFF, c >> 16, c & 0xFFFF, d);
}

}  // namespace engine
