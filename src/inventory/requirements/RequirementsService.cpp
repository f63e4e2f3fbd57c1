/*
 * Keeps the last answer of each requirement and works out those of groups from them on demand.
 * AsyncInit reads the settings document, hands the records to the controllers of their types,
 * starts the controllers and then asks for the first answers. From then on a controller raises
 * OnRequirementRefreshNeeded, CheckRequirementValidity fetches and stores the new answer, and
 * NotifyChange tells the listeners if it differs. Look-ups through groups carry the path of groups
 * they are in, which ends them when a group contains itself.
 */
#include "inventory/requirements/RequirementsService.h"

#include <algorithm>

#include "backend/clock/OnlineDateService.h"
#include "configuration/remote/IRemoteSettings.h"
#include "configuration/remote/JsonText.h"
#include "core/log/ZelLog.h"
#include "core/services/ServicesManager.h"
#include "core/types/TypeReflection.h"
#include "core/values/ListExtension.h"
#include "engine/types/Describe.h"
#include "framework/analytics/AnalyticsService.h"
#include "inventory/requirements/ARequirementController.h"

namespace vantor {

namespace {

// What the settings document says of requirements. How a record goes on depends on its type.
struct RequirementsModuleDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<RequirementsModuleDto>()
        .Field("requirements", &RequirementsModuleDto::requirements)
        .Field("requirementGroups", &RequirementsModuleDto::requirementGroups);
  }
  // Kept as raw text, because the class to read a record into is known only after its type has
  // been read.
  std::vector<JsonText> requirements;
  std::vector<RequirementGroupDto> requirementGroups;
};

struct SchedulerModuleDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<SchedulerModuleDto>()
        .Field("segments", &SchedulerModuleDto::segments)
        .Field("segmentGroups", &SchedulerModuleDto::segmentGroups);
  }
  std::vector<JsonText> segments;
  std::vector<RequirementGroupDto> segmentGroups;
};

struct RequirementsRemoteSettingsDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<RequirementsRemoteSettingsDto>()
        .Field("requirements", &RequirementsRemoteSettingsDto::requirements)
        .Field("scheduler", &RequirementsRemoteSettingsDto::scheduler);
  }
  RequirementsModuleDto requirements;
  SchedulerModuleDto scheduler;
};

}  // namespace

// The groups that a look-up is in, from the innermost out.
struct RequirementsService::GroupPath {
  // A linked list on the call stack: each step of the recursion adds a node that points to its
  // caller's, so no node outlives the look-up.
  std::string_view groupId;
  const GroupPath* outer;
};

RequirementsService::RequirementsService() = default;
RequirementsService::~RequirementsService() = default;

