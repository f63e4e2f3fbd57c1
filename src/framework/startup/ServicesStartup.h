#pragma once

#include <unordered_map>

#include "core/services/ServicesManager.h"
#include "engine/base/Semaphore.h"

namespace vantor {

// One start-up: initialises each service once, after those that it depends on.
class ServicesStartup : public engine::Shared {
 public:
  using Services = std::vector<engine::Ptr<ServiceWrapper>>;
  using Ended = std::function<void(const ServiceWrapper& service, int index)>;

  ServicesStartup(int timeoutSeconds, int maxConcurrentInits, Ended serviceEnded)
      : _timeoutSeconds(timeoutSeconds),
        _serviceEnded(std::move(serviceEnded)),
        _places(engine::New<engine::AsyncSemaphore>(maxConcurrentInits)) {}

  // The analytics providers first, then the others as they were registered, each behind what it depends on. Throws
  // InvalidOperationError when services depend on each other in a circle.
  void Order(const Services& registered);
  const Services& Ordered() const { return _services; }

  // One after another, or all that can at the same time: only so many of them are under way, and only one that may wait
  // for the player.
  engine::Task<> Run(bool inParallel);
  bool HasFailures() const { return _hasFailures; }
  // No further service begins, and Run ends as cancelled. What is under way goes on unheard.
  void Stop() { _stop.Cancel(); }

  engine::TaskCompletionSource<ServicesLocatorStatus> result;  // for those who joined

 private:
  engine::Task<> InitializeAndTell(int index);
  engine::Task<bool> Initialize(engine::Ptr<ServiceWrapper> service);
  engine::Task<bool> Attempt(engine::Ptr<ServiceWrapper> service);

  Services _services;
  int _timeoutSeconds;
  Ended _serviceEnded;
  std::unordered_map<const engine::TypeInfo*, engine::Task<bool>> _inits;
  engine::Ptr<engine::AsyncSemaphore> _places, _playersAttention = engine::New<engine::AsyncSemaphore>(1);
  engine::CancellationTokenSource _stop;
  bool _hasFailures = false;
};

}  // namespace vantor
