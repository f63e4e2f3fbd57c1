#pragma once

#include "core/values/OrderedMap.h"
#include "engine/base/Cancellation.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/types/Records.h"
#include "inventory/requirements/RequirementDto.h"

namespace vantor {

class OnlineDateService;
class RequirementsService;

// One type of requirements: holds its records, answers for them, and tells when an answer may have changed. The service
// makes one of each class that its room lists.
class IRequirementController : public engine::Shared {
 public:
  static void Describe(engine::TypeBuilder& type);

  virtual std::string RequirementType() const = 0;
  virtual Requirement ReadRequirement(std::string json) const = 0;
  virtual const engine::TypeInfo& RecordType() const = 0;

  virtual void Initialize(engine::Ref<OnlineDateService> dates, engine::Ref<RequirementsService> requirements);
  // One of another type's class is refused.
  void InjectRequirement(const Requirement& requirement);
  Requirement TryGetValue(std::string_view requirementId) const;  // none when it has none
  // Until all services have started it isn't ready. From then on it asks for a refresh when the answer may change.
  RequirementValidity GetValidity(const std::string& requirementId);
  virtual void Dispose();

  engine::Event<void(const Requirement&)> OnRequirementRefreshNeeded;

 protected:
  // All services have started: the time to find those that it needs, and to listen to them. Throws when one of them has
  // failed, and is called again after the next start.
  virtual void OnDependenciesInitialized() {}
  void NotifyRequirementRefreshNeeded(const Requirement& requirement) { OnRequirementRefreshNeeded.Raise(requirement); }
  void NotifyAllRequirementsRefreshNeeded();

  engine::Ref<OnlineDateService> onlineDateService;
  engine::Ref<RequirementsService> requirementsService;
  OrderedMap<std::string, Requirement> requirementsMap;

 private:
  virtual bool IsOwnRecord(const RequirementDto& requirement) const = 0;
  virtual RequirementValidity GetRecordValidity(const RequirementDto& requirement) = 0;
  virtual void Listen(const RequirementDto& requirement, bool begins) = 0;

  void OnServicesInitialized();
  void NotifyRequirementRefreshWhenNeeded(const Requirement& requirement, int64_t validityTimestamp);
  engine::Task<> RefreshAfter(double seconds, Requirement requirement, engine::CancellationToken token);

  OrderedMap<std::string, engine::CancellationTokenSource> _refreshTimers;
  bool _areDependenciesReady = false;
  engine::Subscription _clockChanges;
};

// A type of requirements with records of the class T:
//
//   class EnergyRequirementController : public ARequirementController<IntComparatorRequirementDto> {
//    public:
//     static void Describe(engine::TypeBuilder& type);    // names IRequirementController as its base
//     std::string RequirementType() const override { return "energy"; }
//     RequirementValidity GetValidity(const IntComparatorRequirementDto& requirement) override;
//   };
//
// The room lists it among its types.
template <class T>
class ARequirementController : public IRequirementController {
 public:
  using IRequirementController::GetValidity;
  virtual RequirementValidity GetValidity(const T& requirement) = 0;

  Requirement ReadRequirement(std::string json) const override {
    auto requirement = std::make_shared<T>();
    engine::FromJsonOver(std::move(json), *requirement);
    return requirement;
  }
  const engine::TypeInfo& RecordType() const override { return engine::TypeInfoOf<T>(); }

 protected:
  // For types that listen to something of each record.
  virtual void RegisterToRequirementRefreshNeeded(const T& requirement) {}
  virtual void UnregisterFromRequirementRefreshNeeded(const T& requirement) {}

  // Of those for which the condition holds.
  template <class Condition>
  void NotifyRequirementsRefreshNeeded(const Condition& condition) {
    std::vector<Requirement> requirements;  // listeners may inject more
    for (const auto& [id, requirement] : requirementsMap) {
      if (condition(static_cast<const T&>(*requirement))) requirements.push_back(requirement);
    }
    for (const Requirement& requirement : requirements) NotifyRequirementRefreshNeeded(requirement);
  }

 private:
  bool IsOwnRecord(const RequirementDto& requirement) const override {
    return dynamic_cast<const T*>(&requirement) != nullptr;
  }
  RequirementValidity GetRecordValidity(const RequirementDto& requirement) override {
    return GetValidity(static_cast<const T&>(requirement));
  }
  void Listen(const RequirementDto& requirement, bool begins) override {
    const T& own = static_cast<const T&>(requirement);
    begins ? RegisterToRequirementRefreshNeeded(own) : UnregisterFromRequirementRefreshNeeded(own);
  }
};

}  // namespace vantor