void RequirementsService::Describe(engine::TypeBuilder& type) {
  type.Class<RequirementsService>("Zelkor.Requirements.RequirementsService")
      .Base<IService>()
      .Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> RequirementsService::GetDependencyClasses() const {
  auto classes = ServiceTypes<AnalyticsService, OnlineDateService>();
  // AsyncInit reads the document through the remote settings, so whatever those depend on is a
  // dependency here as well.
  std::ranges::copy(IRemoteSettings::DependencyClasses(), std::back_inserter(classes));
  return classes;
}

engine::Task<ServiceInitializationResponse> RequirementsService::AsyncInit() {
  engine::Ref<OnlineDateService> dates;
  BindService(_analytics);
  BindService(dates);
  _controllers = ToDictionary(GetInstances<IRequirementController>(), &IRequirementController::RequirementType);
  // ResetService leaves these two maps filled, so they are emptied here before the document is
  // read again.
  _requirements.clear();
  _groups.clear();

  auto document = IRemoteSettings::Get<RequirementsRemoteSettingsDto>();
  for (auto* records : {&document.requirements.requirements, &document.scheduler.segments}) {
    for (JsonText& record : *records) {
      // Entries such as a bare text or null are skipped one by one, so that the rest of the list
      // still counts.
      if (!record.text.starts_with('{')) {
        ZelLog::Error("A requirement is no record: " + record.text);
        continue;
      }
      // Read twice: first as the common base, for the id and the type, and then by the controller
      // into the class of that type.
      Requirement requirement = std::make_shared<const RequirementDto>(engine::FromJson<RequirementDto>(record.text));
      if (requirement->requirementId.empty()) continue;
      const auto controller = _controllers.find(requirement->requirementType);
      // Without a controller the base record stays. The requirement is then still known, and
      // CheckRequirementValidity stores DefaultInvalid for it.
      if (controller != _controllers.end()) {
        requirement = controller->second->ReadRequirement(std::move(record.text));
        controller->second->InjectRequirement(requirement);
      }
      // The last record with an id wins, and segments come after requirements.
      _requirements.insert_or_assign(requirement->requirementId, requirement);
    }
  }
  for (auto* groups : {&document.requirements.requirementGroups, &document.scheduler.segmentGroups}) {
    for (RequirementGroupDto& group : *groups) {
      // An empty id means no requirement to GetValidity, so a group could never be found by it.
      if (!group.groupId.empty()) InjectRequirementGroup(std::move(group));
    }
  }

  // InjectRequirement gives the controllers' own requirements their first answer at once, so they
  // needn't be checked again below.
  const auto requirements = _requirements;  // without those that the controllers inject
  for (const auto& [type, controller] : _controllers) {
    // Added before Initialize, so that a refresh raised during it is heard.
    controller->OnRequirementRefreshNeeded.Add(this, &RequirementsService::CheckRequirementValidity);
    controller->Initialize(dates, this);
  }
  // Comes after the loop, as an answer may need what a controller sets up in Initialize.
  for (const auto& [id, requirement] : requirements) CheckRequirementValidity(requirement);
  co_return ServiceInitializationResponse::Success;
}

void RequirementsService::ResetService() {
  for (const auto& [type, controller] : _controllers) {
    // Undoes what AsyncInit added; otherwise a second start would have the service called twice
    // for one refresh.
    controller->OnRequirementRefreshNeeded.Remove(this, &RequirementsService::CheckRequirementValidity);
    controller->Dispose();
  }
  // With no previous answers left, the first ones after a new start count as changes.
  _validities.clear();
  _listeners.clear();
}

// --- answers ---

IRequirementController* RequirementsService::FindController(const RequirementDto& requirement) const {
  const auto found = _controllers.find(requirement.requirementType);
  if (found != _controllers.end()) return found->second.Get();
  ZelLog::Error("Couldn't find controller for requirement with id " + requirement.requirementId + " and type " +
                requirement.requirementType);
  return nullptr;
}

Requirement RequirementsService::FindRequirement(std::string_view requirementId) const {
  const auto known = _requirements.find(requirementId);
  if (known == _requirements.end()) return nullptr;
  const auto controller = _controllers.find(known->second->requirementType);
  // The map just tells which controller to ask; the record itself comes from the controller, in
  // the class of its type.
  return controller != _controllers.end() ? controller->second->TryGetValue(requirementId) : nullptr;
}

void RequirementsService::CheckRequirementValidity(const Requirement& requirement) {
  const std::string& id = requirement->requirementId;
  IRequirementController* controller = FindController(*requirement);
  if (controller == nullptr) {
    _validities.insert_or_assign(id, RequirementValidity::DefaultInvalid);
    return;
  }
  // Stays as the answer if the controller throws, so one bad record doesn't stop the checks of the
  // others.
  RequirementValidity validity = RequirementValidity::DefaultInvalid;
  try {
    validity = controller->GetValidity(id);
  } catch (const engine::Error& error) {  // such as a duration longer than the calendar
    ZelLog::Error("The requirement " + id + " has no answer: " + error.Message());
  }
  const auto previous = _validities.find(id);
  // Compared before the new answer is stored, since the previous one is read in place.
  const bool isChange =
      RequirementValidity::AreDifferent(previous != _validities.end() ? &previous->second : nullptr, validity);
  _validities.insert_or_assign(id, validity);
  // Told after storing, so that a listener who asks for the answer of a group gets one that
  // includes this change.
  if (isChange) NotifyChange(*requirement, validity);
}

RequirementValidity RequirementsService::GetValidity(std::string_view requirementId) const {
  return GetValidity(requirementId, nullptr);
}

bool RequirementsService::IsEndless(std::string_view groupId, const GroupPath* path) {
  for (; path != nullptr; path = path->outer) {
    // Walks outwards from the innermost group. Looking up endless, which contains turn, which
    // contains endless, finds the first endless again at the second step.
    if (path->groupId != groupId) continue;
    ZelLog::Error("The requirement group " + std::string(groupId) + " contains itself");
    return true;
  }
  return false;
}

RequirementValidity RequirementsService::GetValidity(std::string_view requirementId, const GroupPath* path) const {
  if (requirementId.empty()) return RequirementValidity::NoRequirement;
  // Requirements have their answers stored, so one with the same id as a group is answered in the
  // group's place.
  if (const auto known = _validities.find(requirementId); known != _validities.end()) return known->second;
  const auto group = _groups.find(requirementId);
  if (group == _groups.end()) {
    ZelLog::Error("Couldn't find validity for requirement with id " + std::string(requirementId));
    return RequirementValidity::DefaultInvalid;
  }
  // The loop counts as one invalid member, so an OR group can still be valid through another
  // member.
  if (IsEndless(requirementId, path)) return RequirementValidity::DefaultInvalid;
  const GroupPath inner{group->first, path};
  std::vector<RequirementValidity> validities;
  // All members are asked, even after one has settled it, because Merge also needs their moments.
  for (const std::string& member : group->second.subItems) validities.push_back(GetValidity(member, &inner));
  return RequirementValidity::Merge(validities, group->second.GroupType());
}

// --- listeners ---

template <class Visit>
void RequirementsService::ForEachRequirement(std::string_view requirementId, const GroupPath* path,
                                             const Visit& visit) const {
  if (const auto group = _groups.find(requirementId); group != _groups.end()) {
    if (IsEndless(requirementId, path)) return;
    const GroupPath inner{group->first, path};
    // A requirement that is reached by two ways is visited twice.
    for (const std::string& member : group->second.subItems) ForEachRequirement(member, &inner, visit);
  } else if (const auto known = _validities.find(requirementId); known != _validities.end()) {
    visit(known->first);
  } else {
    ZelLog::Error("Couldn't find requirement or requirementGroup with id " + std::string(requirementId));
  }
}

engine::Subscription RequirementsService::RegisterToValidityChange(std::string_view requirementId,
                                                                   const Listener& action) {
  if (requirementId.empty()) {
    ZelLog::Error("Tried to register to validity change, but requirement id is null");
    return {};
  }
  const auto listener = [action](const std::string& id, const RequirementValidity& validity) {
    try {
      // Caught for each listener, so that one that throws doesn't keep the event from reaching the
      // others.
      action(id, validity);
    } catch (...) {
      ZelLog::Error("Had an exception when calling listener for requirement " + id);
      ZelLog::Exception(std::current_exception());
    }
  };
  // Holds one subscription for each requirement found, and the result ends them all together.
  // Members that a group gains later aren't among them.
  const auto members = std::make_shared<std::vector<engine::Subscription>>();
  ForEachRequirement(requirementId, nullptr,
                     [&](const std::string& id) { members->push_back(_listeners[id].Subscribe(listener)); });
  return engine::Subscription([members] { members->clear(); });
}

void RequirementsService::NotifyChange(const RequirementDto& requirement, const RequirementValidity& validity) {
  const std::string id = requirement.requirementId;
  const auto found = _listeners.find(id);
  if (found == _listeners.end()) return;
  found->second.Raise(id, validity);
  // Only what the document wants.
  if (!requirement.shouldTrack || validity.RequirementId == RequirementValidity::SystemNotReady.RequirementId) return;
  // The reason is the requirement's own id if it was answered, or the word of a refusal, such as
  // unknown_key_ with the key.
  _analytics->SendEvent("requirement_validity_changed",
                        {{"item_id", id}, {"validity", validity.IsValid}, {"reason", validity.RequirementId}});
}

// --- injection ---

void RequirementsService::InjectRequirement(const Requirement& requirement) {
  IRequirementController* controller = FindController(*requirement);
  if (controller == nullptr) return;
  _requirements.try_emplace(requirement->requirementId, requirement);
  controller->InjectRequirement(requirement);
  // Comes last, because the controller is asked by id and must have the record by then.
  CheckRequirementValidity(requirement);
}

void RequirementsService::InjectRequirementGroup(RequirementGroupDto group) {
  // Copied out first, since the group is moved in the same call that needs its id as the key. No
  // answer is worked out here: GetValidity merges the members anew each time.
  std::string id = group.groupId;
  _groups.insert_or_assign(std::move(id), std::move(group));
}

}  // namespace vantor
