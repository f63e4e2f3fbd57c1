/*
 * Puts the registered services in an order where dependencies come before their dependents, then
 * initialises them along that order. Order has to be called before Run, which walks what Order
 * stored. InitializeAndTell files the task of each service in _inits, where later services find
 * and await those of their dependencies; the lookup relies on the order having put these first. A
 * failed service takes its dependents with it but doesn't end the run, while a cancelled token
 * does.
 */
#include "framework/startup/ServicesStartup.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "engine/base/Format.h"
#include "engine/base/Waits.h"
#include "framework/startup/ServicesInitializer.h"

namespace vantor {

using engine::Format;
using engine::Ptr;
using engine::Task;
using engine::TypeInfo;

namespace {

// They hear of everything that the start-up of the others reports.
constexpr const char* kEarlyServiceTypes[] = {"Zelkor.Zelalytics.ZelalyticsProvider",
                                              "Zelkor.Analytics.AdjustProvider"};

void Log(std::string message) { ZelLog::Error(ServicesInitializer::kEmitter, std::move(message)); }

void TellMissing(const TypeInfo& dependency, const ServiceWrapper& service) {
  Log(Format("Service warning: Could not find the type {0} in the services map and it's a dependency of {1}...",
             dependency.FullName(), service.Type().FullName()));
}

// A service that doesn't implement the interface gives an empty list, so callers need no special
// case.
std::vector<const TypeInfo*> DependenciesOf(const ServiceWrapper& service) {
  const auto* dependent = dynamic_cast<const IServiceWithDependencies*>(service.Instance().Get());
  return dependent != nullptr ? dependent->GetDependencyClasses() : std::vector<const TypeInfo*>();
}

// Walks the dependencies depth first and adds a service once its own are in. If A is registered
// before B and depends on it, Append(A) recurses into B, ordered becomes B, A, and the later
// Append(B) returns at once.
class Ordering {
 public:
  explicit Ordering(const ServicesStartup::Services& registered) : _registered(registered) {}

  void Append(const Ptr<ServiceWrapper>& service) {
    if (std::ranges::find(ordered, service) != ordered.end()) return;
    // Being on the chain but not yet in ordered means that the walk has come back to a service
    // whose dependencies are still open.
    if (std::ranges::find(_chain, service) != _chain.end()) ThrowCycle(*service);
    _chain.push_back(service);
    for (const TypeInfo* type : DependenciesOf(*service)) {
      const auto dependency =
          std::ranges::find_if(_registered, [&](const auto& other) { return &other->Type() == type; });
      // An unregistered dependency only brings a warning here, and the service keeps its place in
      // the order; Initialize checks again and fails it there.
      dependency != _registered.end() ? Append(*dependency) : TellMissing(*type, *service);
    }
    _chain.pop_back();
    ordered.push_back(service);
  }

  ServicesStartup::Services ordered;

 private:
  [[noreturn]] void ThrowCycle(const ServiceWrapper& service) const {
    std::string chain;
    for (const auto& link : _chain) chain += link->Type().FullName() + " -> ";
    throw engine::InvalidOperationError("Found a cycling dependency in the services: " + chain +
                                        service.Type().FullName());
  }

  const ServicesStartup::Services& _registered;
  ServicesStartup::Services _chain;  // what led to the service that is being appended
};

}  // namespace

void ServicesStartup::Order(const Services& registered) {
  Ordering ordering(registered);
  // The outer loop runs over the types, so their order in the array counts, not that of
  // registration. What they depend on still goes ahead of them.
  for (const char* early : kEarlyServiceTypes) {
    for (const auto& service : registered) {
      if (service->Type().FullName() == early) ordering.Append(service);
    }
  }
  for (const auto& service : registered) ordering.Append(service);
  // Reached only when no circle was found, so a throw leaves the earlier order untouched.
  _services = std::move(ordering.ordered);
}

Task<> ServicesStartup::Run(bool inParallel) {
  std::vector<engine::TaskBase> all;
  for (size_t i = 0; i < _services.size(); ++i) {
    const Task<> service = InitializeAndTell(static_cast<int>(i));
    if (!inParallel) co_await service;
    all.push_back(service);
  }
  co_await engine::WhenAll(std::move(all));
}

Task<> ServicesStartup::InitializeAndTell(int index) {
  const Ptr<ServiceWrapper> service = _services[static_cast<size_t>(index)];
  const Task<bool> init = Initialize(service);
  // Filed before the first wait of this method, so that the services started next in a parallel
  // run find it.
  _inits.emplace(&service->Type(), init);
  const bool success = co_await init;
  _stop.Token().ThrowIfCancellationRequested();
  if (!success) {
    _hasFailures = true;
    service->GiveUp();  // what it depends on may have failed
  }
  _serviceEnded(*service, index);
}

Task<bool> ServicesStartup::Initialize(Ptr<ServiceWrapper> service) {
  // What has succeeded or failed since the last reset isn't tried again.
  if (service->Status() == ServiceStatus::SUCCESS) co_return true;
  if (service->Status() == ServiceStatus::FAILURE) co_return false;
  for (const TypeInfo* type : DependenciesOf(*service)) {
    const auto dependency = _inits.find(type);
    if (dependency == _inits.end()) {
      TellMissing(*type, *service);
      co_return false;
    }
    const bool isReady = co_await dependency->second;
    _stop.Token().ThrowIfCancellationRequested();  // or its end would be told as a failure
    if (!isReady) {
      Log(Format("{0} failed initializing so we are failing the initialization of {1} too because it depends on it...",
                 type->FullName(), service->Type().FullName()));
      co_return false;
    }
  }
  // A place is taken last, so that nobody holds one while waiting for the player's attention.
  const bool isInteractive = service->IsUserInteractive();
  // With two places and two interactive services, the second waits here without a place, which
  // leaves the other one free for a service that needs no player.
  if (isInteractive) co_await _playersAttention->WaitAsync(_stop.Token());
  co_await _places->WaitAsync(_stop.Token());
  const bool success = co_await Attempt(service);
  _places->Release();
  if (isInteractive) _playersAttention->Release();
  co_return success;
}

// Turns each status but SUCCESS into false, also one that is no proper end, which gets a log line
// of its own.
Task<bool> ServicesStartup::Attempt(Ptr<ServiceWrapper> service) {
  const auto response = co_await service->InitializeService(_timeoutSeconds);
  _stop.Token().ThrowIfCancellationRequested();
  if (response.status == ServiceStatus::FAILURE) {
    Log(Format("Service error: Failed to Init service of type {0}. {1}", service->Type().FullName(), response.details));
  } else if (response.status != ServiceStatus::SUCCESS) {
    Log(Format("Service error: Service of type {0} should not return {1} after initializing.",
               service->Type().FullName(), engine::EnumText(response.status)));
  }
  co_return response.status == ServiceStatus::SUCCESS;
}

}  // namespace vantor
