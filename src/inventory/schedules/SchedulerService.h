#pragma once

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"
#include "inventory/requirements/ComparatorRequirementDto.h"

namespace vantor {

class RequirementsService;

// Decides when content is live that the settings document names, by its kind and id: only while all schedules, segments
// and groups of tests hold that the document attaches to it.
//
//   offer.requirementId = _scheduler->AggregateWithSchedule("OFFER", offer.id, offer.requirementId).first;
//   ...
//   if (_scheduler->GetRequirementValidity("OFFER", offer.id, offer.requirementId).IsValid) Show(offer);
class SchedulerService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static const RequirementValidity NotScheduled;
  static void Describe(engine::TypeBuilder& type);

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override { _content.clear(); }

  // What is attached to the objects of a kind: requirement ids by object id.
  using ContentRequirements = OrderedMap<std::string, std::vector<std::string>>;
  ContentRequirements GetContentRequirements(std::string_view objectType) const;

  // Joins the object's own requirement with what is attached to it. Answers the requirement to go by from now on.
  std::pair<std::string, RequirementValidity> AggregateWithSchedule(const std::string& objectType,
                                                                    const std::string& objectId,
                                                                    const std::string& defaultRequirementId,
                                                                    bool ignoreSchedule = false);
  // The requirement is the one that AggregateWithSchedule answered.
  RequirementValidity GetRequirementValidity(std::string_view objectType, std::string_view objectId,
                                             std::string_view requirementId, bool ignoreSchedule = false) const;

 private:
  const std::vector<std::string>* FindContent(std::string_view objectType, std::string_view objectId) const;

  engine::Ref<RequirementsService> _requirements;
  OrderedMap<std::string, ContentRequirements> _content;  // by kind
};

}  // namespace vantor
