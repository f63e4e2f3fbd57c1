#pragma once

#include <sanitizer/allocator_interface.h>

#include <cstddef>
#include <utility>

namespace engine {

// For tests, which run under the address sanitizer: how many blocks of memory a function asks for.
template <class F>
size_t CountAllocations(F&& function) {
  static thread_local size_t count;
  static thread_local bool counting = false;
  [[maybe_unused]] static const int installed = __sanitizer_install_malloc_and_free_hooks(
      [](const volatile void*, size_t) { count += counting; }, [](const volatile void*) {});
  count = 0;
  counting = true;
  std::forward<F>(function)();
  counting = false;
  return count;
}

}  // namespace engine
