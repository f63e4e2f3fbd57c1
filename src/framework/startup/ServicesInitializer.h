#pragma once

#include "core/services/ServicesManager.h"
#include "engine/scene/Component.h"
#include "framework/startup/ServicesInitializerStats.h"

namespace vantor {

class ServicesInitializerSettings;
class ServicesStartup;

ENGINE_ENUM(RESET_MODE, ONLY_LIST, ALSO_FAILED, ALL);

// Makes the services that the settings list, registers them and starts them. The first one stays for good, with the
// components among the services below it; a second one, which comes when its scene is loaded again, goes at once.
class ServicesInitializer : public engine::Component {
 public:
  static constexpr const char* kEmitter = "ServicesInitializer";
  static constexpr float SlowInitWarningThreshold = 0.1f;  // seconds
  static constexpr int MAX_CONCURRENT_INITS = 8;
  // What a device needs so that its services start in parallel.
  static constexpr int MIN_CORE_NUMBER_FOR_PARALLEL_ANDROID = 8;
  static constexpr int MIN_TOTAL_RAM_MB_FOR_PARALLEL_ANDROID = 4096;

  static void Describe(engine::TypeBuilder& type);
  static engine::Ref<ServicesInitializer> Instance();

  // Once; later calls do nothing. What can't be made is logged and left out.
  void InstantiateServices();
  // Ends with INITIALIZED or FAILED. Joins the start-up under way; after it, answers how it ended until a reset. A
  // start-up that is overtaken by a reset ends as FAILED.
  engine::Task<ServicesLocatorStatus> InitializeServices();

  // Lets the next InitializeServices start services anew: those listed, and others by the mode. The others keep their
  // state.
  void ResetServices(const std::vector<engine::Ref<IService>>& additionalServices, RESET_MODE resetMode,
                     bool forceNewSession);
  void ResetAllServices() { ResetServices({}, RESET_MODE::ALL, true); }

  ServicesInitializerStats& Stats() { return _stats; }
  // Which services failed, were slow or haven't ended, for the support.
  static std::string GetInitializationError();

  void OnWake() override;

 private:
  struct Outcome {
    ServicesLocatorStatus status = ServicesLocatorStatus::FAILED;
    std::string details;
  };
  void Register(const std::string& typeName);
  engine::Ptr<IService> GetOrCreate(const engine::TypeInfo& type);
  engine::Task<Outcome> Start(engine::Ptr<ServicesStartup> startup, engine::Ptr<ServicesInitializerSettings> settings);

  ServicesInitializerStats _stats;
  engine::Ptr<ServicesStartup> _startup;  // the one under way
};

}  // namespace vantor
