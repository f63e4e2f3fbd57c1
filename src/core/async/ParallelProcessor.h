#pragma once

#include <functional>
#include <vector>

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"

namespace vantor {

// Runs a function for every item of a list, so many at a time, beginning in the order of the list. It ends when all
// have ended, or at the first failure or cancellation; then those under way go on unheard, and the others don't begin.
class ParallelProcessor {
 public:
  // The function takes an item and the token. It is a coroutine or calls one.
  template <class T, class F>
  static engine::Task<> Process(std::vector<T> items, int maxDegreeOfParallelism, F processFunc,
                                engine::CancellationToken token = {}) {
    const size_t count = items.size();
    return Run(
        count, maxDegreeOfParallelism,
        [items = std::move(items), processFunc, token](size_t index) { return processFunc(items[index], token); },
        token);
  }
  // The function takes an item, the payload and the token.
  template <class T, class TPayload, class F>
  static engine::Task<> Process(std::vector<T> items, TPayload payload, int maxDegreeOfParallelism, F processFunc,
                                engine::CancellationToken token = {}) {
    const size_t count = items.size();
    return Run(
        count, maxDegreeOfParallelism,
        [items = std::move(items), payload, processFunc, token](size_t index) {
          return processFunc(items[index], payload, token);
        },
        token);
  }

 private:
  using Turn = std::function<engine::Task<>(size_t index)>;
  static engine::Task<> Run(size_t count, int maxDegreeOfParallelism, Turn turn, engine::CancellationToken token);
};

}  // namespace vantor
