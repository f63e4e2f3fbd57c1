#include "engine/base/FreeList.h"

#include <array>
#include <new>

namespace engine {

namespace {

#if defined(__has_feature)
#if __has_feature(address_sanitizer)
#define ENGINE_PLAIN_HEAP 1  // so that the sanitizer sees each use after free
#endif
#endif

constexpr size_t kStep = 64;
constexpr size_t kClasses = 32;

struct Block {
  Block* next;
};

struct Lists {
  std::array<Block*, kClasses> first{};
  ~Lists() {
    for (Block*& block : first) {
      while (block != nullptr) {
        Block* next = block->next;
        ::operator delete(block);
        block = next;
      }
    }
    closed = true;
  }
  static thread_local bool closed;
};
thread_local bool Lists::closed = false;
thread_local Lists lists;

[[maybe_unused]] size_t ClassOf(size_t size) { return (size + kStep - 1) / kStep; }

}  // namespace

void* FreeList::Take(size_t size) {
#ifndef ENGINE_PLAIN_HEAP
  const size_t index = ClassOf(size);
  if (index < kClasses && !Lists::closed) {
    Block*& first = lists.first[index];
    if (first == nullptr) return ::operator new(index * kStep);
    Block* block = first;
    first = block->next;
    return block;
  }
#endif
  return ::operator new(size);
}

void FreeList::Return(void* memory, size_t size) noexcept {
#ifndef ENGINE_PLAIN_HEAP
  const size_t index = ClassOf(size);
  if (index < kClasses && !Lists::closed) {
    auto* block = static_cast<Block*>(memory);
    block->next = lists.first[index];
    lists.first[index] = block;
    return;
  }
#endif
  ::operator delete(memory);
}

}  // namespace engine
