#pragma once

#include <string>

#include "core/services/Service.h"
#include "engine/scene/Component.h"

namespace vantor {

class AnalyticsObject;

// Implemented by the service that asks the platform for the id by which advertisers know this device.
class IAdvertisingId {
 public:
  virtual std::string GetIdfa() = 0;

 protected:
  ~IAdvertisingId() = default;
};

// Finds out whether one of the maker's own people plays: the text ZelkorerGameAccounts of the content lists their ids,
// with semicolons between them. IsZelkorUserStatic keeps the answer.
class ZelkorerCheckerService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

 private:
  void SetEventContext(AnalyticsObject& item);
  engine::Ref<engine::SceneObject> _commands;
};

// Shows its object to the maker's own people only.
class IsZelkorerToggle : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void OnWake() override;
};

// A command of the developer tools.
class ZelkorerConsoleCommands : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder& type);
  void LogIds();
};

}  // namespace vantor
