#pragma once

#include <algorithm>

#include "engine/content/AssetLoader.h"

namespace engine {

// Lets a test hold back, reorder and fail single loads: AssetLoader::Current().SetGate(New<HeldLoads>()).
class HeldLoads : public LoadGate {
 public:
  Task<> Pass(std::string address) override {
    _addresses.push_back(std::move(address));
    return _gates.emplace_back().GetTask();
  }
  const std::vector<std::string>& Waiting() const noexcept { return _addresses; }
  // The first one that waits for this address. Throws when none does; false when the load has ended meanwhile.
  bool Release(std::string_view address) { return Take(address).TrySetResult(); }
  bool Fail(std::string_view address, std::string message = "The load failed.") {
    return Take(address).TrySetError(std::make_exception_ptr(FileError(std::move(message))));
  }

 private:
  TaskCompletionSource<> Take(std::string_view address) {
    const auto place = std::ranges::find(_addresses, address);
    if (place == _addresses.end()) throw ArgumentError("Nobody waits for " + std::string(address) + ".");
    const auto gate = _gates.begin() + (place - _addresses.begin());
    const TaskCompletionSource<> taken = *gate;
    _addresses.erase(place);
    _gates.erase(gate);
    return taken;
  }

  std::vector<std::string> _addresses;
  std::vector<TaskCompletionSource<>> _gates;
};

}  // namespace engine
