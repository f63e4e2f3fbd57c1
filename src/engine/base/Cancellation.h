#pragma once

#include <memory>
#include <vector>

#include "engine/base/Error.h"
#include "engine/base/Subscription.h"

namespace engine {

class CancellationState;

// Tells work that it should end. An empty one is never cancelled.
class CancellationToken {
 public:
  CancellationToken() = default;
  explicit CancellationToken(std::shared_ptr<CancellationState> state) : _state(std::move(state)) {}

  bool IsCancellationRequested() const noexcept;
  void ThrowIfCancellationRequested() const;  // CancelledError
  // Called by whoever cancels, in his thread; at once when that has happened. Ends with the result.
  [[nodiscard]] Subscription Register(std::function<void()> callback) const;

 private:
  std::shared_ptr<CancellationState> _state;
};

// Use after Dispose throws DisposedError. Copies stand for the same source.
class CancellationTokenSource {
 public:
  CancellationTokenSource();
  // Also cancelled when one of these is.
  explicit CancellationTokenSource(const std::vector<CancellationToken>& linked);

  CancellationToken Token() const;
  bool IsCancellationRequested() const noexcept;
  bool IsDisposed() const noexcept;
  // Runs the callbacks, the last registered first. An error of one reaches the caller and ends the pass.
  void Cancel() const;
  void Dispose() const;

 private:
  std::shared_ptr<CancellationState> _state;
};

}  // namespace engine
