/*
 * Makes the listed services, starts them and resets them for another start. Depending on the
 * settings, OnWake runs the first two steps by itself: InstantiateServices registers a wrapper for
 * each service it can make, then InitializeServices orders and runs them through a
 * ServicesStartup. The state is shared with ServicesManager, whose status guards the order of
 * calls. _startup marks the run in progress; ResetServices takes it away, and by this the waiting
 * coroutines know that they were overtaken.
 */
#include "framework/startup/ServicesInitializer.h"

#include <algorithm>

#include "core/log/ZelLog.h"
#include "core/services/ServicesManagerEvents.h"
#include "engine/base/App.h"
#include "engine/base/NumberText.h"
#include "engine/scene/Scene.h"
#include "engine/system/Device.h"
#include "engine/types/Describe.h"
#include "framework/startup/DeveloperTools.h"
#include "framework/startup/ServicesInitializerDebug.h"
#include "framework/startup/ServicesInitializerSettings.h"
#include "framework/startup/ServicesStartup.h"
#include "framework/startup/StartupAnalytics.h"

namespace vantor {

using engine::Ptr;
using engine::Ref;
using engine::Task;
using engine::TypeInfo;

namespace {

struct Kept {
  // The App holds it, so each App has an instance of its own.
  Ref<ServicesInitializer> instance;
};

bool CanStartInParallel(const ServicesInitializerSettings& settings) {
  const engine::Device& device = engine::Device::Current();
  // Both limits are inclusive, and the setting wins over what the device could do.
  return !settings.forceSequentialInitialization &&
         device.cores >= ServicesInitializer::MIN_CORE_NUMBER_FOR_PARALLEL_ANDROID &&
         device.memory >= ServicesInitializer::MIN_TOTAL_RAM_MB_FOR_PARALLEL_ANDROID;
}

Ref<engine::Component> FindInScenes(const TypeInfo& type) {
  Ref<engine::Component> found;
  engine::SceneWorld::Current().ForEachObject(false, [&](engine::SceneObject& object) {
    for (engine::Component* component : object.Components()) {
      // The test of found keeps the first match even when one object has several.
      if (!found && !component->IsDying() && component->Type().Is(type)) found = component;
    }
    return !found;
  });
  return found;
}

}  // namespace

void ServicesInitializer::Describe(engine::TypeBuilder& type) {
  type.Class<ServicesInitializer>("Zelkor.ServicesManagerNS.ServicesInitializer").Base<engine::Component>().Order(-10);
}

Ref<ServicesInitializer> ServicesInitializer::Instance() { return engine::App::Current().Static<Kept>().instance; }

void ServicesInitializer::OnWake() {
  // A second initializer removes itself with its whole object and leaves the first one in place.
  if (Instance()) return Destroy(Ref(&Owner()));
  engine::App::Current().Static<Kept>().instance = this;
  engine::SceneWorld::Current().KeepForever(Owner());
  StartupAnalytics::StartupBegins();
  if (kDeveloperTools) {
    engine::SceneObject::Create("ServicesInitializerDebug", &Transform())->Add<ServicesInitializerDebug>();
  }
  const auto settings = ServicesInitializerSettings::Instance();
  // Without instantiation on wake the second setting is not looked at, as there would be nothing
  // to start.
  if (!settings || !settings->instantiateServicesOnAwake) return;
  InstantiateServices();
  if (settings->initializeServicesOnAwake) {
    // Waking does not wait for the start; its outcome is seen in the status and the events.
    InitializeServices().Forget();
  }
}

// --- making the services ---

void ServicesInitializer::InstantiateServices() {
  ServicesManager& services = ServicesManager::Instance();
  // Services are not made again after a reset: it lowers the status no further than INSTANTIATED,
  // so the same objects are started once more.
  if (services.Status() > ServicesLocatorStatus::NOT_STARTED) return;
  services.ResetServicesRegistry();
  const auto settings = ServicesInitializerSettings::Instance();
  if (!settings) return;
  if (settings->registeredServices.empty()) {
    ZelLog::Error(kEmitter,
                  "There are no services in the list of registered services. Make sure that you have created the "
                  "ServicesInitializerSettings properly.");
    return;
  }
  for (const std::string& name : settings->registeredServices) Register(name);
  // Status and progress are set before the event, so a listener gets past the status check if it
  // calls InitializeServices at once.
  services.SetStatus(ServicesLocatorStatus::INSTANTIATED);
  services.SetInitProgress(0);
  ServicesManagerEvents::InvokeOnServicesInstantiated();
}

// Each service is handled on its own: what its creation throws is logged here, and the rest of the
// list is still made.
void ServicesInitializer::Register(const std::string& typeName) {
  const TypeInfo* type = engine::TypeRegistry::Current().Find(typeName);
  if (type == nullptr) return;
  ServicesManager& services = ServicesManager::Instance();
  if (services.FindWrapper(*type) != nullptr) {
    return ZelLog::Error(kEmitter, "Service error: " + typeName + " is listed twice.");
  }
  try {
    if (Ptr<IService> service = GetOrCreate(*type)) {
      services.RegisterService(*type, engine::New<ServiceWrapper>(*type, std::move(service)));
    }
  } catch (...) {
    ZelLog::Error(kEmitter, "Service error: " + typeName + " could not be created. " +
                                engine::FullTextOf(std::current_exception()));
  }
}

// A class that is no component is created directly. A component needs an object: one already in a
// scene is used, else a new object is made below this one and named after the class.
Ptr<IService> ServicesInitializer::GetOrCreate(const TypeInfo& type) {
  if (!type.Is(engine::TypeInfoOf<engine::Component>())) return engine::As<IService>(type.Create());
  if (const auto found = FindInScenes(type)) return engine::As<IService>(found.Lock());
  const auto object = engine::SceneObject::Create(std::string(type.ShortName()), &Transform());
  try {
    return dynamic_cast<IService*>(&object->Add(type));
  } catch (...) {
    // The object without its service must not stay in the scene; the error goes on to Register,
    // which logs it.
    Destroy(object);
    throw;
  }
}

// --- starting them ---

Task<ServicesLocatorStatus> ServicesInitializer::InitializeServices() {
  using enum ServicesLocatorStatus;
  ServicesManager& services = ServicesManager::Instance();
  if (services.Status() < INSTANTIATED) {
    ZelLog::Error(kEmitter, "Services are not yet instantiated, please call InstantiateServices method first!");
    co_return FAILED;
  }
  // A start that has reached INITIALIZED is not repeated until a reset lowers the status.
  if (services.Status() >= INITIALIZED) co_return services.Status();
  // Calls during a start share it: they wait for the same result instead of starting the services
  // twice.
  if (_startup) co_return co_await _startup->result.GetTask();
  const auto settings = ServicesInitializerSettings::Instance();
  if (!settings) co_return FAILED;

  // The callback adds an equal share of progress for a service: with 4 services, 0.25 each. It
  // reads _startup, which is therefore set before Start runs.
  const auto startup = engine::New<ServicesStartup>(
      settings->serviceInitTimeout, MAX_CONCURRENT_INITS, [this, settings](const ServiceWrapper& service, int index) {
        ServicesManager& all = ServicesManager::Instance();
        _stats.Add(service.Stats());
        StartupAnalytics::ServiceEnded(service, index, _stats, settings->activateAllTrackers);
        all.SetInitProgress(all.InitProgress() + 1.0f / static_cast<float>(_startup->Ordered().size()));
        ServicesManagerEvents::InvokeOnServicesInitProgress();
      });
  _startup = startup;
  services.SetStatus(INITIALIZING);
  const Outcome outcome = co_await Start(startup, settings);
  // Once overtaken, this run must leave the status, the events and a newer _startup alone.
  if (_startup != startup) co_return co_await startup->result.GetTask();  // a reset gives it
  StartupAnalytics::StartupEnded(outcome.status, outcome.details, _stats);
  // The status and _startup are settled before the result and the events go out, so whoever reacts
  // to them sees the final state and no run in progress.
  services.SetStatus(outcome.status);
  _startup = nullptr;
  startup->result.SetResult(outcome.status);
  outcome.status == INITIALIZED ? ServicesManagerEvents::InvokeOnServicesInitialized()
                                : ServicesManagerEvents::InvokeOnServicesInitializationFailed();
  co_return outcome.status;
}

// Turns the ways in which a run can end into an Outcome and leaves the final status and the events
// to InitializeServices.
Task<ServicesInitializer::Outcome> ServicesInitializer::Start(Ptr<ServicesStartup> startup,
                                                              Ptr<ServicesInitializerSettings> settings) {
  using enum ServicesLocatorStatus;
  try {
    startup->Order(ServicesManager::Instance().Services());
  } catch (...) {
    ZelLog::Exception(kEmitter, std::current_exception());
    // Nothing can run without an order, so each service gives up and the start fails as a whole.
    for (const auto& service : ServicesManager::Instance().Services()) service->GiveUp();
    co_return {FAILED, "Failed appending dependencies: " + engine::MessageOf(std::current_exception())};
  }
  const bool inParallel = CanStartInParallel(*settings);
  _stats.StartTimeline();
  std::exception_ptr error;
  try {
    co_await startup->Run(inParallel);
  } catch (...) {
    // Kept until after the check below, so that an error from an overtaken run is dropped and not
    // reported.
    error = std::current_exception();
  }
  // The empty outcome is never read, as InitializeServices makes the same check.
  if (_startup != startup) co_return {};
  // The shares added for the services need not sum to exactly 1, because they are rounded floats.
  ServicesManager::Instance().SetInitProgress(1);
  _stats.CompleteTimeline();
  if (error) {
    const std::string details = "Exception caught: " + engine::MessageOf(error);
    ZelLog::Error(kEmitter, "Global failure! " + details);
    co_return {FAILED, details};
  }
  // Failures of single services fail the start only when the settings say so; else it succeeds,
  // and GetInitializationError names them.
  if (startup->HasFailures() && settings->failIfOneServiceFails) co_return {FAILED, {}};
  co_return {INITIALIZED, inParallel ? "Success: parallel" : "Success: fallback to ordered"};
}

// Ends a running start and resets the chosen services. ALL takes each of them; otherwise the
// listed ones are taken, and ALSO_FAILED adds those without SUCCESS, which includes services that
// have not finished.
void ServicesInitializer::ResetServices(const std::vector<Ref<IService>>& additionalServices, RESET_MODE resetMode,
                                        bool forceNewSession) {
  StartupAnalytics::ServicesReset();
  // Cleared before Stop, so that a coroutine that goes on because of it already finds itself
  // overtaken.
  const auto overtaken = std::exchange(_startup, nullptr);
  if (overtaken) overtaken->Stop();
  ServicesManager& services = ServicesManager::Instance();
  services.BeginReset();
  for (const auto& service : services.Services()) {
    const bool isListed = std::ranges::find(additionalServices, service->Instance().Get()) != additionalServices.end();
    const bool isUnfinished = service->Status() != ServiceStatus::SUCCESS;
    if (resetMode != RESET_MODE::ALL && !isListed && !(resetMode == RESET_MODE::ALSO_FAILED && isUnfinished)) continue;
    try {
      service->ResetService();
    } catch (...) {  // the others have to be reset all the same
      ZelLog::Exception(std::current_exception());
    }
  }
  // Services that were never made can't be started by a reset either.
  services.SetStatus(std::min(services.Status(), ServicesLocatorStatus::INSTANTIATED));
  services.SetInitProgress(0);
  ServicesManagerEvents::InvokeOnServicesReset(forceNewSession);
  _stats.Reset();
  // This comes last, so that callers waiting for the old start go on only when the reset is done.
  if (overtaken) overtaken->result.SetResult(ServicesLocatorStatus::FAILED);
}

std::string ServicesInitializer::GetInitializationError() {
  std::string failed, slow, pending;
  for (const auto& service : ServicesManager::Instance().Services()) {
    const std::string& name = service->Type().FullName();
    const ServiceInitStats& init = service->Stats();
    if (init.status != ServiceStatus::SUCCESS && init.status != ServiceStatus::FAILURE) {
      // Such a service has not ended, so it is not judged by its duration.
      pending += name + "\n";
      continue;
    }
    if (init.status == ServiceStatus::FAILURE) failed += name + " : " + init.response.details + "\n";
    // A service that failed slowly stands in both lists.
    if (init.Duration() > SlowInitWarningThreshold) slow += name + " : " + engine::NumberText(init.Duration()) + "\n";
  }
  // The text stays empty when there is nothing to report.
  std::string text;
  if (!failed.empty()) text += "\nFailed services : \n" + failed;
  if (!slow.empty()) text += "\nSlow services : \n" + slow;
  if (!pending.empty()) text += "\nPending services : \n" + pending;
  return text;
}

}  // namespace vantor
