#pragma once

#include <cstddef>

namespace engine {

// Blocks for things that come and go every frame, kept by size for the next one of the thread.
class FreeList {
 public:
  static void* Take(size_t size);
  static void Return(void* memory, size_t size) noexcept;
};

}  // namespace engine
