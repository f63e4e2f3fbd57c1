#pragma once

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"
#include "engine/base/Event.h"
#include "inventory/requirements/RequirementDto.h"

namespace vantor {

class AnalyticsService;
class IRequirementController;
class OnlineDateService;

// Answers named conditions for the whole game: single requirements, and groups that join them by AND or OR. They come
// from the settings document and from code that injects them.
//
//   if (_requirements->GetValidity(offer.requirementId).IsValid) Show(offer);
//
// Until all services have started every requirement is invalid, for "systemNotReady".
class RequirementsService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);
  RequirementsService();
  ~RequirementsService() override;

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override;

  // Of a requirement or a group. No id at all is valid, an unknown one isn't.
  RequirementValidity GetValidity(std::string_view requirementId) const;
  // Listens as long as the result is kept. Who listens to a group is told of its members, by their ids, and asks for
  // the group's answer himself.
  using Listener = engine::Delegate<void(const std::string& requirementId, const RequirementValidity& validity)>;
  [[nodiscard]] engine::Subscription RegisterToValidityChange(std::string_view requirementId, const Listener& action);

  // It has its first answer when this returns.
  void InjectRequirement(const Requirement& requirement);
  template <class T>
  void InjectRequirement(T requirement) {
    InjectRequirement(Requirement(std::make_shared<const T>(std::move(requirement))));
  }
  void InjectRequirementGroup(RequirementGroupDto group);  // replaces one with its id
  // As its type has it; none when there is none, or none of that class.
  template <class T>
  std::shared_ptr<const T> TryGetRequirement(std::string_view requirementId) const {
    return std::dynamic_pointer_cast<const T>(FindRequirement(requirementId));
  }
  // Asks for a new answer, and tells when it differs.
  void CheckRequirementValidity(const Requirement& requirement);

  // Everything that it knows, for tools. Groups have no stored answers.
  const OrderedMap<std::string, Requirement>& RequirementMap() const { return _requirements; }
  const OrderedMap<std::string, RequirementGroupDto>& RequirementGroupsMap() const { return _groups; }
  const OrderedMap<std::string, RequirementValidity>& RequirementValidityMap() const { return _validities; }

 private:
  struct GroupPath;
  RequirementValidity GetValidity(std::string_view requirementId, const GroupPath* path) const;
  template <class Visit>
  void ForEachRequirement(std::string_view requirementId, const GroupPath* path, const Visit& visit) const;
  static bool IsEndless(std::string_view groupId, const GroupPath* path);
  Requirement FindRequirement(std::string_view requirementId) const;
  IRequirementController* FindController(const RequirementDto& requirement) const;
  void NotifyChange(const RequirementDto& requirement, const RequirementValidity& validity);

  engine::Ref<AnalyticsService> _analytics;
  OrderedMap<std::string, engine::Ptr<IRequirementController>> _controllers;  // by requirement type
  OrderedMap<std::string, Requirement> _requirements;
  OrderedMap<std::string, RequirementGroupDto> _groups;
  OrderedMap<std::string, RequirementValidity> _validities;
  OrderedMap<std::string, engine::Event<void(const std::string&, const RequirementValidity&)>> _listeners;
};

}  // namespace vantor
