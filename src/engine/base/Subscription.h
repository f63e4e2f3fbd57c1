#pragma once

#include <functional>
#include <utility>

namespace engine {

// Ends something when it goes out of scope, or earlier on request. Not copyable.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::function<void()> end) : _end(std::move(end)) {}
  Subscription(Subscription&& other) noexcept : _end(std::exchange(other._end, nullptr)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      Dispose();
      _end = std::exchange(other._end, nullptr);
    }
    return *this;
  }
  ~Subscription() { Dispose(); }
  void Dispose() {
    if (auto end = std::exchange(_end, nullptr)) end();
  }
  explicit operator bool() const noexcept { return _end != nullptr; }

 private:
  std::function<void()> _end;
};

}  // namespace engine
