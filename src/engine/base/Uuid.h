#pragma once

#include <string>

namespace engine {

// A new random id, unique among all devices: 32 lowercase hexadecimal digits, or the same in groups parted by hyphens.
std::string NewUuid(bool hyphens = false);

}  // namespace engine
