#pragma once

#include <cstddef>

namespace engine {

// Blocks for things that come and go every frame, kept by size for the next one of the thread.
class FreeList {
 public:
  static void* Take(size_t size);
  static void Return(void* memory, size_t size) noexcept;
  // Under the address sanitizer every block is a fresh one of the heap, so that each use after free is seen. True while
  // one is taken that would have been a kept one otherwise, for tests that count allocations.
  static bool IsStandIn() noexcept;
};

}  // namespace engine
