#pragma once

#include "core/services/Service.h"
#include "core/values/OrderedMap.h"
#include "engine/base/Event.h"
#include "meta/prompts/PromptModuleDto.h"

namespace vantor {

class AnalyticsService;
class IPromptController;
class PlayerInventoryService;
class PromptItem;
class RequirementsService;

// Interrupts the player at moments that the settings document knows as placements, with what it has for them:
//
//   co_await _prompts->ShowPrompts("station");
class EngagementPromptService : public engine::Shared, public IService, public IServiceWithDependencies {
 public:
  static void Describe(engine::TypeBuilder& type);
  EngagementPromptService();
  ~EngagementPromptService() override;

  std::vector<const engine::TypeInfo*> GetDependencyClasses() const override;
  engine::Task<ServiceInitializationResponse> AsyncInit() override;
  void ResetService() override {}

  // Ends when the last one has closed.
  engine::Task<> ShowPrompts(std::string placementId);
  engine::Event<void()> OnPromptsClosed;  // of a placement that had any

 private:
  // Answers how many may still come.
  engine::Task<int> ShowPromptsSet(std::string promptsSetId, int nbPromptsLeft, std::string requirementId,
                                   bool isOptional);

  std::vector<PrompterDto> FindPrompters(const PromptersSetDto& set) const;
  engine::Task<std::vector<PrompterDto>> GetActionablePrompters(std::vector<PrompterDto> prompters);
  engine::Task<bool> ShowItem(engine::Ptr<IPromptController> controller, engine::Ptr<PromptItem> item);
  void GiveRewards(const std::vector<ResourceItem>& rewards) const;

  engine::Ref<AnalyticsService> _analyticsService;
  engine::Ref<PlayerInventoryService> _playerInventoryService;
  engine::Ref<RequirementsService> _requirementsService;
  OrderedMap<std::string, PromptPlacementDto> _placementsMap;
  OrderedMap<std::string, PromptersSetDto> _prompterSetsMap;
  OrderedMap<std::string, PromptDto> _promptsMap;
  OrderedMap<std::string, engine::Ptr<IPromptController>> _promptControllersMap;  // by type
};

}  // namespace vantor
