/*
 * Keeps returned blocks in lists per thread and size class, so that the next request of that class
 * needs no trip to the heap. Return must get the size that Take got, as the class is worked out
 * from it alone. Under the address sanitizer only counts are kept, from which IsStandIn is
 * answered.
 */
#include "engine/base/FreeList.h"

#include <array>
#include <new>

namespace engine {

namespace {

#if defined(__has_feature)
#if __has_feature(address_sanitizer)
#define ENGINE_PLAIN_HEAP 1
#endif
#endif

constexpr size_t kStep = 16;
constexpr size_t kClasses = 128;

// Rounds up: 16 bytes give class 1, 17 give class 2. Sizes above 2032 go past class 127 and
// straight to the heap.
size_t ClassOf(size_t size) { return (size + kStep - 1) / kStep; }

}  // namespace

#ifdef ENGINE_PLAIN_HEAP

namespace {

thread_local std::array<size_t, kClasses> kept{};  // how many blocks would be there
thread_local bool standIn = false;

}  // namespace

bool FreeList::IsStandIn() noexcept { return standIn; }

void* FreeList::Take(size_t size) {
  const size_t index = ClassOf(size);
  standIn = index < kClasses && kept[index] > 0;
  if (standIn) --kept[index];
  void* memory = ::operator new(size);
  standIn = false;
  return memory;
}

void FreeList::Return(void* memory, size_t size) noexcept {
  const size_t index = ClassOf(size);
  if (index < kClasses) ++kept[index];
  ::operator delete(memory);
}

#else

namespace {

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
    // Objects destroyed later in the thread's exit may still return blocks; these then go to the
    // heap, not to dead lists.
    closed = true;
  }
  static thread_local bool closed;
};
thread_local bool Lists::closed = false;
thread_local Lists lists;

}  // namespace

bool FreeList::IsStandIn() noexcept { return false; }

void* FreeList::Take(size_t size) {
  const size_t index = ClassOf(size);
  if (index >= kClasses || Lists::closed) return ::operator new(size);
  Block*& first = lists.first[index];
  // The full class size, since the block may later serve a larger request: 20 bytes get 32.
  if (first == nullptr) return ::operator new(index * kStep);
  Block* block = first;
  first = block->next;
  return block;
}

void FreeList::Return(void* memory, size_t size) noexcept {
  const size_t index = ClassOf(size);
  if (index >= kClasses || Lists::closed) return ::operator delete(memory);
  auto* block = static_cast<Block*>(memory);
  block->next = lists.first[index];
  lists.first[index] = block;
}

#endif

}  // namespace engine
