/*
 * Shows the prompts of a placement in two passes, first its mandatory set and then its optional
 * one, which gets what the first left of the cap. Each pass works in rounds: find the prompters
 * that are allowed and have an item, pick one, show its item and pay its rewards. AsyncInit has to
 * come first, since it fills the maps by id that everything else searches. Analytics hears of the
 * start and the end, and listeners are told once if the count is above zero.
 */
#include "meta/prompts/EngagementPromptService.h"

#include <algorithm>

#include "configuration/remote/IRemoteSettings.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "core/types/TypeReflection.h"
#include "core/values/ListExtension.h"
#include "core/values/WeightedRandom.h"
#include "engine/base/Waits.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "framework/storage/SavedTogether.h"
#include "inventory/requirements/RequirementsService.h"
#include "inventory/resources/PlayerInventoryService.h"
#include "meta/prompts/IPromptController.h"

namespace vantor {

using engine::Ptr;
using engine::Task;

namespace {

struct PromptRemoteSettingsDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<PromptRemoteSettingsDto>().Field("prompt", &PromptRemoteSettingsDto::prompt);
  }
  PromptModuleDto prompt;
};

}  // namespace

// The header only declares the classes behind its references and pointers, while here they are
// complete.
EngagementPromptService::EngagementPromptService() = default;
EngagementPromptService::~EngagementPromptService() = default;

void EngagementPromptService::Describe(engine::TypeBuilder& type) {
  type.Class<EngagementPromptService>("Zelkor.Prompt.EngagementPromptService").Base<IService>();
}

std::vector<const engine::TypeInfo*> EngagementPromptService::GetDependencyClasses() const {
  auto classes = ServiceTypes<AnalyticsService, PlayerInventoryService, RequirementsService>();
  // AsyncInit reads the remote settings, so what they depend on has to be ready as well.
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(classes));
  return classes;
}

Task<ServiceInitializationResponse> EngagementPromptService::AsyncInit() {
  BindService(_analyticsService);
  BindService(_playerInventoryService);
  BindService(_requirementsService);
  const PromptModuleDto settings = IRemoteSettings::Get<PromptRemoteSettingsDto>().prompt;
  _placementsMap = ToDictionary(settings.placements, &PromptPlacementDto::id);
  _prompterSetsMap = ToDictionary(settings.prompterSets, &PromptersSetDto::id);
  _promptsMap = ToDictionary(settings.prompts, &PromptDto::id);
  // A prompter's id in the settings is the Type of its controller, which is how the two find each
  // other.
  _promptControllersMap = ToDictionary(GetInstances<IPromptController>(), &IPromptController::Type);
  for (const auto& [type, controller] : _promptControllersMap) controller->Initialize();
  co_return ServiceInitializationResponse::Success;
}

Task<> EngagementPromptService::ShowPrompts(std::string placementId) {
  const auto found = _placementsMap.find(placementId);
  if (found == _placementsMap.end()) {
    ZelLog::Error("Placement not found with id " + placementId);
    co_return;
  }
  // A copy, which stays valid over the waits below.
  const PromptPlacementDto placement = found->second;
  AnalyticsContext context{{"item_id", placementId}};
  _analyticsService->SendEvent("prompt_start", context);
  int left = co_await ShowPromptsSet(placement.mandatoryPromptersSetId, placement.promptsCap, "", false);
  left = co_await ShowPromptsSet(placement.optionalPromptersSetId, left, placement.optionalPromptsRequirementId, true);
  // A set that ends early leaves 0, so it counts as the whole cap: one prompt that stops a cap of
  // 3 gives 3. Mandatory prompts may exceed the cap: three with a cap of 2 leave -1 and also give
  // 3.
  const int quantity = placement.promptsCap - left;
  context.AddParameter("quantity", quantity);
  _analyticsService->SendEvent("prompt_end", context);
  if (quantity > 0) OnPromptsClosed.Raise();
}

