#pragma once

#include <sanitizer/allocator_interface.h>

#include <cstddef>
#include <utility>

#include "engine/base/FreeList.h"

// Programs without the sanitizer, such as tests in a debugger, have no hooks and count nothing.
extern "C" __attribute__((weak)) int __sanitizer_install_malloc_and_free_hooks(void (*malloc_hook)(const volatile void*,
                                                                                                   size_t),
                                                                               void (*free_hook)(const volatile void*));

namespace engine {

struct AllocationCounter {
  size_t count = 0;
  bool isOn = false;

  // The thread's. The sanitizer takes few hooks, so there is one for all who count.
  static AllocationCounter& Current() {
    static thread_local AllocationCounter counter;
    [[maybe_unused]] static const int installed =
        __sanitizer_install_malloc_and_free_hooks &&
        __sanitizer_install_malloc_and_free_hooks(
            [](const volatile void*, size_t) { counter.count += counter.isOn && !FreeList::IsStandIn(); },
            [](const volatile void*) {});
    return counter;
  }
};

// For tests, which run under the address sanitizer: how many blocks of memory a function asks for.
template <class F>
size_t CountAllocations(F&& function) {
  AllocationCounter& counter = AllocationCounter::Current();
  counter = {0, true};
  std::forward<F>(function)();
  counter.isOn = false;
  return counter.count;
}

}  // namespace engine
