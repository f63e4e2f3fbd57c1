/*
 * Reads the scheduler part of the remote settings and turns it into requirements that the
 * requirements service can judge. At start the calendar schedules are injected there, and the
 * enabled content rows become a map from kind and object id to requirement ids.
 * AggregateWithSchedule then joins those ids with the object's own requirement into one group, and
 * GetRequirementValidity judges the id it returned. Content without an entry in the map is
 * answered with NotScheduled, unless the caller ignores schedules.
 */
#include "inventory/schedules/SchedulerService.h"

#include <algorithm>

#include "configuration/remote/IRemoteSettings.h"
#include "core/services/ServicesManager.h"
#include "engine/types/Describe.h"
#include "inventory/requirements/RequirementsService.h"

namespace vantor {

namespace {

struct SchedulerContentDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<SchedulerContentDto>()
        .Field("objectType", &SchedulerContentDto::objectType)
        .Field("objectId", &SchedulerContentDto::objectId)
        .Field("enabled", &SchedulerContentDto::enabled)
        .Field("scheduleId", &SchedulerContentDto::scheduleId)
        .Option("Requirement")
        .Field("segmentId", &SchedulerContentDto::segmentId)
        .Option("Requirement")
        .Field("abGroupId", &SchedulerContentDto::abGroupId)
        .Option("Requirement");
  }
  std::string objectType, objectId;
  // A row that leaves this out stays false, and AsyncInit skips it.
  bool enabled = false;
  std::string scheduleId, segmentId, abGroupId;
};

// A calendar requirement, in other words.
struct SchedulerScheduleDto : CalendarDurationComparatorRequirementDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<SchedulerScheduleDto>()
        .Base<CalendarDurationComparatorRequirementDto>()
        .Field("id", &SchedulerScheduleDto::requirementId)
        .Field("frequency", &SchedulerScheduleDto::cycle)
        .AfterRead(&SchedulerScheduleDto::SetType);
  }

 private:
  // Runs once the fields are read, so these values win over what reading left in the base. Every
  // schedule is thus judged as a calendar requirement.
  void SetType() {
    requirementType = "calendar";
    redirectionId.clear();
    shouldTrack = false;
  }
};

struct SchedulerModuleDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<SchedulerModuleDto>()
        .Field("content", &SchedulerModuleDto::content)
        .Field("schedules", &SchedulerModuleDto::schedules);
  }
  std::vector<SchedulerContentDto> content;
  std::vector<SchedulerScheduleDto> schedules;
};

struct SchedulerRemoteSettingsDto {
  static void Describe(engine::TypeBuilder& type) {
    type.Class<SchedulerRemoteSettingsDto>().Field("scheduler", &SchedulerRemoteSettingsDto::scheduler);
  }
  SchedulerModuleDto scheduler;
};

}  // namespace

const RequirementValidity SchedulerService::NotScheduled{"not_scheduled", false};

void SchedulerService::Describe(engine::TypeBuilder& type) {
  type.Class<SchedulerService>("Zelkor.Scheduler.SchedulerService").Base<IService>().Base<IServiceWithDependencies>();
}

std::vector<const engine::TypeInfo*> SchedulerService::GetDependencyClasses() const {
  auto classes = IRemoteSettings::DependencyClasses();
  std::ranges::copy(ServiceTypes<RequirementsService>(), std::back_inserter(classes));
  return classes;
}

engine::Task<ServiceInitializationResponse> SchedulerService::AsyncInit() {
  BindService(_requirements);
  auto document = IRemoteSettings::Get<SchedulerRemoteSettingsDto>().scheduler;
  // AggregateWithSchedule may hand this id out as the requirement to go by, so the requirements
  // service has to know it too.
  _requirements->InjectRequirement(StaticRequirementDto(NotScheduled.RequirementId, 0));
  // The document is a local copy, so its schedules can be moved out. Content rows refer to them by
  // id.
  for (SchedulerScheduleDto& schedule : document.schedules) _requirements->InjectRequirement(std::move(schedule));

  _content.clear();
  for (const SchedulerContentDto& content : document.content) {
    if (!content.enabled) continue;
    // Rows for the same object share one list: one row with evening and rich and another with
    // evening and vip give evening, rich, vip. A field left empty is stored as an empty id, which
    // AggregateWithSchedule removes.
    std::vector<std::string>& attached = _content[content.objectType][content.objectId];
    for (const std::string* id : {&content.scheduleId, &content.segmentId, &content.abGroupId}) {
      if (std::ranges::find(attached, *id) == attached.end()) attached.push_back(*id);
    }
  }
  co_return ServiceInitializationResponse::Success;
}

// Returns a copy, empty for an unknown kind, so the caller's map outlives a reset.
SchedulerService::ContentRequirements SchedulerService::GetContentRequirements(std::string_view objectType) const {
  const auto found = _content.find(objectType);
  return found != _content.end() ? found->second : ContentRequirements();
}

// The pointer leads into _content and is dead once AsyncInit or ResetService clears the map. Null
// means that no enabled row names the object.
const std::vector<std::string>* SchedulerService::FindContent(std::string_view objectType,
                                                              std::string_view objectId) const {
  const auto objects = _content.find(objectType);
  if (objects == _content.end()) return nullptr;
  const auto found = objects->second.find(objectId);
  return found != objects->second.end() ? &found->second : nullptr;
}

std::pair<std::string, RequirementValidity> SchedulerService::AggregateWithSchedule(
    const std::string& objectType, const std::string& objectId, const std::string& defaultRequirementId,
    bool ignoreSchedule) {
  if (ignoreSchedule) return {defaultRequirementId, _requirements->GetValidity(defaultRequirementId)};
  std::vector<std::string> members;
  // Copied because the list is changed below, while _content must keep what the document attached.
  if (const auto* attached = FindContent(objectType, objectId)) members = *attached;
  std::erase(members, "");
  // Without attached ids the object is not live, even if its own requirement holds. This is tested
  // before that requirement joins the list, or it alone would make the object live.
  if (members.empty()) return {NotScheduled.RequirementId, NotScheduled};
  if (!defaultRequirementId.empty()) members.push_back(defaultRequirementId);
  const std::string groupId = "schedule_group_" + objectId;
  _requirements->InjectRequirementGroup({groupId, std::move(members), RequirementGroupType::AND});
  return {groupId, _requirements->GetValidity(groupId)};
}

RequirementValidity SchedulerService::GetRequirementValidity(std::string_view objectType, std::string_view objectId,
                                                             std::string_view requirementId,
                                                             bool ignoreSchedule) const {
  // The requirement id alone can't tell whether the object is scheduled, so the map is asked
  // first.
  if (!ignoreSchedule && FindContent(objectType, objectId) == nullptr) return NotScheduled;
  return _requirements->GetValidity(requirementId);
}

}  // namespace vantor