Task<int> EngagementPromptService::ShowPromptsSet(std::string promptsSetId, int nbPromptsLeft,
                                                  std::string requirementId, bool isOptional) {
  // The cap holds back only optional sets. A mandatory one runs even when nothing is left.
  if (promptsSetId.empty() || (isOptional && nbPromptsLeft < 1)) co_return nbPromptsLeft;
  const auto set = _prompterSetsMap.find(promptsSetId);
  if (set == _prompterSetsMap.end()) {
    ZelLog::Error("Couldn't find optional prompter set with id " + promptsSetId);
    co_return nbPromptsLeft;
  }
  // This requirement is checked once for the whole set, while those of the prompters are checked
  // again in each round.
  if (!_requirementsService->GetValidity(requirementId).IsValid) co_return nbPromptsLeft;

  const std::vector<PrompterDto> prompters = FindPrompters(set->second);
  while (true) {
    const std::vector<PrompterDto> actionable = co_await GetActionablePrompters(prompters);
    if (actionable.empty()) co_return nbPromptsLeft;
    // Optional prompters are drawn by weight, mandatory ones go in the order of the settings. The
    // first mandatory one thus keeps its turn until it has no more items or its requirement fails.
    const PrompterDto& picked = isOptional ? *WeightedRandom::GetRandom(actionable) : actionable.front();
    // FindPrompters has dropped ids without a controller, so this search always succeeds.
    const Ptr<IPromptController> controller = _promptControllersMap.find(picked.id)->second;
    // The search for actionable prompters keeps no items, so the picked one is asked again and may
    // have none by now.
    if (const Ptr<PromptItem> item = co_await controller->GetNextItemToShow()) {
      const bool isDone = co_await ShowItem(controller, item);
      --nbPromptsLeft;
      // Returning 0 also keeps the optional set from following a mandatory one.
      if (isDone || picked.stopAfter || (isOptional && nbPromptsLeft <= 0)) co_return 0;
    }
    co_await engine::NextFrame();  // a set that never ends mustn't stop the game
  }
}

std::vector<PrompterDto> EngagementPromptService::FindPrompters(const PromptersSetDto& set) const {
  std::vector<PrompterDto> known;
  for (const PrompterDto& prompter : set.prompters) {
    if (_promptControllersMap.contains(prompter.id)) {
      known.push_back(prompter);
    } else {
      ZelLog::Error("Cannot find prompt controller for prompter " + prompter.id + " in promptersSet " + set.id);
    }
  }
  return known;
}

// The list is a copy because it is filtered here. All remaining controllers are asked before the
// wait, and results are matched to prompters by index, so the list must not change between the two
// loops.
Task<std::vector<PrompterDto>> EngagementPromptService::GetActionablePrompters(std::vector<PrompterDto> prompters) {
  std::erase_if(prompters, [this](const PrompterDto& prompter) {
    return !_requirementsService->GetValidity(prompter.requirementId).IsValid;
  });
  std::vector<Task<Ptr<PromptItem>>> items;
  for (const PrompterDto& prompter : prompters) {
    items.push_back(_promptControllersMap.find(prompter.id)->second->GetNextItemToShow());
  }
  const std::vector<Ptr<PromptItem>> found = co_await engine::WhenAll(std::move(items));
  std::vector<PrompterDto> actionable;
  for (size_t i = 0; i < found.size(); ++i) {
    if (found[i]) actionable.push_back(std::move(prompters[i]));
  }
  co_return actionable;
}

Task<bool> EngagementPromptService::ShowItem(Ptr<IPromptController> controller, Ptr<PromptItem> item) {
  const auto prompt = _promptsMap.find(item->ItemId());
  // An item that the settings don't list gets an empty entry and so pays nothing.
  const PromptDto rewards = prompt != _promptsMap.end() ? prompt->second : PromptDto();
  // These are paid whatever the player does. With 1 for showing and 110 for ignoring, a refusal
  // brings 111 and a consent 1.
  GiveRewards(rewards.showRewards);
  const bool isDone = co_await controller->ShowItem(item);
  if (!isDone) GiveRewards(rewards.ignoreRewards);
  co_return isDone;
}

void EngagementPromptService::GiveRewards(const std::vector<ResourceItem>& rewards) const {
  if (rewards.empty()) return;
  // It needs a name to last until the loop is through, since a temporary would end on this line.
  const SavedTogether save;
  for (const ResourceItem& reward : rewards) _playerInventoryService->AddQuantity(reward.resourceId, reward.quantity);
}

}  // namespace vantor
